import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import type { Message } from "@/common/messages/message";
import { MessagesDataService } from "@/common/messages/messages-data.service";
import { isShown } from "@/common/messages/system-message";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NavigationService } from "@/ui/navigation/navigation.service";

interface Parameters {
  groupId: string;
  messageId: string;
  showJumpToGroupButton?: boolean;
}

const AROUND = 10;
const MORE = 5;

type Direction = "older" | "newer";

/** One message among those before and after it. Nothing of it counts as read. */
export class ShowMessagesController extends DialogController<Parameters, "navigate_to_group"> {
  private readonly data = inject(MessagesDataService);
  readonly groupId = this.parameters.groupId;
  /** The one that the person looks for. */
  messageId = this.parameters.messageId;
  readonly offersGroup = Boolean(this.parameters.showJumpToGroupButton);

  private messages: Message[] = [];
  isLoading = false;
  hasFailed = false;
  hasMore: Record<Direction, boolean> = { older: false, newer: false };
  isLoadingMore: Record<Direction, boolean> = { older: false, newer: false };

  get group(): GroupWrapper | undefined {
    return inject(GroupCacheService).getGroupWrapper(this.groupId);
  }

  /** Some messages only say what has become of another one. */
  get shown(): Message[] {
    return this.messages.filter((message) => isShown(message));
  }

  /** Also another one, which one of the messages quotes. */
  async show(messageId = this.messageId): Promise<void> {
    this.messageId = messageId;
    if (!this.messages.some(({ id }) => id === messageId)) await this.load();
  }

  private async load(): Promise<void> {
    this.isLoading = true;
    this.hasFailed = false;
    try {
      this.messages = await this.data.listSurround(this.groupId, AROUND, this.messageId);
      const place = this.messages.findIndex(({ id }) => id === this.messageId);
      // Some back ends count the message itself among those after it.
      const fromThere = this.messages.length - place;
      // Where the message itself is not there, nobody knows how many others there are.
      this.hasMore = {
        older: place < 0 || place >= AROUND,
        newer: place < 0 || fromThere >= AROUND,
      };
    } catch {
      this.hasFailed = true;
    } finally {
      this.isLoading = false;
    }
  }

  async loadMore(direction: Direction): Promise<void> {
    const edge = this.messages.at(direction === "older" ? 0 : -1);
    if (!edge || this.isLoadingMore[direction]) return;
    this.isLoadingMore[direction] = true;
    try {
      const found =
        direction === "older"
          ? await this.data.listOld(this.groupId, MORE, edge.id)
          : await this.data.listNext(this.groupId, MORE, edge.id);
      this.hasMore[direction] = found.length >= MORE;
      this.messages =
        direction === "older" ? [...found, ...this.messages] : [...this.messages, ...found];
    } catch {
      // The arrow is still there to try it again.
    } finally {
      this.isLoadingMore[direction] = false;
    }
  }

  openGroup(): void {
    this.closeModal("navigate_to_group");
    void inject(NavigationService).navigateToMessage(this.groupId, this.messageId);
  }
}
