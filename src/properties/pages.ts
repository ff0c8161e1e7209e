import type { Area, BackgroundWork } from '#core/navigation/area';
import type { Type } from '@angular/core';
import { propertyDetails, propertyDetailsBlock } from './details/pages';
import { propertyForms } from './form/pages';
import { featureScreens } from './inputs/pages';
import { propertyLists } from './list/pages';
import { propertyPickers } from './search/pages';

export const properties: Area = {
  screens: [...featureScreens, ...propertyDetails, ...propertyForms, ...propertyLists, ...propertyPickers],
  blocks: [propertyDetailsBlock],
  background: [
    (): Promise<Type<BackgroundWork>> => import('./properties-upkeep.service').then((file) => file.PropertiesUpkeep),
    (): Promise<Type<BackgroundWork>> =>
      import('./queued-photos-upload.service').then((file) => file.QueuedPhotosUpload),
  ],
};
