import { ApplicationRef, inject } from '@angular/core';

/** The second tap of a double tap follows within this time, in milliseconds, and this close, in pixels. */
const TWICE = 400;
const NEAR = 24;
const CONTROL =
  'a, button, input, select, textarea, label, summary, [contenteditable=true], ' +
  '[role=button], [role=menuitem], [role=option], [role=row]';
/** Keys that press a control, or close a dialog. */
const PRESSES = ['Enter', ' ', 'Escape'];

/** What a press meets. */
interface Thing {
  control: Element;
  name: string;
  /** The records around it, from the inside out. */
  records: string;
  /** The last entry of each list around it. */
  listEnds: readonly Element[];
}

/**
 * The second press of a double click, and the repeats of a key that is held down, do nothing unless they meet the
 * same thing as the first press: its work may have put another button, or another record, in the same place.
 *
 * A thing is a control under one name. Where a control stays while the record behind it changes, as in a wizard or
 * beside a list, an element around it names the record in `data-key`. Rows that are tracked by their index need no
 * such mark: when one is removed, the last element of the list goes.
 */
export function keepPressesApart(): void {
  const app = inject(ApplicationRef);
  let first: Thing | undefined;
  let last: MouseEvent | undefined;
  let isSecond = false;
  let byTouch = false;
  let keyTarget: EventTarget | null = null;

  const begin = (event: MouseEvent, isQuick: boolean): void => {
    isSecond = isQuick && !!last && distance(last, event) < NEAR;
    if (!isSecond) first = thingOf(event.target as Element);
    last = event;
  };
  const check = (event: MouseEvent): void => {
    // The keyboard's clicks have no count.
    if (!isSecond || !event.detail) return;
    // A quick press may come before the work of the first one shows.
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
      // Browsers count the clicks of a mouse as its owner has set it, but not all of them count taps.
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

/** A key that is held down in a text types on, and on the page it scrolls. */
function isTyped({ key, target }: KeyboardEvent): boolean {
  const element = target as Element;
  return element.matches('textarea, [contenteditable=true]') || (key === ' ' && element.matches('input, body'));
}

function thingOf(target: Element): Thing {
  const control = controlOf(target);
  const listEnds: Element[] = [];
  for (let element = control; element.parentElement; element = element.parentElement)
    if (!element.hasAttribute('data-key')) listEnds.push(listEnd(element));
  return { control, name: nameOf(control), records: recordsOf(control), listEnds };
}

function isSame({ control, name, records, listEnds }: Thing, target: Element): boolean {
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

/** Without what is hidden from screen readers: the icon of a switch changes with it. */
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
