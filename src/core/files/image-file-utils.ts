import { catchError, defer, EMPTY, type Observable } from 'rxjs';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { ImageOutput } from '#core/utils/enumerations';

export interface ResizedBlob {
  file_data: Blob;
  /** The original name of the file, even if the format has changed. */
  file_name: string;
}

export interface ResizedText {
  /** A data URL. */
  file_base64: string;
  file_name: string;
}

/** Longest side in pixels of pictures that are uploaded. */
const LONGEST = 1920;

/**
 * Rotates a picture upright, scales it down and converts it to PNG. Completes without a value if the file isn't a
 * readable picture.
 */
export function resizeImage(file: File, output: typeof ImageOutput.Blob): Observable<ResizedBlob>;
export function resizeImage(file: File, output: typeof ImageOutput.Base64): Observable<ResizedText>;
export function resizeImage(file: File, output: ImageOutput): Observable<ResizedBlob | ResizedText> {
  if (!file.type.includes('image')) return EMPTY;
  return silently(async () => {
    const { drawAside } = await import('#platform/device/draw-aside');
    const picture = await drawAside(file, { maxWidth: LONGEST, maxHeight: LONGEST, type: 'image/png' });
    const file_name = file.name;
    return output === ImageOutput.Blob
      ? { file_data: picture, file_name }
      : { file_base64: await blobToDataUrl(picture), file_name };
  });
}

/** Downloads a file as a data URL. Completes without a value if that fails. */
export function urlToDataUrl(address: string): Observable<string> {
  return silently(async () => blobToDataUrl(await download(address)));
}

export async function download(address: string): Promise<Blob> {
  const reply = await fetch(prepareSafeUrl(address));
  // Don't take an error page for the picture.
  if (!reply.ok) throw new Error(String(reply.status));
  return reply.blob();
}

export function blobToDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error ?? new Error('The file could not be read.'));
    reader.readAsDataURL(blob);
  });
}

export function mimeTypeOfDataUrl(dataUrl: string): string {
  return /^[^:;]*:([^;]*)/.exec(dataUrl.split(',')[0] ?? '')?.[1] ?? '';
}

export function dataUrlToBlob(dataUrl: string): Blob {
  return base64ToBlob(dataUrl.slice(dataUrl.indexOf(',') + 1), mimeTypeOfDataUrl(dataUrl));
}

export function base64ToBlob(base64: string, type = 'image/png'): Blob {
  return new Blob([Uint8Array.from(atob(base64), (sign) => sign.charCodeAt(0))], { type });
}

export function blobToFile(blob: Blob, name: string): File {
  return new File([blob], name, { type: blob.type, lastModified: Date.now() });
}

export interface PhotoUpload {
  image_name: string;
  position: number;
  description: string;
  category: string;
  /** The server ignores a second photo with the same id. */
  upload_id?: string;
}

/** The form data for uploading a property's photo. `picture` may be a data URL, which the server decodes. */
export function buildPhotoUploadForm(picture: Blob | string, photo: PhotoUpload): FormData {
  const form = new FormData();
  form.append(
    'uploadFile',
    typeof picture === 'string' ? new Blob([picture], { type: 'application/image' }) : picture,
    photo.image_name,
  );
  form.append('position', String(photo.position));
  form.append('description', photo.description);
  form.append('category', photo.category);
  if (photo.upload_id) form.append('upload_id', photo.upload_id);
  return form;
}

/** Such as "2 MB"; '' for sizes of 1024 TB or more. */
export function formatFileSize(bytes: number): string {
  let size = bytes;
  for (const unit of ['bytes', 'KB', 'MB', 'GB', 'TB']) {
    if (size < 1024) return `${Math.round(size)} ${unit}`;
    size /= 1024;
  }
  return '';
}

function silently<T>(work: () => Promise<T>): Observable<T> {
  return defer(work).pipe(catchError(() => EMPTY));
}
