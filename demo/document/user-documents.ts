/*
 * Collects a person's files from two sources and gives both the same shape. Files of groups and
 * dispatches come from `visibleTo`, those of published articles from the person's channels.
 * `recordOf` turns a stored file into a record, with its origin in the level fields and its flags
 * under `meta`.
 */
import type { DocumentMetadata } from "../../app/common/documents/document";
import { articlesOf } from "../content/articles";
import { channelsOf } from "../content/channels";
import { eventsOf } from "../event/events";
import { groupsOf } from "../group/groups";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { documentsOf, type StoredDocument } from "./documents";

/** Every file that has reached a person, from everywhere. */
export function userDocuments(world: World, user: DemoUser): DocumentMetadata[] {
  const documents = documentsOf(world);
  const groups = groupsOf(world).of(user);
  const events = groups.flatMap(({ id }) => eventsOf(world).inGroup(user, id, false));
  const nameOfEvent = ({ record }: StoredDocument) => {
    // Looks for the id anywhere in the event. The quotes matter: without them, d1 would also match
    // d12.
    const event = events.find((event) => JSON.stringify(event).includes(`"${record.galleryId}"`));
    return event && { secondLevelKey: event.id, secondLevelName: { en: event.name } };
  };
  const ofPosts = channelsOf(world)
    .of(user)
    .flatMap(({ id, names }) =>
      articlesOf(world)
        .published([id])
        .flatMap(({ article }) => {
          // Languages may share a file, and the set lists it once per article.
          const ids = new Set(Object.values(article.languagesDocumentGalleryIds ?? {}).flat());
          const titles = Object.entries(article.languages).map(([key, text]) => [
            key,
            text?.heading,
          ]);
          const owner = {
            firstLevelKey: id,
            firstLevelName: names,
            secondLevelKey: article.id,
            secondLevelName: Object.fromEntries(titles),
          };
          return [...ids].flatMap((galleryId) => {
            const found = documents.get(galleryId!);
            return found ? recordOf(found, owner) : [];
          });
        }),
    );
  // `visibleTo` keeps trashed files, so they are dropped here.
  const others = documents
    .visibleTo(user)
    .filter(({ place, record }) => !record.markedAsTrash && /^(group|dispatch)\//.test(place))
    .map((found) => recordOf(found, found.record.type === "event" ? nameOfEvent(found) : {}));

  function recordOf(found: StoredDocument, owner: Partial<DocumentMetadata> = {}) {
    const { important, active, currentUserRead, comment, dueDate, reminders, reads, ...record } =
      documents.recordFor(found, user);
    // Taken out so that the list of readers doesn't travel with the record.
    void reads;
    const flags = { important, active, currentUserRead, comment, dueDate, reminders };
    // The owner comes after the record and so replaces its level fields.
    return { ...record, ...owner, meta: { ...record.meta, ...flags } };
  }
  return [...others, ...ofPosts];
}
