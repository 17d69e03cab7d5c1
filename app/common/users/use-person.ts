import { type ShallowRef, shallowRef, watch } from "vue";
import { LatestQuestion } from "@/base/requests/latest-question";
import { inject } from "@/registry";
import { UserCacheService } from "./user-cache.service";
import type { UserWrapper } from "./user-wrapper";

/** Somebody whom a record names. Missing until one whom the app has not met yet is loaded. */
export function usePerson(userId: () => string | undefined): ShallowRef<UserWrapper | undefined> {
  const users = inject(UserCacheService);
  const person = shallowRef<UserWrapper>();
  // The record may name somebody else when the answer comes.
  const question = new LatestQuestion();
  watch(
    userId,
    async (id) => {
      person.value = id && users.isUserInCache(id) ? users.getCachedUser(id) : undefined;
      const answer = await question.ask(async () => id && users.getUser(id));
      if (answer) person.value = answer;
    },
    { immediate: true },
  );
  return person;
}
