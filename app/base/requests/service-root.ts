/** The root of a back-end service. */
export const serviceRoot = (backEnd: string, service: string) =>
  `${backEnd}/service/${service}/v1/`;
