/*
 * Answers the HTTP requests about tasks, comments, tags and task lists, and leaves storage and
 * visibility to the Tasks object of the world. The signedIn hook runs ahead of a route's own
 * preHandler, and the handlers rely on it for user. Routes for a single task go through withTask,
 * which looks only among the tasks that the person can see; withComment adds the search for a
 * comment. The checks of a target list and of the person's role are shared as intoList and
 * forLeaders.
 */
import type { FastifyReply, FastifyRequest } from "fastify";
import type {
  EditableTask,
  Tag,
  Task,
  TaskComment,
  TaskContainer,
} from "../../app/common/tasks/task";
import { remove } from "../lists";
import { signedIn } from "../rights";
import type { Service } from "../server";
import { type KeptTask, tasksOf } from "./tasks";

interface OfTask {
  Params: { taskId: string; commentId: string };
}
interface OfList {
  Params: { id: string };
}
type Wish = Record<
  | "completed"
  | "containerId"
  | "limit"
  | "skip"
  | "contains"
  | "tags"
  | "priority"
  | "assignedUserIds"
  | "assignedUserGroupIds",
  string
>;

export const task: Service = (app, world) => {
  const tasks = tasksOf(world);
  app.addHook("preHandler", signedIn);

  app.get<{ Querystring: Wish }>("/task", async ({ user, query }) => {
    const isCompleted = query.completed === "ONLY_COMPLETED";
    const found = tasks
      .for(user!)
      .filter(({ task }) => (task.state === "COMPLETED") === isCompleted && fits(task, query))
      .map((kept) => tasks.recordFor(kept, user!));
    const lastFirst = (a: Task, b: Task) => (a.lastCompleted! < b.lastCompleted! ? 1 : -1);
    const skip = Number(query.skip);
    // The page is cut after filtering and sorting: skip 20 with limit 10 gives the matches 21 to
    // 30. Sorting in place is harmless here, because map has made a new array.
    return (isCompleted ? found.sort(lastFirst) : found).slice(skip, skip + Number(query.limit));
  });

  // Wraps the work on one task. An unknown task and one that the person cannot see give the same
  // 404. What work returns is the answer; undefined stands for the task's record, made after the
  // work and so showing its effect.
  const withTask =
    (work: (found: KeptTask, request: FastifyRequest<OfTask>) => unknown) =>
    async (request: FastifyRequest<OfTask>, reply: FastifyReply) => {
      const found = tasks.find(request.params.taskId, request.user!);
      if (!found) return reply.code(404).send({ message: "Deleted" });
      return (await work(found, request)) ?? tasks.recordFor(found, request.user!);
    };

  // Returning the reply once it is sent ends the request, so the handler does not run for a list
  // that the person does not see. Without a containerId there is nothing to check.
  const intoList = {
    preHandler: async ({ user, body }: FastifyRequest, reply: FastifyReply) => {
      const { containerId } = body as EditableTask;
      if (containerId && !tasks.listsFor(user!).some(({ id }) => id === containerId)) {
        return reply.code(404).send({ message: "Deleted" });
      }
    },
  };
  app.post<{ Body: EditableTask }>("/task", intoList, async ({ user, body }, reply) => {
    if (!body.title) return reply.code(400).send();
    return tasks.recordFor(tasks.create(body, user!), user!);
  });
  app.get<OfTask>(
    "/task/:taskId",
    withTask(() => undefined),
  );
  app.put<OfTask>(
    "/task/:taskId",
    intoList,
    withTask((found, { body, user }) => tasks.update(found, body as EditableTask, user!)),
  );
  app.delete<OfTask>(
    "/task/:taskId",
    withTask(({ task: { id } }) => {
      tasks.delete(id);
      // Returning nothing would make withTask answer with the record of the deleted task.
      return {};
    }),
  );
  app.post<OfTask>(
    "/task/:taskId/duplicate",
    withTask(({ task }, { user }) => {
      // The clone keeps nested values such as tagIds from being shared with the original. create
      // sets a new id and empty comments and history over the copied ones, but would keep
      // lastCompleted, so that is taken out here.
      const { lastCompleted, ...copied } = structuredClone(task);
      void lastCompleted;
      const copy = tasks.create({ ...copied, state: "CREATED" }, user!, "DUPLICATED");
      return tasks.recordFor(copy, user!);
    }),
  );
  // Set.add returns the set itself; void turns that into undefined, so the answer is the task's
  // record with its new watched value.
  app.put<OfTask>(
    "/task/:taskId/watch/user/:userId",
    withTask(({ watchedBy }, { user }) => void watchedBy.add(user!.id)),
  );
  app.delete<OfTask>(
    "/task/:taskId/watch/user/:userId",
    withTask(({ watchedBy }, { user }) => void watchedBy.delete(user!.id)),
  );

  app.post<OfTask>(
    "/task/:taskId/comment",
    withTask((found, { body, user }) => tasks.comment(found, (body as TaskComment).text, user!)),
  );
  // Changes the stored comment in place, with neither history entry nor badge, and answers with
  // the comment instead of the task. One that is deleted stays in the array, marked as trashed.
  const withComment = (change: (comment: TaskComment, time: string, text: string) => void) =>
    withTask(({ task }, { params, body, user }) => {
      const comment = task.comments!.find(({ id }) => id === params.commentId);
      // A comment that does not exist has no createdBy, so it ends here just like one that
      // somebody else wrote.
      if (comment?.createdBy !== user!.id) return {};
      change(comment, new Date().toISOString(), (body as TaskComment)?.text);
      return comment;
    });
  app.put<OfTask>(
    "/task/:taskId/comment/:commentId",
    withComment((comment, lastModifiedAt, text) =>
      Object.assign(comment, { text, lastModifiedAt }),
    ),
  );
  app.delete<OfTask>(
    "/task/:taskId/comment/:commentId",
    withComment((comment, trashedAt) => (comment.trash = { trashed: true, trashedAt })),
  );

  app.get("/tag", async ({ user }) => tasks.tagsOf(user!));
  app.post<{ Body: Tag }>("/tag", async ({ user, body }) => tasks.tagNamed(body.value, user!));
  app.put<OfList & { Body: Tag }>("/tag/:id", async ({ user, params, body }, reply) => {
    // tagsOf hands out the stored objects, so the assignment below renames the tag for the whole
    // company. Tasks hold only its id and need no change.
    const tag = tasks.tagsOf(user!).find(({ id }) => id === params.id);
    return tag ? Object.assign(tag, { value: body.value }) : reply.code(404).send();
  });
  app.delete<OfList>("/tag/:id", async ({ user, params }) => {
    remove(tasks.tagsOf(user!), ({ id }) => id === params.id);
    return {};
  });

  app.get<{ Querystring: { asAdminOrSuperior: string } }>("/container", async ({ user, query }) =>
    query.asAdminOrSuperior === "true" ? tasks.allLists(user!) : tasks.listsFor(user!),
  );
  const forLeaders = {
    preHandler: async ({ user }: FastifyRequest, reply: FastifyReply) => {
      if (!user!.admin && !user!.superior) return reply.code(403).send();
    },
  };
  app.post<{ Body: TaskContainer }>("/container", forLeaders, async ({ user, body }) =>
    tasks.addList(body, user!),
  );
  // The router prefers a fixed path to a parameter, so order is not taken for the id of a list.
  app.put<{ Body: { containerPositions: { containerId: string; position: number }[] } }>(
    "/container/order",
    forLeaders,
    async ({ user, body }) => {
      for (const { containerId, position } of body.containerPositions) {
        tasks.changeList(containerId, user!, { position });
      }
      return {};
    },
  );
  app.put<OfList & { Body: TaskContainer }>(
    "/container/:id",
    forLeaders,
    async ({ user, params, body }) => tasks.changeList(params.id, user!, body),
  );
  app.delete<OfList>("/container/:id", forLeaders, async ({ user, params }) => {
    tasks.deleteList(params.id, user!);
    return {};
  });
  app.put<OfList & { Body: { favorite: boolean } }>(
    "/container/:id/favorite",
    async ({ user, params, body }) => tasks.markList(params.id, user!, body.favorite),
  );
};

function fits(task: Task, wish: Wish): boolean {
  const { title, description = "", tagIds = [], assigneeRestriction } = task;
  // Every wanted id has to be present: "a,b" fits [a, b, c] but not [a]. An empty filter splits
  // into a single empty string, which passes, so it excludes nothing.
  const holds = (wanted: string, ids: string[] = []) =>
    wanted.split(",").every((id) => !id || ids.includes(id));
  return (
    (!wish.containerId || task.containerId === wish.containerId) &&
    (!wish.priority || task.priority === Number(wish.priority)) &&
    `${title} ${description}`.toLowerCase().includes(wish.contains.toLowerCase()) &&
    holds(wish.tags, tagIds) &&
    holds(wish.assignedUserIds, assigneeRestriction?.userIds) &&
    holds(wish.assignedUserGroupIds, assigneeRestriction?.userGroupIds)
  );
}
