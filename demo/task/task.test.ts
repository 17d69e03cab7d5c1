/*
 * Exercises the task routes through the demo back end, with requests injected instead of sent over
 * a network. ask signs each request with a token made for the given person and hands back status
 * and parsed body; openTasksOf builds on it. Both tests share one world, so what the second
 * completes and creates stays in it.
 */
import { expect, test } from "vitest";
import type { BadgesResponse } from "../../app/common/badges/badge";
import type { Task, TaskContainer } from "../../app/common/tasks/task";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";

const world = new World();
const backEnd = createDemoBackEnd(world);

/**
 * Without a method, a payload means PUT and none means GET, so creating a task has to name POST.
 */
async function ask<T = Task>(
  userId: string,
  path: string,
  payload?: object,
  method: "GET" | "POST" | "PUT" | "DELETE" = payload ? "PUT" : "GET",
): Promise<{ status: number; body: T }> {
  const answer = await backEnd.inject({
    method,
    url: `/service/${path}`,
    headers: { "x-auth-token": makeToken(world.user(userId)!, world) },
    payload,
  });
  return { status: answer.statusCode, body: answer.json() as T };
}
/**
 * The empty filters have to be sent, since fits calls string methods on them and would throw on
 * absent ones. containerId can be left out, as it is tested for truth first.
 */
const OPEN = "completed=ONLY_UNCOMPLETED&limit=500&skip=0&contains=&tags=&priority=";
const openTasksOf = async (userId: string) =>
  (await ask<Task[]>(userId, `task/v1/task?${OPEN}&assignedUserIds=&assignedUserGroupIds=`)).body;

test("people see the tasks of their lists, and those that they are to do", async () => {
  const listsOf = async (userId: string) =>
    (await ask<TaskContainer[]>(userId, "task/v1/container?asAdminOrSuperior=false")).body.map(
      ({ title, visibleThroughTask }) => `${title.en}${visibleThroughTask ? " (by a task)" : ""}`,
    );
  expect(await listsOf("u3")).toEqual([
    "Private",
    "Shipping",
    "Customer Service",
    "First aiders",
    "New test bench (by a task)",
  ]);
  expect(await listsOf("l1")).toEqual(["Private"]);
  expect(await openTasksOf("l1")).toEqual([]);
});

test("a task that repeats is open again at its next date, and whoever is concerned hears of changes", async () => {
  const tasks = await openTasksOf("u3");
  const weekly = tasks.find(({ recurring }) => recurring?.repeat === "weekly")!;
  const done = await ask("u3", `task/v1/task/${weekly.id}`, { ...weekly, state: "COMPLETED" });
  expect(done.body.state).toBe("CREATED");
  // A clock change within the week makes it 167 or 169 hours, that is 6.96 or 7.04 days, hence the
  // rounding below.
  const days = (Date.parse(done.body.dueDate!) - Date.parse(weekly.dueDate!)) / 86_400_000;
  expect(Math.round(days)).toBe(7);

  // The first task reaches u4 through a later change, the second from its creation on. Neither
  // names a container, so both land in the private list of u3 and their badges stand under one
  // container.
  const created = await ask("u3", "task/v1/task", { title: "Call the harbour" }, "POST");
  const assigneeRestriction = { userIds: ["u4"], userGroupIds: [] };
  await ask("u3", `task/v1/task/${created.body.id}`, { ...created.body, assigneeRestriction });
  const another = { title: "Call the ferry office", assigneeRestriction };
  const given = await ask("u3", "task/v1/task", another, "POST");
  expect((await openTasksOf("u4")).map(({ id }) => id)).toContain(created.body.id);
  const { taskContainerBadges } = (await ask<BadgesResponse>("u4", "badge/v1/user/u4")).body;
  const news = taskContainerBadges![created.body.containerId]!.taskAssigned!.values;
  expect(news.map(({ parentId }) => parentId)).toEqual([created.body.id, given.body.id]);
});
