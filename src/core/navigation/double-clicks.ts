import { ApplicationRef, inject } from '@angular/core';

/** Longest time in milliseconds, and distance in pixels, between the two taps of a double tap. */
const TWICE = 400;
const NEAR = 24;
const CONTROL =
  'a, button, input, select, textarea, label, summary, [contenteditable=true], ' +
  '[role=button], [role=menuitem], [role=option], [role=row]';
/** Keys that activate a control or close a dialog. */
const PRESSES = ['Enter', ' ', 'Escape'];

/** The target of a press, described so that a change is noticed. */
interface PressTarget {
  control: Element;
  name: string;
  /** The `data-key` of the elements around the control, from the inside out. */
  records: string;
  /** The last entry of each list around the control. */
  listEnds: readonly Element[];
}

/**
 * Ignores the second press of a double click, and the repeats of a held key, if their target is not the same as that of
 * the first press: the first one may have put another button or record in the same place.
 *
 * The target is the same if the control, its text and its records are. If a control stays while its record changes, as
 * in a wizard or next to a list, put the record's key in `data-key` on an element around it. Rows that are tracked by
 * index don't need it: removing one removes the last element of the list.
 */
export function guardDoubleClicks(): void {
  const app = inject(ApplicationRef);
  let first: PressTarget | undefined;
  let last: MouseEvent | undefined;
  let isSecond = false;
  let byTouch = false;
  let keyTarget: EventTarget | null = null;

  const begin = (event: MouseEvent, isQuick: boolean): void => {
    isSecond = isQuick && !!last && distance(last, event) < NEAR;
    if (!isSecond) first = pressTargetOf(event.target as Element);
    last = event;
  };
  const check = (event: MouseEvent): void => {
    // `detail` is 0 for clicks by keyboard.
    if (!isSecond || !event.detail) return;
    // Render the result of the first press before comparing.
    app.tick();
    if (!isSame(first!, event.target as Element)) drop(event);
  };
  const listen = { capture: true };

  addEventListener(
    'pointerdown',
    (event) => {
      byTouch = event.pointerType !== 'mouse';
      if (byTouch) begin(event, event.timeStamp - (last?.timeStamp ?? 0) < TWICE);
    },
    listen,
  );
  addEventListener(
    'mousedown',
    (event) => {
      // For a mouse, `detail` follows the double-click speed of the system. For taps, not all browsers set it.
      if (!byTouch) begin(event, event.detail > 1);
      check(event);
    },
    listen,
  );
  addEventListener('click', check, listen);
  addEventListener(
    'keydown',
    (event) => {
      if (!event.repeat) keyTarget = event.target;
      else if (PRESSES.includes(event.key) && !(event.target === keyTarget && isTyped(event))) drop(event);
    },
    listen,
  );
}

function drop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

function distance(a: MouseEvent, b: MouseEvent): number {
  return Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);
}

/** A held key repeats characters in a text field, and scrolls the page. */
function isTyped({ key, target }: KeyboardEvent): boolean {
  const element = target as Element;
  return element.matches('textarea, [contenteditable=true]') || (key === ' ' && element.matches('input, body'));
}

function pressTargetOf(target: Element): PressTarget {
  const control = controlOf(target);
  const listEnds: Element[] = [];
  for (let element = control; element.parentElement; element = element.parentElement)
    if (!element.hasAttribute('data-key')) listEnds.push(listEnd(element));
  return { control, name: nameOf(control), records: recordsOf(control), listEnds };
}

function isSame({ control, name, records, listEnds }: PressTarget, target: Element): boolean {
  return (
    control === controlOf(target) &&
    control.isConnected &&
    name === nameOf(control) &&
    records === recordsOf(control) &&
    listEnds.every((end) => end.isConnected)
  );
}

function controlOf(target: Element): Element {
  const control = target.closest(CONTROL) ?? target;
  return (control instanceof HTMLLabelElement && control.control) || control;
}

function nameOf(control: Element): string {
  return control.matches(CONTROL) ? textOf(control) : '';
}

/** Leaves out elements that are hidden from screen readers: the icon of a switch changes with each press. */
function textOf(node: Node): string {
  if (!(node instanceof Element)) return node instanceof Text ? node.data : '';
  if (node.matches('[aria-hidden=true], [contenteditable=true]')) return '';
  return node.getAttribute('aria-label') ?? [...node.childNodes].map(textOf).join('');
}

function recordsOf(control: Element): string {
  const around = control.parentElement?.closest<HTMLElement>('[data-key]');
  return around ? `${around.dataset['key']} ${recordsOf(around)}` : '';
}

function listEnd(entry: Element): Element {
  const isPeer = (other: Element): boolean =>
    other.localName === entry.localName && other.classList[0] === entry.classList[0];
  return [...entry.parentElement!.children].findLast(isPeer)!;
}
