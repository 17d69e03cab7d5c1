import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";

/** For work that the device can do only once at a time. */
export class VlPromiseSequentialService {
  private readonly user = inject(UserService);
  private readonly running = new Map<string, Promise<unknown>>();

  /**
   * Runs the work as soon as all earlier work of its type is done. What still waits when somebody
   * signs out is dropped, and resolves without value.
   */
  run<T>(type: string, work: () => Promise<T>): Promise<T | undefined> {
    const earlier = this.running.get(type);
    const result = earlier
      ? earlier.then(() => (this.user.signedIn() ? work() : undefined))
      : work();
    const end = result
      .catch(() => undefined)
      .then(() => {
        if (this.running.get(type) === end) this.running.delete(type);
      });
    this.running.set(type, end);
    return result;
  }
}
