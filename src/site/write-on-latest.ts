import { RequestError } from '#core/requests/request-error';
import { siteRefusals } from './server-refusals';

/** Saves a whole record. If another user has saved it since it was read, it is read again before the next try. */
export async function writeOnLatest<T>(
  write: () => Promise<T>,
  readAgain: () => Promise<unknown> = () => Promise.resolve(),
  tries = 4,
): Promise<T> {
  try {
    return await write();
  } catch (error) {
    if (!tries || RequestError.from(error).message !== siteRefusals.writtenMeanwhile) throw error;
    await readAgain();
    return writeOnLatest(write, readAgain, tries - 1);
  }
}
