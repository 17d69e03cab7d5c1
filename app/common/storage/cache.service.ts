import { inject } from "@/registry";
import { VlNonvolatileStorage } from "./nonvolatile-storage.service";
import { vlStorage } from "./vl-storage";

/** Wipes what the app has stored of the signed-in person's data, and has it loaded again. */
export class CacheService {
  async clearCache(): Promise<void> {
    vlStorage.forgetSignIn();
    await inject(VlNonvolatileStorage).clearBigEntriesInCache();
  }
}
