/*
 * Registers the screens for setting up pipelines and reasons for losing deals, each loaded by a
 * dynamic import. Entries with an address also name a path, while the others have only a name.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const dealSetUp: ScreenEntry[] = [
  {
    name: 'PipelineGroupFormPage',
    address: 'pipeline-group',
    load: () => import('./pipeline-group-form.page').then((m) => m.PipelineGroupFormPage),
  },
  {
    name: 'PipelineGroupDeleteOverflowComponent',
    load: () => import('./pipeline-group-delete.component').then((m) => m.PipelineGroupDeleteOverflowComponent),
  },
  {
    name: 'DealSelectPipelineComponent',
    load: () => import('./deal-select-pipeline.component').then((m) => m.DealSelectPipelineComponent),
  },
  {
    name: 'settings/pipelines',
    address: 'settings/pipelines',
    load: () => import('./pipeline.component').then((m) => m.PipelineComponent),
  },
  {
    name: 'settings/deal-lost-reason',
    address: 'settings/deal-lost-reason',
    administrators: true,
    // Of these screens, only this one is marked for administrators.
    load: () => import('./deal-lost-reasons.page').then((m) => m.DealLostReasonsPage),
  },
];
