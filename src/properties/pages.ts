/*
 * Gathers the screens, blocks and background work of the property folders into one `Area`. Folders
 * that export a list of screens are spread into it, while the gallery is a single entry.
 */
import type { Area, BackgroundWork } from '#core/navigation/area';
import type { Type } from '@angular/core';
import { buildingScreens, salesMirrorBlock } from './buildings/pages';
import { propertyDetails, propertyDetailsBlock } from './details/pages';
import { propertyForms } from './form/pages';
import { propertyGallery } from './gallery/pages';
import { featureScreens } from './inputs/pages';
import { propertyLists } from './list/pages';
import { performanceBlock } from './performance/pages';
import { propertyPickers } from './search/pages';

/**
 * Each background entry is a function with a dynamic import, so its module loads only when the
 * function is called. It has to resolve to the class itself, hence the `then` that picks it from
 * the module.
 */
export const properties: Area = {
  screens: [
    ...buildingScreens,
    propertyGallery,
    ...featureScreens,
    ...propertyDetails,
    ...propertyForms,
    ...propertyLists,
    ...propertyPickers,
  ],
  blocks: [performanceBlock, propertyDetailsBlock, salesMirrorBlock],
  background: [
    (): Promise<Type<BackgroundWork>> =>
      import('./list/pending-properties.service').then((file) => file.PendingProperties),
    (): Promise<Type<BackgroundWork>> =>
      import('./device/properties-upkeep.service').then((file) => file.PropertiesUpkeep),
    (): Promise<Type<BackgroundWork>> =>
      import('./device/queued-photos-upload.service').then((file) => file.QueuedPhotosUpload),
  ],
};
