import { ApplicationRef, inject } from '@angular/core';

/**
 * Each block of a form edits a copy of its record, which learns of the others' edits when the page is drawn. An answer
 * of the server may come before that, and would take the last letter back: the block calls this first. Made where
 * `inject` works.
 */
export function catchUp(): () => void {
  const app = inject(ApplicationRef);
  return () => app.tick();
}
