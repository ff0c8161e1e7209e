/** In milliseconds. A click doesn't wait longer, such as for a search without an answer. */
const PATIENCE = 3000;

/**
 * Holds back clicks outside `field` until the returned function is called. A tap leaves a field and presses a button at
 * once; the button must find what was typed. `pressed` is called for each click that waits.
 */
export function holdClicks(field: Element, pressed: () => void): () => void {
  let held: MouseEvent | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const release = (): void => {
    document.removeEventListener('click', hold, true);
    clearTimeout(timer);
    const [event, target] = [held, held?.target as Element | undefined];
    held = undefined;
    // The caller may be within a render, in which a click's handlers must not run.
    if (event) setTimeout(() => target?.isConnected && target.dispatchEvent(new MouseEvent('click', event)));
  };
  const hold = (event: MouseEvent): void => {
    if (field.contains(event.target as Node)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    held = event;
    timer ??= setTimeout(release, PATIENCE);
    pressed();
  };
  document.addEventListener('click', hold, true);
  return release;
}
