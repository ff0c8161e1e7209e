import { RequestError } from '#core/requests/request-error';
import { siteRefusals } from './server-refusals';

/** Writes a record whole. Whoever comes second to somebody else's save reads it again first, and then tries again. */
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
