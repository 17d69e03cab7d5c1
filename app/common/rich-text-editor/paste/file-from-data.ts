/** The picture that stands in an address like "data:image/png;base64,…". */
export function fileFromData(address: string): File | undefined {
  const [, type, encoded] = /^data:image\/([a-z]+);base64,(.*)$/s.exec(address) ?? [];
  if (!type || !encoded) return undefined;
  const bytes = Uint8Array.from(atob(encoded), (sign) => sign.charCodeAt(0));
  return new File([bytes], `Image.${type}`, { type: `image/${type}` });
}
