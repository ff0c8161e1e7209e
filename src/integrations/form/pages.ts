/*
 * Maps screen names to dynamic imports, so a form's code is loaded only when its load function
 * runs; callers such as openModal use the same name strings.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const integrationForms: ScreenEntry[] = [
  {
    name: 'IntegrationsFormModalComponent',
    load: () => import('./integrations-form-modal.component').then((m) => m.IntegrationsFormModalComponent),
  },
  {
    name: 'AiTextTemplatesComponent',
    load: () => import('./ai/ai-text-templates.component').then((m) => m.AiTextTemplatesComponent),
  },
  {
    name: 'PropertyOruloFormComponent',
    load: () => import('./networks/property-orulo-form.component').then((m) => m.PropertyOruloFormComponent),
  },
];
