import type { Area, BackgroundWork } from '#core/navigation/area';
import type { Type } from '@angular/core';
import { featureScreens } from './inputs/pages';
import { propertyLists } from './list/pages';
import { propertyPickers } from './search/pages';

export const properties: Area = {
  screens: [...featureScreens, ...propertyLists, ...propertyPickers],
  background: [
    (): Promise<Type<BackgroundWork>> =>
      import('./queued-photos-upload.service').then((file) => file.QueuedPhotosUpload),
  ],
};
