import { afterEveryRender, ApplicationRef, inject } from '@angular/core';

/** One element on the path from the focused control up to its layer. */
interface Step {
  element: Element;
  parent: Element;
  place: number;
}

/** Wait until a new field, row or page has appeared and may have taken the focus itself. */
const SETTLED = 300;
/** Elements that remember their focus. When one closes, the focus returns to the layer below. */
const LAYER = '.page, side-menu, pane-panel, search-box, [role=dialog], [role=alertdialog]';
const REACHABLE = 'a[href], button, input, select, textarea, [contenteditable=true], [tabindex]:not([tabindex^="-"])';
const TEXT_FIELD =
  'textarea, [contenteditable=true], ' +
  'input:not([type=button], [type=checkbox], [type=color], [type=file], [type=radio], [type=range], [type=submit])';

/**
 * Restores keyboard focus when the focused control disappears, for example the "remove" button of a removed entry.
 * Without this, keyboard users would start again at the top of the page. The control that has taken its place gets the
 * focus, else the nearest one.
 */
export function keepFocus(): void {
  /** The last focused control of each layer with its path; the most recent layer is last. */
  const places = new Map<Element, readonly Step[]>();
  let byKeyboard = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** A control that gets the focus back later: it is disabled during a save, or the user has moved to a notice. */
  let resting: Element | undefined;
  let isStable = true;
  // Some work is not a request, so also check `aria-busy`.
  const isBusy = (): boolean => !isStable || !!document.querySelector('[aria-busy=true]');
  const lastControl = (): Element | undefined => [...places.values()].at(-1)?.[0]?.element;
  const restore = (): void => {
    timer = undefined;
    if (!byKeyboard || !isLost()) return;
    const latest = [...places.keys()].at(-1);
    const layer = [...places.keys()].findLast((each) => !each.closest('[inert]') && isVisible(each));
    if (!layer) return;
    const place = places.get(layer)!;
    const control = place[0]?.element;
    if (control && isBarred(control) && isVisible(control) && isBusy()) {
      resting = control;
      timer = setTimeout(restore, SETTLED);
      return;
    }
    const next = nearest(place, layer);
    // The control is still there, so the user has left it on purpose.
    if (next === control && layer === latest && control !== resting) return;
    const target = opensKeyboard(next) ? layer.closest<HTMLElement>('[tabindex]') : next;
    target?.focus({ preventScroll: true });
    // The new target may be a loading state. Keep the original path for when it closes.
    places.delete(layer);
    places.set(layer, place);
  };

  addEventListener('keydown', () => (byKeyboard = true), { capture: true });
  addEventListener(
    'pointerdown',
    () => {
      byKeyboard = false;
      resting = undefined;
    },
    { capture: true },
  );
  addEventListener('focusin', ({ target }) => {
    const layer = (target as Element).closest(LAYER);
    resting = !layer && byKeyboard ? lastControl() : undefined;
    if (!layer) return;
    for (const other of places.keys()) if (other === layer || !other.isConnected) places.delete(other);
    places.set(layer, wayTo(target as Element, layer));
  });
  inject(ApplicationRef).isStable.subscribe((now) => (isStable = now));
  afterEveryRender(() => {
    if (!byKeyboard) return;
    const control = lastControl();
    if (control && isBarred(control)) resting = control;
    else if (control === document.activeElement) resting = undefined;
    const lost = isLost();
    if (!lost && !resting) return;
    // Browsers take the focus from a disabled control only after this event.
    if (!lost) {
      clearTimeout(timer);
      timer = undefined;
    }
    timer ??= setTimeout(restore, SETTLED);
  });
}

function isLost(): boolean {
  return document.activeElement === document.body && document.hasFocus();
}

function isVisible(element: Element): boolean {
  return element.checkVisibility({ visibilityProperty: true });
}

/** Whether the control is disabled or inert. */
function isBarred(control: Element): boolean {
  return control.isConnected && (control.matches(':disabled') || !!control.closest('[inert]'));
}

/** On phones, focusing a text field opens the keyboard, which the user may have just closed. */
function opensKeyboard(element: Element): boolean {
  return element.matches(TEXT_FIELD) && matchMedia('(pointer: coarse)').matches;
}

function wayTo(target: Element, layer: Element): Step[] {
  const way: Step[] = [];
  for (let element = target; element !== layer; element = element.parentElement!)
    way.push({ element, parent: element.parentElement!, place: [...element.parentElement!.children].indexOf(element) });
  return way;
}

function nearest(way: readonly Step[], layer: Element): HTMLElement {
  const control = way[0]?.element as HTMLElement | undefined;
  if (control?.isConnected && isVisible(control) && !isBarred(control)) return control;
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
