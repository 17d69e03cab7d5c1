import type { TextKey } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import { byName, makeKnown } from "@/common/users/listed-users";
import type { StoredRestriction } from "@/common/users/restriction";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { DialogController } from "@/ui/modal/dialog";

interface Reader {
  userId: string;
  /** Somebody else has said it for this person. */
  byUserId?: string;
}

/** Who has read or opened something, and who has not yet. */
export interface ReadStatistics {
  readers: Reader[];
  /** Everybody who may read it, by name or by user groups. Without it, only readers are shown. */
  audience?: StoredRestriction[];
  /** What those have done who are counted, as "opened". */
  headerTranslationKey: TextKey;
  doneTranslationKey: TextKey;
  notDoneTranslationKey: TextKey;
  notDoneYetTranslationKey: TextKey;
  /** Asks anew, for the list may have grown since it came. */
  loadReaders?: () => Promise<Reader[]>;
  /** For those who may say it for others. Answers all readers. */
  setRead?: (userId: string, isRead: boolean) => Promise<Reader[]>;
}

export class ReadStatisticsController extends DialogController<ReadStatistics> {
  readonly texts = this.parameters;
  readonly mayOverwrite = Boolean(this.parameters.setRead);
  readonly loadingAudience = new LatestQuestion();
  private readonly updating = new LatestQuestion();

  displaySelection: "READS" | "UNREADS" = "READS";
  private readers = this.parameters.readers;
  private audience?: string[];

  override beforeEnter(): void {
    void this.loadAudience();
    const { loadReaders } = this.parameters;
    if (loadReaders) void this.update(loadReaders);
    else void this.update(async () => this.readers);
  }

  override end(): void {
    this.loadingAudience.drop();
    this.updating.drop();
    super.end();
  }

  /** By name. */
  get readerIds(): string[] {
    return byName(this.readers.map(({ userId }) => userId));
  }

  /** Those who have not read it yet. Nothing is known of them before everybody is. */
  get missingIds(): string[] | undefined {
    const readers = new Set(this.readerIds);
    return this.audience && byName(this.audience.filter((id) => !readers.has(id)));
  }

  isSaidByAnother(userId: string): boolean {
    const byUserId = this.readers.find((reader) => reader.userId === userId)?.byUserId;
    return byUserId !== undefined && byUserId !== userId;
  }

  async loadAudience(): Promise<void> {
    const { audience } = this.parameters;
    if (!audience) return;
    const people = await this.loadingAudience.ask(() => loadUserVisibility(audience));
    if (people) this.audience = people.map(({ user }) => user.id);
  }

  setRead(userId: string, isRead: boolean): Promise<void> {
    return this.update(() => this.parameters.setRead!(userId, isRead));
  }

  private async update(load: () => Promise<Reader[]>): Promise<void> {
    const readers = await this.updating.ask(async () => {
      const answer = await load();
      await makeKnown(answer.map(({ userId }) => userId));
      return answer;
    });
    if (readers) this.readers = readers;
  }
}
