/*
 * Searches messages, articles, comments, documents, events and forms for the words of a text, and
 * has two calls that list the person's own documents. The sources are first narrowed to the
 * groups, channels and files of whoever asks. One test, `has`, is then applied to the texts of
 * each kind, and each list cut here ends at 30 entries.
 */
import { makeSearchable } from "../../app/base/utils/make-searchable";
import type { FullTextSearchResult } from "../../app/common/search/full-text-search.service";
import { articlesOf } from "../content/articles";
import { channelsOf } from "../content/channels";
import { documentsOf } from "../document/documents";
import { userDocuments } from "../document/user-documents";
import { eventsOf } from "../event/events";
import { findForms } from "../flow/find-forms";
import { formsOf } from "../flow/forms";
import { groupsOf } from "../group/groups";
import { messagesOf } from "../message/messages";
import { signedIn } from "../rights";
import type { Service } from "../server";

const MOST = 30;

/** Finds a text in all that the person may see, or all of the person's files. */
export const search: Service = (app, world) => {
  app.get("/search/document", { preHandler: signedIn }, async ({ user }) =>
    userDocuments(world, user!),
  );
  app.get("/search/document/important/unread", { preHandler: signedIn }, async ({ user }) =>
    userDocuments(world, user!).filter(({ meta }) => meta?.important && !meta.currentUserRead),
  );
  app.get<{ Querystring: { text: string } }>(
    "/search",
    { preHandler: signedIn },
    async ({ user, query }): Promise<FullTextSearchResult> => {
      // Text and query go through the same conversion, so that they compare alike. If nothing is
      // left of the query, the split gives one empty word, which every text contains, so
      // everything matches.
      const words = makeSearchable(query.text).split(/\s+/);
      // Each word must occur somewhere in the joined texts, in any order and also inside longer
      // words: "plan shift" finds "shift planning". Missing texts join as nothing.
      const has = (...texts: unknown[]) => {
        const searched = makeSearchable(texts.join(" "));
        return words.every((word) => searched.includes(word));
      };
      const groups = groupsOf(world).of(user!);
      const channelIds = channelsOf(world)
        .of(user!)
        .map(({ id }) => id);
      const articles = articlesOf(world);
      const posts = articles.published(channelIds);
      const documents = documentsOf(world);
      const forms = formsOf(world);
      // A file that belongs to a form shows only while that form is there and the person may read
      // it.
      const mayReadForm = (formId: string) =>
        forms.all.some((kept) => kept.form.id === formId && forms.mayRead(kept, user!));
      // Messages of several groups are put in order by date before the cut, so the newest 30 stay.
      // The other lists cut here keep the order of their sources, so among documents the person's
      // own come before those of tasks and templates.
      return {
        messages: groups
          .flatMap(({ id: groupId }) =>
            messagesOf(world)
              .of(groupId)
              .filter(({ systemMessage, messageType, content }) => {
                return !systemMessage && messageType === "TEXT" && has(content);
              })
              .map((message) => ({ ...message, groupId })),
          )
          .sort((one, other) => other.creationDate - one.creationDate)
          .slice(0, MOST),
        articles: posts
          .filter(({ article }) => has(JSON.stringify(article.languages)))
          .map((post) => articles.recordFor(user!, post))
          .slice(0, MOST),
        comments: posts
          .flatMap(({ article, comments }) =>
            comments
              .filter(({ text }) => has(text))
              .map((comment) => {
                // A comment can match where its article does not, so it brings along what tells
                // which article it belongs to.
                const { id: articleId, channelId, languages, showAuthorEnabled } = article;
                const channelArticleInfo = { articleId, channelId, languages, showAuthorEnabled };
                return { ...comment, channelArticleInfo };
              }),
          )
          .slice(0, MOST),
        documents: [
          ...userDocuments(world, user!).filter(({ filename, meta }) =>
            has(filename, meta?.comment),
          ),
          ...documents
            .visibleTo(user!)
            .filter(({ place }) => /^(task|template)\//.test(place))
            .filter(({ record }) => !record.markedAsTrash && has(record.filename, record.comment))
            .filter(({ record }) => !record.formId || mayReadForm(record.formId))
            .map((document) => documents.recordFor(document, user!)),
        ]
          .map((entry) => ({ entry }))
          .slice(0, MOST),
        events: groups
          .flatMap(({ id }) => eventsOf(world).inGroup(user!, id, false))
          .filter(({ name, description }) => has(name, description))
          .slice(0, MOST),
        ...findForms(world, user!, has, MOST),
      };
    },
  );
};
