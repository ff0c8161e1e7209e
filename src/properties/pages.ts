import type { Area, BackgroundWork } from '#core/navigation/area';
import type { Type } from '@angular/core';

export const properties: Area = {
  background: [
    (): Promise<Type<BackgroundWork>> =>
      import('./queued-photos-upload.service').then((file) => file.QueuedPhotosUpload),
  ],
};
