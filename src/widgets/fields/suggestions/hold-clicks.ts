/** In milliseconds. Clicks don't wait longer, such as for a search without an answer. */
const PATIENCE = 3000;
/** In milliseconds. Each released click finds what the one before has changed on the screen. */
const RENDERED = 50;

/**
 * Holds back clicks outside `field` until the returned function is called. A tap leaves a field and presses a button at
 * once; the button must find what was typed. `pressed` is called for each click that waits.
 */
export function holdClicks(field: Element, pressed: () => void): () => void {
  /** The latest click on each element: an impatient second tap doesn't undo the first. */
  const held = new Map<EventTarget, MouseEvent>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const release = (): void => {
    document.removeEventListener('click', hold, true);
    clearTimeout(timer);
    // The caller may be within a render, in which a click's handlers must not run.
    [...held].forEach(([target, event], i) =>
      setTimeout(
        () => (target as Element).isConnected && target.dispatchEvent(new MouseEvent('click', event)),
        i * RENDERED,
      ),
    );
    held.clear();
  };
  const hold = (event: MouseEvent): void => {
    if (field.contains(event.target as Node)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    held.set(event.target!, event);
    timer ??= setTimeout(release, PATIENCE);
    pressed();
  };
  document.addEventListener('click', hold, true);
  return release;
}
