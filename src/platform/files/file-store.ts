export abstract class FileStore {
  /** Stores the file under the path and resolves with its address. */
  abstract upload(path: string, file: Blob): Promise<string>;
}
