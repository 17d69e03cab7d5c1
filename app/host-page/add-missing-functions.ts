/** What came later than the oldest browsers that the README names. */
export function addMissingFunctions(): void {
  URL.canParse ??= (address, base) => {
    try {
      return Boolean(new URL(address, base));
    } catch {
      return false;
    }
  };
  Element.prototype.checkVisibility ??= function () {
    return this.getClientRects().length > 0;
  };
}
