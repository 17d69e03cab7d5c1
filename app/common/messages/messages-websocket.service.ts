import { Client, type StompSubscription } from "@stomp/stompjs";
import { markRaw } from "vue";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { connectionEvents } from "@/base/update/resume-triggers";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { PacedReport } from "@/base/utils/paced-report";
import { untilDrawn } from "@/base/utils/until-drawn";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { Message } from "./message";

type ConnectionStatus = "connecting" | "connected" | "offline";

interface Listener {
  groupId: string;
  onMessage: (message: Message) => void;
  /** The line stands, perhaps again: something may have been missed meanwhile. */
  onConnected: () => void;
}

/** After a line that has held for a while, the next try comes at once. */
const QUICK = 100;
const PATIENT = 5000;
/** Of messages that come faster, several are handed over at once: slow phones draw each list in that time. */
const PACE = 100;
/** More rows than that take longer than slow phones have for one task. */
const AT_ONCE = 6;
/** So long a line may take to stand. Some networks neither answer nor refuse. */
const PATIENCE = 10_000;

/** The one line over which the messages of the open group arrive as they are written. */
export class MessagesWebsocketService extends Live {
  private isConnected = false;
  private isOnline = navigator.onLine;
  private listener?: Listener;
  private subscription?: StompSubscription;
  private client?: Client;
  private closedAt = -Infinity;
  private nextTry?: ReturnType<typeof setTimeout>;
  private readonly arrived = markRaw<Message[]>([]);
  private readonly handingOver = markRaw(new PacedReport(() => this.handOver(), PACE, PACE));

  constructor() {
    super();
    const connection = connectionEvents();
    connection.addEventListener("online", () => (this.isOnline = true));
    connection.addEventListener("offline", () => (this.isOnline = false));
    inject(VlUpdateService).onResumeOrOnline(() => this.hurry());
  }

  get status(): ConnectionStatus {
    if (!this.isOnline) return "offline";
    return this.isConnected ? "connected" : "connecting";
  }

  get groupId(): string | undefined {
    return this.listener?.groupId;
  }

  /** Listens to one group, and no longer to the one before. */
  connectToGroup(listener: Listener): void {
    this.handingOver.forget();
    this.handOver(Infinity);
    this.listener = listener;
    if (this.isConnected) this.subscribe();
    else if (!this.client && !this.nextTry) this.open();
  }

  close(): void {
    this.listener = undefined;
    clearTimeout(this.nextTry);
    this.nextTry = undefined;
    this.drop();
  }

  private open(): void {
    this.nextTry = undefined;
    const client = markRaw(
      // The token may have been renewed since the last time.
      new Client({
        brokerURL: this.address(),
        connectHeaders: this.headers(),
        heartbeatOutgoing: 20_000,
        heartbeatIncoming: 4000,
        discardWebsocketOnCommFailure: true,
        connectionTimeout: PATIENCE,
        // It would keep to the delay that it had when it was connected last.
        reconnectDelay: 0,
        onConnect: () => {
          this.isConnected = true;
          this.subscribe();
        },
        onWebSocketClose: () => this.closed(client),
        onStompError: ({ headers }) => {
          vlRemoteLogger.error(`MessagesWebsocketService: ${headers.message}`);
          // What was refused is not asked again at once.
          this.closedAt = Date.now();
          client.forceDisconnect();
        },
      }),
    );
    this.client = client;
    client.activate();
  }

  private subscribe(): void {
    const { client, listener } = this;
    if (!client || !listener) return;
    try {
      this.subscription?.unsubscribe();
      const topic = `/topic/service.message.v1.group.${listener.groupId}.messages`;
      this.subscription = markRaw(client.subscribe(topic, ({ body }) => this.take(listener, body)));
      listener.onConnected();
    } catch (error) {
      vlRemoteLogger.error("MessagesWebsocketService: Can not subscribe to group", error);
      client.forceDisconnect();
    }
  }

  private take(listener: Listener, body: string): void {
    if (listener !== this.listener) return;
    try {
      this.arrived.push(JSON.parse(body) as Message);
    } catch {
      return;
    }
    this.handingOver.note();
  }

  /** In a page that nobody sees, nothing is drawn in between. */
  private handOver(atOnce = document.hidden ? Infinity : AT_ONCE): void {
    for (const message of this.arrived.splice(0, atOnce)) this.listener?.onMessage(message);
    if (this.arrived.length > 0) void untilDrawn().then(() => this.handOver());
  }

  private closed(client: Client): void {
    if (client !== this.client) return;
    this.drop();
    const heldLongEnough = Date.now() - this.closedAt > PATIENT;
    this.closedAt = Date.now();
    this.nextTry = setTimeout(() => this.open(), heldLongEnough ? QUICK : PATIENT);
  }

  private drop(): void {
    const { client } = this;
    this.isConnected = false;
    this.subscription = undefined;
    this.client = undefined;
    void client?.deactivate({ force: true });
  }

  /** Phones cut the line while the app sleeps. */
  private hurry(): void {
    if (!this.nextTry) return;
    clearTimeout(this.nextTry);
    this.open();
  }

  private address(): string {
    return `${BaseUrl.messageWebsocket}chat?${new URLSearchParams(this.headers())}`;
  }

  private headers(): Record<string, string> {
    const { defaultHeaders } = inject(HttpClient);
    const headers = { ...defaultHeaders, "X-AUTH-TOKEN": inject(UserService).getToken() };
    const given = Object.entries(headers).filter(([name, value]) => value && name.startsWith("X-"));
    return Object.fromEntries(given) as Record<string, string>;
  }
}
