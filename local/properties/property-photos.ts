/*
 * Adds, edits and deletes single photos of a property through three form and delete routes. Each
 * handler loads the property through one check that also demands write access, builds a new photo
 * list, and saves it in one record update together with the covers and a new `updated_at`. Picture
 * files live apart from the record, so uploads store the file before the update and deletions
 * remove it after.
 */
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { covers, firstCover, forgetPictures, keepPicture } from './property-media.ts';
import { propertyRecords, type StoredPhoto, type StoredProperty } from './property-records.ts';
import { requireOnProperty } from './property-rights.ts';

export function registerPropertyPhotos(services: Services): void {
  const { api } = services;
  const records = propertyRecords(services);
  // An unknown property gives 404 before rights are checked, and a level below `read_write` is
  // refused.
  const found = (call: Call): StoredProperty => {
    const { id = '' } = call.params;
    const property = records.get(call.database, id) ?? refuse(404, 'propertyNotFound');
    requireOnProperty(call, property, 'read_write');
    return property;
  };
  const photoOf = ({ photos }: StoredProperty, { params }: Pick<Call, 'params'>): StoredPhoto =>
    photos.find((photo) => photo.db_id === Number(params['photo'])) ?? refuse(404, 'Photo not found');
  const touched = (): Pick<StoredProperty, 'updated_at'> => ({ updated_at: new Date().toISOString() });

  api.postForm('/property/:id/photos', {}, (call) => {
    const { files, fields } = call.form;
    const file = files.find((one) => one.field === 'uploadFile') ?? refuse(400, 'Invalid image');
    const property = found(call);
    const { upload_id } = fields;
    // A client that got no reply may send the same upload again. It gets the stored photo's keys,
    // and no second file is kept.
    const known = upload_id && property.photos.find((one) => one.upload_id === upload_id);
    if (known) return { id: known.db_id, url: known.url, image_key: known.image_key };
    const small = files.find((one) => one.field === 'small');
    const kept = keepPicture(services, file, small);
    // Photos and videos share this counter, and deleting doesn't lower it: after photo 3 of 3 is
    // deleted, the next upload gets 4.
    const db_id = property.last_media + 1;
    const photo: StoredPhoto = {
      ...kept,
      db_id,
      image_name: file.name,
      position: Number(fields['position']) || 0,
      description: fields['description'] ?? '',
      category: fields['category'] || 'photos',
      private: false,
      ...(upload_id && { upload_id }),
    };
    // Without a public cover, the new photo becomes it.
    records.update(call.database, property.db_id, {
      photos: [...property.photos, photo],
      last_media: db_id,
      cover_photo: property.cover_photo ?? { db_id, url: photo.url },
      ...touched(),
    });
    return { id: db_id, url: photo.url, image_key: photo.image_key };
  });

  api.postForm('/property/:id/photo/:photo', {}, (call) => {
    const { fields } = call.form;
    const property = found(call);
    const photo = photoOf(property, call);
    // The private cover has to stay private. Form values are strings, hence the comparison with
    // 'false'.
    if (fields['private'] === 'false' && property.cover_photo_private?.db_id === photo.db_id)
      refuse(400, 'coverIsInner');
    // An empty `private` changes nothing, while an empty `description` clears the text.
    const changed: StoredPhoto = {
      ...photo,
      ...(fields['private'] && { private: fields['private'] === 'true' }),
      ...(fields['description'] !== undefined && { description: fields['description'] }),
    };
    // Compares by identity, so `photo` must come from this same `property` object.
    const photos = property.photos.map((one) => (one === photo ? changed : one));
    // A private photo can't be the public cover.
    const hidden = changed.private && !photo.private && property.cover_photo?.db_id === photo.db_id;
    records.update(call.database, property.db_id, {
      photos,
      ...(hidden && { cover_photo: firstCover(photos) ?? property.cover_photo }),
      ...touched(),
    });
    return { message: 'slideshow_update_photo' };
  });

  api.delete('/property/:id/photo/:photo', {}, (call) => {
    const property = found(call);
    const photo = photoOf(property, call);
    const photos = property.photos.filter((one) => one !== photo);
    // A deleted public cover gives way to the first photo that isn't private, a deleted private
    // one to null.
    records.update(call.database, property.db_id, { photos, ...covers(photos, property), ...touched() });
    forgetPictures(services, [photo]);
    return {};
  });
}
