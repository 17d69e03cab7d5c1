import { loadOnce } from "@/base/utils/load-once";

type Source = HTMLScriptElement & HTMLLinkElement;

/** The files of the build that are here, or can be asked for, by their addresses. */
const files = new Map<string, () => Promise<unknown>>();
for (const { src, href } of document.querySelectorAll<Source>("script, link")) {
  files.set(src ?? href, async () => undefined);
}

/**
 * The build puts this around every `import()`. Firefox never asks again for a module that it once could not get,
 * nor for one that needs it. So it hears of them only when their files have come, and finds these in its cache.
 */
export async function fetchBeforeImport<T>(
  load: () => Promise<T>,
  names: string[],
  importer: string,
): Promise<T> {
  try {
    await Promise.all(names.map((name) => fileAt(new URL(name, importer).href)));
    return await load();
  } catch (error) {
    dispatchEvent(new Event("vite:preloadError"));
    throw error;
  }
}

function fileAt(address: string): Promise<unknown> {
  let file = files.get(address);
  if (!file) {
    file = loadOnce(() => (address.endsWith(".css") ? addStyles(address) : fetchFile(address)));
    files.set(address, file);
  }
  return file();
}

async function fetchFile(address: string): Promise<void> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`${address} answers ${response.status}`);
  await response.arrayBuffer();
}

function addStyles(href: string): Promise<unknown> {
  const link = document.createElement("link");
  Object.assign(link, { rel: "stylesheet", crossOrigin: "", href });
  document.head.append(link);
  return new Promise((resolve, reject) => {
    link.onload = resolve;
    link.onerror = () => {
      link.remove();
      reject(new Error(`${href} did not load`));
    };
  });
}
