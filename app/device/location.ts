/** Why nobody knows where the device is. */
export type LocationFailure = "denied" | "unavailable";

/** Where the device is, in degrees. Rejects with a `LocationFailure`. */
export function locateDevice(): Promise<{ latitude: number; longitude: number }> {
  return new Promise((resolve, reject) => {
    const fail = (failure: LocationFailure) => reject(failure);
    if (!navigator.geolocation) return fail("unavailable");
    navigator.geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
      ({ code, PERMISSION_DENIED }) => fail(code === PERMISSION_DENIED ? "denied" : "unavailable"),
    );
  });
}
