/** The hosted file store. */
export abstract class FileStore {
  /** Stores the file under the path and gives the address that shows it. */
  abstract upload(path: string, file: Blob): Promise<string>;
}
