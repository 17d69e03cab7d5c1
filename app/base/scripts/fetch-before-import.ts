import { loadOnce } from "@/base/utils/load-once";

type Source = HTMLScriptElement & HTMLLinkElement;

/** The files of the build that are here, or can be asked for, by their addresses. */
const files = new Map<string, () => Promise<unknown>>();
for (const { src, href } of document.querySelectorAll<Source>("script, link")) {
  files.set(src ?? href, async () => undefined);
}

/** It asks again for a module that it could not get. */
const isChromium = "userAgentData" in navigator;

/**
 * The build puts this around every `import()`. Firefox and WebKit never ask again for a module that they once could
 * not get, nor for one that needs it. So they hear of them only when their files have come, and find these in their
 * cache.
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
    file = loadOnce(() => (address.endsWith(".css") ? addStyles(address) : addModule(address)));
    files.set(address, file);
  }
  return file();
}

async function addModule(address: string): Promise<void> {
  if (!isChromium) await fetchFile(address);
  // Else, the import would find out only step by step what it needs.
  addLink(address, "modulepreload");
}

async function fetchFile(address: string): Promise<void> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`${address} answers ${response.status}`);
  await response.arrayBuffer();
}

function addStyles(address: string): Promise<unknown> {
  const link = addLink(address, "stylesheet");
  return new Promise((resolve, reject) => {
    link.onload = resolve;
    link.onerror = () => {
      link.remove();
      reject(new Error(`${address} did not load`));
    };
  });
}

function addLink(href: string, rel: string): HTMLLinkElement {
  const link = document.createElement("link");
  Object.assign(link, { rel, crossOrigin: "", href });
  document.head.append(link);
  return link;
}
