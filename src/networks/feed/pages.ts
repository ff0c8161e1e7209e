/*
 * Makes the post editor available as a modal by name, loading it on demand.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const feedScreens: ScreenEntry[] = [
  {
    name: 'PostEditModalComponent',
    load: () => import('./post-edit-modal.component').then((m) => m.PostEditModalComponent),
  },
];
