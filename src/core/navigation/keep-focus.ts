import { afterEveryRender } from '@angular/core';

/** How the focus was reached, from the inside out: an element, what it stood in and its place there. */
interface Step {
  element: Element;
  parent: Element;
  place: number;
}

/** What may replace a control, or take the focus itself, has come by then: a field that opens, a row, a page. */
const SETTLED = 300;
/** What has a place of its own: closing it leads back to the place around it. */
const LAYER = '.page, side-menu, pane-panel, search-box, [role=dialog], [role=alertdialog]';
const REACHABLE = 'a[href], button, input, select, textarea, [contenteditable=true], [tabindex]:not([tabindex^="-"])';

/**
 * A control that goes while it has the focus, such as the "remove" of an entry, would leave people who work
 * with the keyboard at the start of the page. What stands in its place gets the focus, else what is nearest.
 */
export function keepFocus(): void {
  /** The last place in each page and dialog; the latest last. */
  const places = new Map<Element, readonly Step[]>();
  let byKeyboard = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** A control that can't have the focus for now, as during a save, gets it back afterwards. */
  let resting: Element | undefined;
  const restore = (): void => {
    timer = undefined;
    if (!byKeyboard || !isLost()) return;
    const latest = [...places.keys()].at(-1);
    const layer = [...places.keys()].findLast((each) => !each.closest('[inert]') && isVisible(each));
    if (!layer) return;
    const place = places.get(layer)!;
    const control = place[0]?.element;
    const next = nearest(place, layer);
    // Somebody has left it on purpose.
    if (next === control && layer === latest && control !== resting) return;
    resting = next ? undefined : control;
    next?.focus({ preventScroll: true });
    // What opens in its stead may only be loading, and leads back to the same place when it closes.
    places.delete(layer);
    places.set(layer, place);
  };

  addEventListener('keydown', () => (byKeyboard = true), { capture: true });
  addEventListener('pointerdown', () => (byKeyboard = false), { capture: true });
  addEventListener('focusin', ({ target }) => {
    const layer = (target as Element).closest(LAYER);
    if (!layer) return;
    for (const other of places.keys()) if (other === layer || !other.isConnected) places.delete(other);
    places.set(layer, wayTo(target as Element, layer));
  });
  afterEveryRender(() => {
    if (byKeyboard && timer === undefined && isLost()) timer = setTimeout(restore, SETTLED);
  });
}

function isLost(): boolean {
  return document.activeElement === document.body && document.hasFocus();
}

function isVisible(element: Element): boolean {
  return element.checkVisibility({ visibilityProperty: true });
}

function wayTo(target: Element, layer: Element): Step[] {
  const way: Step[] = [];
  for (let element = target; element !== layer; element = element.parentElement!)
    way.push({ element, parent: element.parentElement!, place: [...element.parentElement!.children].indexOf(element) });
  return way;
}

/** Nothing while the control is only disabled. */
function nearest(way: readonly Step[], layer: Element): HTMLElement | undefined {
  const control = way[0]?.element as HTMLElement | undefined;
  if (control?.isConnected && isVisible(control)) {
    if (!control.matches(':disabled') && !control.closest('[inert]')) return control;
    return undefined;
  }
  for (const { parent, place } of way) {
    if (!parent.isConnected) continue;
    const children = [...parent.children];
    const found =
      children.slice(place).flatMap(reachableIn).at(0) ?? children.slice(0, place).flatMap(reachableIn).at(-1);
    if (found) return found;
  }
  return layer as HTMLElement;
}

function reachableIn(element: Element): HTMLElement[] {
  return [element, ...element.querySelectorAll(REACHABLE)].filter(
    (each): each is HTMLElement =>
      each.matches(REACHABLE) &&
      !each.matches(':disabled, [tabindex^="-"]') &&
      !each.closest('[inert]') &&
      isVisible(each),
  );
}
