import type { Services } from '#local/services';

/** Stores a picture that was sent as a data URL and returns its address. Undefined for all other texts. */
export function storedPicture(
  { files }: Pick<Services, 'files'>,
  folder: string,
  sent: string | null | undefined,
): string | undefined {
  const [, type, data] = /^data:(image\/[\w.+-]+);base64,(.+)$/s.exec(sent ?? '') ?? [];
  return type && data ? files.put(`${folder}/${crypto.randomUUID()}`, type, Buffer.from(data, 'base64')) : undefined;
}

/** Returns the address of a new picture, or the previous one unless it was removed. */
export function keptPicture(
  services: Pick<Services, 'files'>,
  folder: string,
  sent: string | null | undefined,
  before: string | null,
): string | null {
  return storedPicture(services, folder, sent) ?? (sent ? before : null);
}
