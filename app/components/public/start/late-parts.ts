import { latePart } from "@/ui/overlay/late-components";

// Once for all visits: whoever comes back finds them at once, and so the former place in the page.

/** The news do not wait for the code of what stands below them. */
export const VisitorOffers = latePart(() => import("./visitor-offers.vue"));

/** Comes with the code that makes foreign text safe, which the news don't need. */
export const RichText = latePart(() => import("@/common/rich-text/rich-text.vue"));
