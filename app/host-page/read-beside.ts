/** What the worker has read. Without an answer, the app asks itself. */
export interface Found {
  /** Of a table of texts, or "records" for all that is stored. */
  name: string;
  answer?: unknown;
}

/**
 * Reads texts and all that is stored. It runs in a worker, to which its own text is handed: whatever it
 * uses stands in it.
 */
export function readBeside(tables: [name: string, address: string][], database: string): void {
  const tell = (found: Found) => postMessage(found);
  for (const [name, address] of tables) {
    fetch(address, { signal: AbortSignal.timeout(10_000) })
      .then((response) => (response.ok ? response.text() : undefined))
      .catch(() => undefined)
      .then((answer) => tell({ name, answer }));
  }
  const opening = indexedDB.open(database);
  // The app makes what is not there yet.
  opening.onupgradeneeded = () => opening.transaction!.abort();
  opening.onerror = () => tell({ name: "records" });
  opening.onsuccess = () => {
    const opened = opening.result;
    const stores = [...opened.objectStoreNames];
    const reading = opened.transaction(stores);
    const reads = stores.map((store) => reading.objectStore(store).getAll());
    reading.onabort = () => tell({ name: "records" });
    reading.oncomplete = () => {
      const answer = Object.fromEntries(stores.map((store, i) => [store, reads[i]!.result]));
      tell({ name: "records", answer });
    };
    opened.close();
  };
}
