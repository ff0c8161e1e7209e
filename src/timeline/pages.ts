/*
 * Registers the timeline's screens and blocks by name, each with a function that imports its
 * component. The imports are dynamic, so a component's module is requested when `load` is called
 * and not when this list is read.
 */
import type { Area } from '#core/navigation/area';

export const timeline: Area = {
  screens: [
    { name: 'ActionListComponent', load: () => import('./actions/action-lists').then((m) => m.ActionListComponent) },
    {
      name: 'ContractActionListComponent',
      // The action lists share one module, so each entry picks its own class from the same import.
      load: () => import('./actions/action-lists').then((m) => m.ContractActionListComponent),
    },
    {
      name: 'DealActionListComponent',
      load: () => import('./actions/action-lists').then((m) => m.DealActionListComponent),
    },
    {
      name: 'LeaseActionListComponent',
      load: () => import('./actions/action-lists').then((m) => m.LeaseActionListComponent),
    },
    {
      name: 'PropertyActionListComponent',
      load: () => import('./actions/action-lists').then((m) => m.PropertyActionListComponent),
    },
    {
      name: 'NoteDetailsModalComponent',
      load: () => import('./notes/note-details-modal.component').then((m) => m.NoteDetailsModalComponent),
    },
    {
      name: 'NoteFormModalComponent',
      load: () => import('./notes/note-form-modal.component').then((m) => m.NoteFormModalComponent),
    },
    {
      name: 'backup',
      address: 'backup',
      administrators: true,
      // Reached by its address as well, and marked for administrators because revisions can be
      // restored there.
      load: () => import('./revisions/revisions.page').then((m) => m.RevisionsPage),
    },
    {
      name: 'RevisionSummaryComponent',
      // `revisionTarget` opens this screen by its name as a text, so both places must change
      // together.
      load: () => import('./revisions/revision-summary.component').then((m) => m.RevisionSummaryComponent),
    },
  ],
  blocks: [
    { name: 'timeline', load: () => import('./history/timeline.component').then((m) => m.TimelineComponent) },
    {
      name: 'user-logs-timeline',
      load: () => import('./logs/user-logs-timeline.component').then((m) => m.UserLogsTimelineComponent),
    },
  ],
};
