/*
 * Maps screen names to dynamic imports, so a form's code is fetched when its screen is loaded; new
 * and edited properties share one component.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const propertyForms: ScreenEntry[] = [
  { name: 'property/new', load: () => import('./property-new.component').then((m) => m.PropertyNewComponent) },
  { name: 'property/edit', load: () => import('./property-new.component').then((m) => m.PropertyNewComponent) },
  {
    name: 'PropertyDescriptionEditorComponent',
    load: () =>
      import('./site-texts/property-description-editor.component').then((m) => m.PropertyDescriptionEditorComponent),
  },
];
