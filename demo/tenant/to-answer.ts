import { BACK_END, type Company } from "./companies";

/** The record of a company, with the addresses of the back end that is asked. */
export const toAnswer = ({ properties }: Company, backEnd: string) =>
  JSON.stringify(properties).replaceAll(BACK_END, backEnd);
