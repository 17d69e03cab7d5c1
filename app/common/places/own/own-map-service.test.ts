/*
 * Checks the town lookup with real list entries, from suggestions through positions to details.
 */
import { expect, test } from "vitest";
import { OwnMapService } from "./own-map-service";

test("knows towns by all their names, and gives each address in them a place of its own", async () => {
  const service = new OwnMapService();
  const words = async (typed: string) =>
    (await service.predict(typed)).map(({ description }) => description);
  // Both "München" and "Munich" begin with this, yet the town comes once.
  expect(await words("mun")).toEqual(["München, Germany"]);
  expect(await words("Am Nordkai 4, Hamburg")).toEqual(["Am Nordkai 4, Hamburg"]);
  expect(await words(" ")).toEqual([]);

  const gate = await service.find("Am Nordkai 4, 20457 Hamburg");
  // One decimal tolerates less than 0.05 degrees, and an address lies within 0.02 of the middle.
  expect(gate!.latitude).toBeCloseTo(53.55, 1);
  // The postcode stands after the comma, so it does not move the spot.
  expect(await service.find("Am Nordkai 4, Hamburg")).toEqual(gate);
  expect(await service.find("Am Nordkai 5, Hamburg")).not.toEqual(gate);
  expect(await service.find("Atlantis")).toBeUndefined();

  expect(await service.details("Am Nordkai 4, Hamburg")).toMatchObject({
    street: "Am Nordkai",
    streetNumber: "4",
    locality: "Hamburg",
    countryCode: "DE",
  });
  expect(await service.placeIdAt({ latitude: 38.7, longitude: -9 })).toBe("Lisboa, Portugal");
});
