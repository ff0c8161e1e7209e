import type { PictureRequest } from '#platform/device/device';

/** How pictures are asked of the phone: upright, and no larger than is useful. */
export const PICTURE = { quality: 100, targetWidth: 1000, targetHeight: 1000 } as const satisfies Omit<
  PictureRequest,
  'source'
>;
