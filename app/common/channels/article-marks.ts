/*
 * Turns the badges of the server into four yes-or-no marks for one post, all of them false without
 * badges.
 */
import type { BadgesFromServer } from "@/common/badges/badge";

/** What of a post the signed-in person has not seen yet. */
export interface ArticleMarks {
  isNew: boolean;
  hasNewReaction: boolean;
  hasNewComment: boolean;
  hasNewCommentReaction: boolean;
}

export function articleMarks(articleId: string, badges?: BadgesFromServer): ArticleMarks {
  // Reactions and comments name the post as their parent; a badge for a new post carries the
  // post's id itself.
  const isAbout = ({ parentId }: { parentId?: string }) => parentId === articleId;
  return {
    isNew: Boolean(badges?.articleNew?.values.some(({ id }) => id === articleId)),
    hasNewReaction: Boolean(badges?.articleReactionNew?.values.some(isAbout)),
    hasNewComment: Boolean(badges?.articleCommentNew?.values.some(isAbout)),
    hasNewCommentReaction: Boolean(badges?.articleCommentReactionNew?.values.some(isAbout)),
  };
}
