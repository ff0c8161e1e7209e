import type { Services } from '#local/services';

/** Stores a picture that was sent as data in a folder, and gives its address; nothing for any other text. */
export function storedPicture(
  { files }: Pick<Services, 'files'>,
  folder: string,
  sent: string | null | undefined,
): string | undefined {
  const [, type, data] = /^data:(image\/[\w.+-]+);base64,(.+)$/s.exec(sent ?? '') ?? [];
  return type && data ? files.put(`${folder}/${crypto.randomUUID()}`, type, Buffer.from(data, 'base64')) : undefined;
}

/** A new picture, or the one from before unless it was taken away. */
export function keptPicture(
  services: Pick<Services, 'files'>,
  folder: string,
  sent: string | null | undefined,
  before: string | null,
): string | null {
  return storedPicture(services, folder, sent) ?? (sent ? before : null);
}
