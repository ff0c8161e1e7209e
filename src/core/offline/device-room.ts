/** Larger than one write of the store's log. Chromium keeps values of this size in separate files. */
const ROOM = 256 * 1024;
/** The reserve has this many files of that size. */
const PARTS = 8;

let trial: Promise<void> | undefined;

/**
 * Fails if the device is full, before anything is written to the store. Otherwise Chromium could stop in the middle of
 * a record, treat the store as damaged when it next opens it, and delete all records in it.
 *
 * `mayUseReserve` is for writes that make room in the end: uploads and deletions.
 */
export async function requireRoom(mayUseReserve = false): Promise<void> {
  try {
    await (trial ??= tryToWrite().finally(() => (trial = undefined)));
  } catch (error) {
    if (!mayUseReserve || !(await releasePart())) throw error;
    await requireRoom(true);
  }
}

/** Fills the reserve up, as far as there is room. */
export async function keepReserve(): Promise<void> {
  const reserve = await open('reserve');
  // Don't read the files: an open file keeps its space after it was deleted.
  for (let part = (await reserve?.keys())?.length ?? PARTS; part < PARTS; part++)
    await reserve!.put(`/${part}`, new Response(new Uint8Array(ROOM)));
}

async function releasePart(): Promise<boolean> {
  const reserve = await open('reserve');
  const last = (await reserve?.keys())?.at(-1);
  return !!last && reserve!.delete(last);
}

async function tryToWrite(): Promise<void> {
  const room = await open('room');
  if (!room) return;
  try {
    await room.put('/room', new Response(new Uint8Array(ROOM)));
  } catch {
    throw new DOMException('The device is full.', 'QuotaExceededError');
  } finally {
    // Deleting the whole cache would free its space only later, and fails on a full device.
    await room.delete('/room');
  }
}

/** Undefined where the browser has no caches, as without HTTPS. */
const open = (name: string): Promise<Cache | undefined> | undefined =>
  globalThis.caches?.open(name).catch(() => undefined);
