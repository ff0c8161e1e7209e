/*
 * Declares the template list, reserved for administrators and reachable by an address with an
 * optional pageOrigin, and the template form, which has no address.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const textTemplates: ScreenEntry[] = [
  {
    name: 'settings/text-templates',
    address: 'settings/text-templates/:pageOrigin?',
    administrators: true,
    load: () => import('./text-templates.component').then((m) => m.TextTemplatesComponent),
  },
  {
    name: 'TextTemplateFormComponent',
    load: () => import('./text-template-form.component').then((m) => m.TextTemplateFormComponent),
  },
];
