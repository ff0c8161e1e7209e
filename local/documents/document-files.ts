import { createHash } from 'node:crypto';
import type { Document, DocumentFile } from '#documents/document';
import { documentKinds } from '#documents/document-kinds';
import type { StoredFile } from '#local/files/files';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';

const MB = 1_000_000;

/** The stored file behind an address of the file service. */
function fileAt({ files }: Pick<Services, 'files'>, address: string): StoredFile | undefined {
  const { pathname, searchParams } = new URL(address, 'http://here');
  return pathname.startsWith('/files/')
    ? files.get(decodeURIComponent(pathname.slice('/files/'.length)), searchParams.get('key') ?? '')
    : undefined;
}

/** The path of a file that was uploaded for a document. Undefined for links, also for those to an agency's other files. */
export function uploadedPath(address: string): string | undefined {
  const path = URL.parse(address, 'http://here')?.pathname ?? '';
  return /^\/files\/((?:users\/[^/]+\/)?documents\/.+)$/.exec(path)?.[1];
}

const sizeText = (bytes: number): string =>
  bytes < MB ? `${Math.ceil(bytes / 1000)} kB` : `${(bytes / MB).toFixed(1).replace('.', ',')} MB`;

/**
 * Adds the fingerprint of a stored file; other web addresses become links. Files to be signed must be smaller than
 * others. An uploaded file that is gone was replaced or removed by a colleague; links that users typed may lead anywhere.
 */
export function checkedFile(
  services: Pick<Services, 'files'>,
  { name, url, file_type }: DocumentFile,
  kind: Document['document_type'],
): DocumentFile {
  const file = URL.canParse(url, 'http://here') ? fileAt(services, url) : undefined;
  if (!file && file_type !== 'link' && uploadedPath(url)) refuse(400, 'documentHasChanged');
  if (!file) return /^https?:\/\//i.test(url) ? { name, url, file_type: 'link' } : refuse(400, 'Invalid address');
  const { length } = file.content;
  if (documentKinds[kind].signing === 'electronic' && length > 10 * MB) refuse(400, 'largerThan10MB');
  if (length > 25 * MB) refuse(400, 'largerThan25MB');
  const cript_sha256 = createHash('sha256').update(file.content).digest('hex');
  return { name, url, file_type: file.type || file_type, size: sizeText(length), cript_sha256 };
}
