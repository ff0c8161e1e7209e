import type { PictureRequest } from '#platform/device/device';

/** The size and quality in which phones deliver pictures. */
export const PICTURE = { quality: 100, targetWidth: 1000, targetHeight: 1000 } as const satisfies Omit<
  PictureRequest,
  'source'
>;

/** The entries of the action sheet for pictures on phones. */
export const PICTURE_SOURCES = [
  { name: 'take_photo', icon: 'photo_camera' },
  { name: 'choose_from_library', icon: 'folder_open' },
];
