/*
 * Sends titles through TasksDataService in both directions over a replaced HttpClient, so that
 * only the change between markup and plain words is tested.
 */
import { expect, test } from "vitest";
import { HttpClient } from "@/base/requests/http-client";
import { inject, provide } from "@/registry";
import type { Task } from "./task";
import { TasksDataService } from "./tasks-data.service";

test("a title is plain words here and markup in the back end, whoever has written it", async () => {
  const sent: unknown[] = [];
  const answer = { id: "t1", title: "Ask <strong>R&amp;D</strong>" } as Task;
  const save = async (_url: string, task: unknown) => {
    sent.push(task);
    // Gives back what was sent, so saved.title has gone through both conversions, out and back.
    return task as never;
  };
  // Has to come before the inject below, since the service takes its HttpClient while it is built.
  provide(HttpClient, { get: async () => [answer] as never, post: save, put: save });
  const data = inject(TasksDataService);
  const [task] = await data.loadTasks({ isCompleted: false, limit: 500 });
  expect(task!.title).toBe("Ask R&D");
  const saved = await data.updateTask("t1", { title: 'R&D: is a<b "true"?' });
  expect(saved.title).toBe('R&D: is a<b "true"?');
  expect(sent).toEqual([{ title: 'R&amp;D: is a&lt;b "true"?' }]);
});
