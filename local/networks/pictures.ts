import type { Services } from '#local/services';

/** A picture sent as data becomes a file. Otherwise the one from before stays, unless it was taken away. */
export function keptPicture({ files }: Pick<Services, 'files'>, sent: string | null | undefined, before: string | null): string | null {
  const [, type, data] = /^data:(image\/[\w.+-]+);base64,(.+)$/s.exec(sent ?? '') ?? [];
  if (type && data) return files.put(`networks/${crypto.randomUUID()}`, type, Buffer.from(data, 'base64'));
  return sent ? before : null;
}
