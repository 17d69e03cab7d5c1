/** Something was not done, and the person knows why: nothing more is said. */
export class AlreadyTold extends Error {}
