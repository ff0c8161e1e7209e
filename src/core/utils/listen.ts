import { isObservable, type Observable, Subscription } from 'rxjs';

/**
 * Keeps streams running, each for itself, and gives back what ends them all: what a `BackgroundWork`
 * returns. A function among them ends something that runs already.
 */
export function listen(...works: (Observable<unknown> | (() => void))[]): () => void {
  const all = new Subscription();
  for (const work of works) all.add(isObservable(work) ? work.subscribe() : work);
  return () => all.unsubscribe();
}
