/*
 * Finds the address of one picture for a post by trying its sources in turn and returning at the
 * first hit: its own image, one embedded in its text, its files, and last an image that the text
 * links to. Yields undefined where none of them has one.
 */
import { isPicture, isVisual } from "@/common/documents/document-facts";
import { getDocumentUrl } from "@/common/documents/document-urls";
import { removeEmbeddedPlaceholderImages } from "@/common/rich-text/embedded-images";
import { inject } from "@/registry";
import { ArticleCacheService } from "./article-cache.service";
import { articleText } from "./article-text";
import type { ArticleWrapper } from "./article-wrapper";

/** What a post shows where there is room for one picture: its own, or the first that it brings along. */
export function pictureOf(wrapper: ArticleWrapper, isForPublicArea = false): string | undefined {
  if (wrapper.imageExists) return wrapper.imageUrl;
  const content = articleText(wrapper.article.languages, "contentText");
  const { firstEmbeddedDocumentImageUrl: embedded } = removeEmbeddedPlaceholderImages(
    content,
    isForPublicArea,
  );
  if (embedded) return embedded;
  const documents = inject(ArticleCacheService).documentsOf(wrapper);
  // A picture wins even over another visual that stands before it. Only without one does the first
  // visual serve, by its poster.
  const visual = documents.find(isPicture) ?? documents.find(isVisual);
  if (visual)
    return getDocumentUrl(visual, isPicture(visual) ? "small" : "poster", isForPublicArea);
  // Quoted values are passed over whole, so a ">" in an alt text does not cut the tag short.
  return /<img(?:[^<>"]|"[^"]*")* src="(https:[^"]+)"/.exec(content)?.[1];
}
