import { ApplicationRef, inject } from '@angular/core';

/**
 * Each block of a form edits its own copy of the record and gets the edits of other blocks with the next change
 * detection. A block that handles an answer of the server must call the returned function first; otherwise it could
 * overwrite what the user has just typed elsewhere. Call `catchUp` in an injection context.
 */
export function catchUp(): () => void {
  const app = inject(ApplicationRef);
  return () => app.tick();
}
