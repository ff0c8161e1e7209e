import type { Area } from '#core/navigation/area';

const actionLists = (): Promise<typeof import('./actions/action-lists')> => import('./actions/action-lists');

export const timeline: Area = {
  screens: [
    { name: 'ActionListComponent', load: () => actionLists().then((m) => m.ActionListComponent) },
    { name: 'ContractActionListComponent', load: () => actionLists().then((m) => m.ContractActionListComponent) },
    { name: 'DealActionListComponent', load: () => actionLists().then((m) => m.DealActionListComponent) },
    { name: 'LeaseActionListComponent', load: () => actionLists().then((m) => m.LeaseActionListComponent) },
    { name: 'PropertyActionListComponent', load: () => actionLists().then((m) => m.PropertyActionListComponent) },
    {
      name: 'NoteDetailsModalComponent',
      load: () => import('./notes/note-details-modal.component').then((m) => m.NoteDetailsModalComponent),
    },
    {
      name: 'NoteFormModalComponent',
      load: () => import('./notes/note-form-modal.component').then((m) => m.NoteFormModalComponent),
    },
  ],
  blocks: [
    { name: 'timeline', load: () => import('./history/timeline.component').then((m) => m.TimelineComponent) },
    { name: 'deal-action-list', load: () => actionLists().then((m) => m.DealActionListComponent) },
    {
      name: 'user-logs-timeline',
      load: () => import('./logs/user-logs-timeline.component').then((m) => m.UserLogsTimelineComponent),
    },
  ],
};
