import { onDevice } from "./platform-ready";

/** The phone's own ways of showing a web page. */
export const deviceBrowser = {
  /** Leaves the app for the one that such addresses belong to. Answers whether there is one. */
  async openOutside(address: string): Promise<boolean> {
    return (await onDevice(({ browser }) => browser.openOutside(address))) ?? false;
  },

  /** Shows the page over the app. Resolves when it is closed. */
  async openOverApp(address: string, colors: { bar?: string; button?: string }): Promise<void> {
    await onDevice(({ browser }) => browser.openOverApp(address, colors));
  },

  /**
   * Shows a page of another service until it leads to the return address, and resolves with that
   * address and all that it carries. Resolves without one when somebody closes the page.
   */
  async openForAnswer(address: string, returnAddress: string): Promise<string | undefined> {
    return onDevice(({ browser }) => browser.openForAnswer(address, returnAddress));
  },
};
