import { ApplicationRef, inject } from '@angular/core';

/**
 * Longest time in milliseconds from the end of a press that took effect to the second press of a double click. People
 * click more slowly with a mouse than with a finger or a key.
 */
const TWICE = 400;
const TWICE_BY_MOUSE = 500;
/** After this time, the same button takes effect again, although it stands for the next record by now. */
const AGAIN = 320;
/** Longest distance between the two presses in pixels. */
const NEAR = 24;
const CONTROL =
  'a, button, input, select, textarea, label, summary, [contenteditable=true], ' +
  '[role=button], [role=menuitem], [role=option], [role=row]';
const TICKED = 'input:is([type=checkbox], [type=radio])';
/** Text is typed in these: Enter and the space bar don't press them. */
const TYPED = `:is(input, select, textarea, [contenteditable=true]):not(${TICKED}, [type=button], [type=submit])`;
/** Keys that activate a control or close a dialog. */
const PRESSES = ['Enter', ' ', 'Escape'];

/** The target of a press, described so that a change is noticed. */
interface PressTarget {
  control: Element;
  name: string;
  /** Whether a star, switch or checkbox is on. */
  state: string | boolean;
  /** The page or dialog of the control. */
  screen: Element | null;
  /** The `data-key` of the elements around the control, from the inside out. */
  records: string;
  /** The last entry of each list around the control. */
  listEnds: readonly Element[];
}

interface Press {
  event: MouseEvent | KeyboardEvent;
  target: PressTarget;
}

/**
 * Ignores the second press of a double click, and the repeats of a held key, if their target is not the same as that of
 * the first press: the first one may have put another button or record in the same place, or turned on a switch.
 *
 * A double click is two presses, by pointer, Enter or space bar. Its time starts at the last press that took effect. It
 * is shorter if only the record has changed, so that someone who keeps pressing "next" or "remove" gets on.
 *
 * The target is the same if the control, its text, its state and its records are. If a control stays while its record
 * changes, as in a wizard or next to a list, put the record's key in `data-key` on an element around it. Rows that are
 * tracked by index don't need it: removing one removes the last element of the list.
 */
export function guardDoubleClicks(): void {
  const app = inject(ApplicationRef);
  /** The last press that took effect. */
  let last: Press | undefined;
  let current: PressTarget;
  let isSecond = false;
  let isQuick = false;
  let isIgnored = false;
  let byTouch = false;
  let keyTarget: EventTarget | null = null;

  const begin = (event: MouseEvent | KeyboardEvent, longest = TWICE): void => {
    const time = last ? event.timeStamp - last.event.timeStamp : Infinity;
    current = pressTargetOf(event.target as Element);
    isIgnored = false;
    isSecond = time < longest && isSamePlace(last!.event, event);
    isQuick = time < AGAIN;
    if (!isSecond) last = { event, target: current };
  };
  const check = (event: MouseEvent | KeyboardEvent): void => {
    if (isSecond && !isIgnored) {
      // Render the result of the first press before comparing.
      app.tick();
      const target = event.target as Element;
      isIgnored = !isSameButton(last!.target, target) || (isQuick && !isSameRecord(last!.target, target));
    }
    if (isIgnored) drop(event);
    else if (event.type !== 'mousedown') last = { event, target: current };
  };
  const listen = { capture: true };

  addEventListener(
    'pointerdown',
    (event) => {
      byTouch = event.pointerType !== 'mouse';
      if (byTouch) begin(event);
    },
    listen,
  );
  addEventListener(
    'mousedown',
    (event) => {
      if (!byTouch) {
        // For a mouse, `detail` follows the double-click speed of the system. For taps, not all browsers set it.
        if (event.detail < 2) last = undefined;
        begin(event, TWICE_BY_MOUSE);
      }
      check(event);
    },
    listen,
  );
  addEventListener(
    'click',
    (event) => {
      // `detail` is 0 for clicks by keyboard.
      if (event.detail) check(event);
    },
    listen,
  );
  addEventListener(
    'keydown',
    (event) => {
      const target = event.target as Element;
      if (event.repeat) {
        if (PRESSES.includes(event.key) && !(target === keyTarget && isTyped(event))) drop(event);
        return;
      }
      keyTarget = target;
      if (['Enter', ' '].includes(event.key) && target.matches(CONTROL) && !target.matches(TYPED)) {
        begin(event);
        check(event);
      } else {
        // The user types, or moves on to another control. Enter in a field may open a question.
        last = event.key === 'Enter' ? { event, target: pressTargetOf(target) } : undefined;
        isSecond = false;
      }
    },
    listen,
  );
}

function drop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** For keys the place is the focus, which the first press may have moved. */
function isSamePlace(a: Event, b: Event): boolean {
  if (a instanceof MouseEvent && b instanceof MouseEvent)
    return Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY) < NEAR;
  return a.type === b.type;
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
  return {
    control,
    name: nameOf(control),
    state: stateOf(control),
    screen: screenOf(control),
    records: recordsOf(control),
    listEnds,
  };
}

/** Whether the target is the same button, if perhaps that of the next record. */
function isSameButton({ control, name, state, screen }: PressTarget, target: Element): boolean {
  const now = controlOf(target);
  return (control === now || name !== '') && name === nameOf(now) && state === stateOf(now) && screen === screenOf(now);
}

function isSameRecord({ control, records, listEnds }: PressTarget, target: Element): boolean {
  return (
    control === controlOf(target) &&
    control.isConnected &&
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

function stateOf(control: Element): PressTarget['state'] {
  if (control.matches(TICKED)) return (control as HTMLInputElement).checked;
  return ['aria-pressed', 'aria-checked', 'aria-selected'].map((name) => control.getAttribute(name)).join();
}

function screenOf(control: Element): Element | null {
  return control.closest('[role=dialog], [role=alertdialog], page-stack > .page');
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
