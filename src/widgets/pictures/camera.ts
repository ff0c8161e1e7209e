import type { PictureRequest } from '#platform/device/device';

/** How pictures are asked of the phone: upright, and no larger than is useful. */
export const PICTURE = { quality: 100, targetWidth: 1000, targetHeight: 1000 } as const satisfies Omit<
  PictureRequest,
  'source'
>;

/** Where a phone's pictures come from, as an action sheet offers it. */
export const PICTURE_SOURCES = [
  { name: 'take_photo', icon: 'photo_camera' },
  { name: 'choose_from_library', icon: 'folder_open' },
];
