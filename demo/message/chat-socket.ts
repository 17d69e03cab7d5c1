/*
 * Opens a websocket on which a signed-in user follows groups by STOMP frames. Frames that come in
 * change only the map of subscriptions. The listener on the message store reads that map and sends
 * one frame for each subscription to the message's group. Timer and listener live as long as the
 * socket, and closing it ends both.
 */
import type { FastifyInstance } from "fastify";
import { groupsOf } from "../group/groups";
import { readToken } from "../token";
import type { World } from "../world";
import { messagesOf } from "./messages";

const HEART_BEAT = 4000;

interface Frame {
  command: string;
  headers: Record<string, string>;
}

/** The line over which the messages of one group arrive as they are written. */
export function chatSocket(app: FastifyInstance, world: World): void {
  app.get<{ Querystring: Record<string, string> }>(
    "/chat",
    { websocket: true },
    (socket, { query }) => {
      const user = world.user(readToken(query["X-AUTH-TOKEN"] ?? "") ?? "");
      if (!user) return socket.close();
      const subscriptions = new Map<string, string>();
      // Half the promised interval: a line break leaves about every 2 seconds, so a late timer
      // still has room within the 4.
      const beating = setInterval(() => socket.send("\n"), HEART_BEAT / 2);
      const stopListening = messagesOf(world).listen((groupId, message) => {
        for (const [subscription, group] of subscriptions) {
          if (group !== groupId) continue;
          const body = JSON.stringify(message);
          const headers = { subscription, "message-id": message.id, destination: groupId };
          socket.send(frame("MESSAGE", headers, body));
        }
      });
      socket.on("close", () => {
        clearInterval(beating);
        stopListening();
      });
      socket.on("message", (data) => {
        const { command, headers } = readFrame(String(data));
        if (command === "CONNECT" || command === "STOMP") {
          socket.send(frame("CONNECTED", { version: "1.2", "heart-beat": `${HEART_BEAT},20000` }));
        } else if (command === "SUBSCRIBE") {
          // A destination that ends in .group.g1.messages yields g1. A group that is not found for
          // the user is passed over without a reply.
          const groupId = /\.group\.(.+)\.messages$/.exec(headers.destination ?? "")?.[1] ?? "";
          if (groupsOf(world).find(user, groupId)) subscriptions.set(headers.id!, groupId);
        } else if (command === "UNSUBSCRIBE") subscriptions.delete(headers.id!);
      });
    },
  );
}

function frame(command: string, headers: Record<string, string>, body = ""): string {
  const lines = Object.entries(headers).map(([name, value]) => `${name}:${value}`);
  return `${command}\n${lines.join("\n")}\n\n${body}\0`;
}

function readFrame(text: string): Frame {
  // A lone line break, the client's heartbeat, becomes an empty command and matches no branch
  // above. What follows the first blank line, body and closing null, is dropped.
  const [command = "", ...lines] = text.split("\n\n")[0]!.trimStart().split("\n");
  const headers = lines.map((line) => {
    // Only the first colon parts name and value, so a value may hold more of them.
    const colon = line.indexOf(":");
    return [line.slice(0, colon), line.slice(colon + 1)];
  });
  return { command, headers: Object.fromEntries(headers) as Record<string, string> };
}
