/*
 * Lists the widget demos by name, each with a function that imports its component. The showcase
 * page draws a button for each entry, finds the entry named in its address and calls load. The
 * first entry is shown when no name matches, so the list must not be empty and its order matters.
 */
import type { Type } from '@angular/core';

/**
 * Names must be unique, because the page tracks its buttons by them and find stops at the first
 * match.
 */
export interface ShowcaseSection {
  /** Also part of the section's address: "#/showcase/fields". */
  name: string;
  /**
   * The import runs only when this is called, so a section's code isn't needed until it is shown.
   * Later calls give the same class.
   */
  load: () => Promise<Type<unknown>>;
}

/** Each folder of widgets shows its own in all their states. */
export const sections: readonly ShowcaseSection[] = [
  { name: 'fields', load: () => import('#widgets/fields/fields.showcase').then((m) => m.FieldsShowcase) },
  { name: 'dates', load: () => import('#widgets/dates/dates.showcase').then((m) => m.DatesShowcase) },
  { name: 'popovers', load: () => import('#widgets/popovers/popovers.showcase').then((m) => m.PopoversShowcase) },
  { name: 'lists', load: () => import('#widgets/lists/lists.showcase').then((m) => m.ListsShowcase) },
  { name: 'table', load: () => import('#widgets/table/table.showcase').then((m) => m.TableShowcase) },
  { name: 'viewer', load: () => import('#widgets/viewer/viewer.showcase').then((m) => m.ViewerShowcase) },
  { name: 'charts', load: () => import('#widgets/charts/charts.showcase').then((m) => m.ChartsShowcase) },
  { name: 'map', load: () => import('#widgets/map/map.showcase').then((m) => m.MapShowcase) },
  { name: 'ordering', load: () => import('#widgets/ordering/ordering.showcase').then((m) => m.OrderingShowcase) },
  { name: 'wizard', load: () => import('#widgets/wizard/wizard.showcase').then((m) => m.WizardShowcase) },
  { name: 'list-pane', load: () => import('#widgets/list-pane/list-pane.showcase').then((m) => m.ListPaneShowcase) },
  { name: 'pictures', load: () => import('#widgets/pictures/pictures.showcase').then((m) => m.PicturesShowcase) },
  { name: 'display', load: () => import('#widgets/display/display.showcase').then((m) => m.DisplayShowcase) },
  { name: 'editor', load: () => import('#widgets/editor/editor.showcase').then((m) => m.EditorShowcase) },
];
