import { buildPhotoUploadForm, type PhotoUpload } from '#core/files/image-file-utils';
import { TILE } from '#core/files/picture-size';

/** The form that uploads a property's photo, with the small copy that lists and galleries show. */
export async function photoForm(picture: Blob, photo: PhotoUpload): Promise<FormData> {
  const form = buildPhotoUploadForm(picture, photo);
  const { drawAside } = await import('#platform/device/draw-aside');
  const options = { maxWidth: TILE, maxHeight: TILE, type: 'image/jpeg', quality: 0.8 } as const;
  const small = await drawAside(picture, options).catch(() => undefined);
  if (small) form.append('small', small, photo.image_name);
  return form;
}
