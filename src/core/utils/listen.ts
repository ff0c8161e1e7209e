import { isObservable, type Observable, Subscription } from 'rxjs';

/**
 * Subscribes to all streams and returns a function that ends them, as `BackgroundWork.start` must. A failing stream
 * doesn't end the others. Functions in `works` are called at the end.
 */
export function listen(...works: (Observable<unknown> | (() => void))[]): () => void {
  const all = new Subscription();
  for (const work of works) all.add(isObservable(work) ? work.subscribe() : work);
  return () => all.unsubscribe();
}
