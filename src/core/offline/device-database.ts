import { requireRoom } from './device-room';
import type { OfflineDocument } from './offline-document';

const DOCUMENTS = 'documents';

/**
 * A store for records on the device, with an index for `code` and one for `db_id`. Each change reads and writes the
 * record in one transaction, so that screens and uploads don't overwrite each other.
 */
export class DeviceDatabase<T extends OfflineDocument> {
  readonly #name: string;
  #opened?: Promise<IDBDatabase>;

  constructor(name: string) {
    this.#name = name;
  }

  all(): Promise<T[]> {
    return this.#run('readonly', (store) => store.getAll() as IDBRequest<T[]>);
  }

  get(id: string): Promise<T | undefined> {
    return this.#run('readonly', (store) => store.get(id) as IDBRequest<T | undefined>);
  }

  /** Undefined for the keys '' and "0", which all records have that the server doesn't know yet. */
  async find(by: 'code' | 'db_id', value: string, fits: (record: T) => boolean = () => true): Promise<T | undefined> {
    if (!value || value === '0') return undefined;
    return (await this.#run('readonly', (store) => store.index(by).getAll(value) as IDBRequest<T[]>)).find(fits);
  }

  async insert(record: Omit<T, '_id' | '_rev'> & { _id?: string }): Promise<T> {
    // Without persistent storage, browsers may delete all records when the device runs full.
    void navigator.storage?.persist?.().catch(() => undefined);
    const stored = { ...record, _id: record._id || crypto.randomUUID(), _rev: 1 } as T;
    await requireRoom();
    await this.#run('readwrite', (store) => store.add(stored));
    return stored;
  }

  /**
   * Replaces the record with what `edit` returns. Undefined deletes the record; returning the same object changes
   * nothing. Uploads and deletions set `makesRoom`, to work on a full device, too.
   */
  async change(id: string, edit: (record: T) => T | undefined, makesRoom = false): Promise<T | undefined> {
    await requireRoom(makesRoom);
    const database = await this.#open();
    return new Promise((resolve, reject) => {
      const step = database.transaction(DOCUMENTS, 'readwrite');
      const store = step.objectStore(DOCUMENTS);
      let after: T | undefined;
      const read = store.get(id) as IDBRequest<T | undefined>;
      read.onsuccess = () => {
        const before = read.result;
        if (!before) return;
        const edited = edit(before);
        if (edited === before) {
          after = before;
        } else if (edited) {
          after = { ...edited, _id: id, _rev: before._rev + 1 };
          store.put(after);
        } else {
          store.delete(id);
        }
      };
      step.oncomplete = () => resolve(after);
      step.onerror = step.onabort = () => reject(step.error ?? new Error('The device could not store the record.'));
    });
  }

  async remove(id: string): Promise<void> {
    await requireRoom(true);
    await this.#run('readwrite', (store) => store.delete(id));
  }

  async #run<R>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => IDBRequest<R>): Promise<R> {
    const database = await this.#open();
    return new Promise((resolve, reject) => {
      const step = database.transaction(DOCUMENTS, mode);
      const request = work(step.objectStore(DOCUMENTS));
      step.oncomplete = () => resolve(request.result);
      step.onerror = step.onabort = () => reject(step.error ?? new Error('The device could not be read.'));
    });
  }

  #open(): Promise<IDBDatabase> {
    this.#opened ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(this.#name, 1);
      request.onupgradeneeded = () => {
        const store = request.result.createObjectStore(DOCUMENTS, { keyPath: '_id' });
        store.createIndex('code', 'code');
        store.createIndex('db_id', 'db_id');
      };
      request.onsuccess = () => {
        // The browser closes the store after a failed write. Open it again for the next call.
        request.result.onclose = () => (this.#opened = undefined);
        resolve(request.result);
      };
      request.onerror = () => reject(request.error ?? new Error('The device store could not be opened.'));
    });
    this.#opened.catch(() => (this.#opened = undefined));
    return this.#opened;
  }
}
