/** Work that nobody waits for any more: whoever began it has signed out. */
export class SignInEnded extends Error {
  constructor() {
    super("The sign-in has ended");
    this.name = "SignInEnded";
  }
}
