/** Hands a file to the person: the browser puts it where it puts all that is downloaded. */
export function download(file: File): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(file);
  link.download = safeName(file.name);
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

/** As every system takes it. */
export const safeName = (name: string) => name.replace(/[^\w.-]/g, "_");
