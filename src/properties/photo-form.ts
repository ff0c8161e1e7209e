import { blobToDataUrl, buildPhotoUploadForm, type PhotoUpload } from '#core/files/image-file-utils';
import { TILE } from '#core/files/picture-size';

/** The form data to upload a photo, with a small copy for lists and galleries. */
export async function photoForm(picture: Blob, photo: PhotoUpload): Promise<FormData> {
  const form = buildPhotoUploadForm(await blobToDataUrl(picture), photo);
  const { drawAside } = await import('#platform/device/draw-aside');
  const options = { maxWidth: TILE, maxHeight: TILE, type: 'image/jpeg', quality: 0.8 } as const;
  const small = await drawAside(picture, options).catch(() => undefined);
  if (small) form.append('small', small, photo.image_name);
  return form;
}
