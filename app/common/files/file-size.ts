import { writeNumber } from "@/base/language/numbers";
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** Where the company has not set another limit. */
export const MOST_MEGABYTES = 50;
const MEGABYTE = 1024 * 1024;
const TWO_DECIMALS = { minimumFractionDigits: 2, maximumFractionDigits: 2 };

/** Tells the person when a file is too large to be sent, unless whoever asks does so. */
export async function isSmallEnough(
  { size }: File,
  most = MOST_MEGABYTES,
  isQuiet = false,
): Promise<boolean> {
  const megabytes = size / MEGABYTE;
  if (megabytes <= most || isQuiet) return megabytes <= most;
  await inject(NotificationFactory).error(
    t("documents.notification.body.file_greater_than_allowed", {
      max_mb_allowed: most,
      file_size_in_mb: writeNumber(megabytes, TWO_DECIMALS),
    }),
    t("documents.notification.title.file_greater_than_allowed"),
  );
  return false;
}
