/*
 * Sends scripted mouse and keyboard events to small pieces of HTML and checks which of them the
 * guard lets through. The guard is installed once for all tests and remembers the last press, so
 * each test starts with a key that makes it forget. Mouse presses are counted by the clicks that
 * reach the document, key presses by whether their event was cancelled. Between two presses the
 * tests change the page, as the first press would have done in the app.
 */
import { TestBed } from '@angular/core/testing';
import { guardDoubleClicks } from './double-clicks';

const heard: string[] = [];
const target = (selector: string): Element => document.querySelector(selector)!;

/**
 * No "pointerdown" is sent, so the guard treats these as mouse presses and applies the longer
 * limit of 500 ms. It starts afresh when `detail` is below 2.
 */
function press(selector: string, detail = 1, time?: number): void {
  for (const name of ['mousedown', 'click'])
    send(selector, new MouseEvent(name, { bubbles: true, cancelable: true, detail }), time);
}

/** Returns whether the event may take effect. */
function send(selector: string, event: Event, time?: number): boolean {
  // An event's own time stamp is read-only, so a property on the object hides it.
  if (time !== undefined) Object.defineProperty(event, 'timeStamp', { value: time });
  // A dropped event has its default prevented, which makes `dispatchEvent` return false.
  return target(selector).dispatchEvent(event);
}

/**
 * A list whose rows are tracked by index: removing an entry removes the last row, and the others show the next entry.
 */
const phones = '<div class="row"><button>Remove</button></div>'.repeat(3);

// The guard listens on the window in the capture phase, so a click that it drops never reaches the
// listener on the document.
beforeAll(() => {
  TestBed.runInInjectionContext(guardDoubleClicks);
  document.addEventListener('click', (event) => heard.push((event.target as Element).textContent!));
});
beforeEach(() => {
  heard.length = 0;
  // The user moves on, so that presses of different tests don't belong together.
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', bubbles: true }));
});

// Each row gives the HTML, the change between the presses, and whether the second press passes.
// The presses follow each other within moments, so a changed record counts as well as a changed
// button.
it.each<[string, string, (button: Element) => void, boolean]>([
  ['the same button', '<button>Next month</button>', () => undefined, true],
  [
    'a button whose icon has changed',
    '<button><i aria-hidden="true">off</i></button>',
    (button) => (button.firstElementChild!.textContent = 'on'),
    true,
  ],
  [
    'a star that is now set',
    '<button aria-pressed="false">Favorite</button>',
    (button) => button.setAttribute('aria-pressed', 'true'),
    false,
  ],
  [
    'a button whose text has changed',
    '<button>Activate</button>',
    (button) => (button.textContent = 'Deactivate'),
    false,
  ],
  [
    'another button with the same text',
    '<button>Accept</button>',
    (button) => button.replaceWith(button.cloneNode(true)),
    false,
  ],
  ['a list that grows', phones, (button) => button.parentElement!.after(button.parentElement!.cloneNode(true)), true],
  ['a row that now shows the next entry', phones, () => target('.row:last-child').remove(), false],
  ['a row with a removed note below it', `${phones}<p>Note</p>`, () => target('p').remove(), true],
  [
    'the next step of a wizard',
    '<div data-key="1"><button>Next</button></div>',
    (button) => button.parentElement!.setAttribute('data-key', '2'),
    false,
  ],
  [
    'a row that moves within its list',
    '<ul><li data-key="1"><button>Star</button></li><li data-key="2"></li></ul>',
    () => target('li:last-child').remove(),
    true,
  ],
])('the second press meets %s', (_, html, change, passes) => {
  document.body.innerHTML = html;
  press('button');
  change(target('button'));
  press('button', 2);
  expect(heard).toHaveLength(passes ? 2 : 1);
  // With a `detail` of 1 this is a new press and no part of a double click, so it passes even
  // where the second was ignored.
  press('button');
  expect(heard).toHaveLength(passes ? 3 : 2);
});

// Time counts from the last press that took effect, and a changed record blocks for 320 ms. With
// presses every 200 ms, those at 0, 400 and 800 count, while 200, 600 and 1000 are ignored: three
// steps.
it.each<[string, number[], number]>([
  ['a double click', [0, 200], 1],
  ['a slow double click', [0, 310], 1],
  ['two presses', [0, 400], 2],
  ['a triple click', [0, 150, 300], 1],
  ['three quick presses', [0, 200, 400], 2],
  ['three presses', [0, 400, 800], 3],
  ['many quick presses', [0, 200, 400, 600, 800, 1000], 3],
])('%s at %j ms: %i steps of a wizard, by mouse and by keyboard', (_, times, steps) => {
  const wizard = '<div data-key="0"><button>Next</button></div>';
  let step = 0;
  const next = (): void => target('div').setAttribute('data-key', `${++step}`);
  const start = performance.now() + 10_000;
  document.body.innerHTML = wizard;
  target('button').addEventListener('click', next);
  times.forEach((time, index) => press('button', index + 1, start + time));
  expect(step).toBe(steps);

  step = 0;
  // New HTML also removes the click listener, so that only the loop below advances the wizard.
  document.body.innerHTML = wizard;
  for (const time of times) {
    const key = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
    // A scripted Enter causes no click, so the step is taken by hand if the key was let through.
    // The extra ten seconds keep the keys clear of the mouse presses above.
    if (send('button', key, start + 10_000 + time)) next();
  }
  expect(step).toBe(steps);
});

// At 350 ms the record no longer matters, since its limit is 320, but the button still does until
// 500. The element itself is replaced, so its text has to match.
it.each<[string, string, boolean]>([
  ['the same button of the next entry', '<button>Save</button>', true],
  ['another button', '<button>Delete</button>', false],
  ['the same button of a dialog', '<div role="dialog"><button>Save</button></div>', false],
  ['the background of a dialog', '<div></div>', false],
  ['a star that is now set', '<button aria-pressed="true">Save</button>', false],
])('a slow double click meets %s', (_, html, passes) => {
  const start = performance.now();
  document.body.innerHTML = '<button>Save</button>';
  press('button', 1, start);
  document.body.innerHTML = html;
  press('body > :last-child', 2, start + 350);
  expect(heard).toHaveLength(passes ? 2 : 1);
});

it('a checkbox that is double-clicked stays ticked', () => {
  document.body.innerHTML = '<label>Active <input type="checkbox" /></label>';
  press('input');
  press('input', 2);
  // The second press finds the box ticked, unlike the first, and is dropped. Cancelling a
  // checkbox's click makes the browser undo the change.
  expect((target('input') as HTMLInputElement).checked).toBe(true);
});

it('after a removal, a second Enter leaves the next entry alone, unless the user has moved there', () => {
  const enter = (selector: string, key = 'Enter'): boolean =>
    send(selector, new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  document.body.innerHTML = phones;
  expect(enter('button')).toBe(true);
  target('.row').remove();
  // This is now the button of the next row: same text, but another element, so it counts as
  // another record.
  expect(enter('button')).toBe(false);
  // Any key that doesn't press a control, except Enter, makes the guard forget the last press.
  enter('button', 'Tab');
  expect(enter('.row:last-child button')).toBe(true);
});

// Enter in a text field presses no control, but the guard still remembers it, because it may
// submit a form that opens a question.
it.each(['button', 'input'])('a second Enter leaves alone the question that Enter in <%s> has opened', (opener) => {
  const enter = (selector: string): boolean =>
    send(selector, new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
  document.body.innerHTML = `<${opener}></${opener}>`;
  expect(enter(opener)).toBe(true);
  document.body.innerHTML += '<div role="alertdialog"><button>Yes</button></div>';
  expect(enter('div button')).toBe(false);
});

it('a held key repeats characters and scrolls, but activates a control only once', () => {
  document.body.innerHTML = '<button>Delete</button><button>Yes</button><textarea></textarea>';
  const hold = (selector: string, key: string, repeat = true): boolean =>
    target(selector).dispatchEvent(new KeyboardEvent('keydown', { key, repeat, bubbles: true, cancelable: true }));
  expect(hold('button', 'Enter', false)).toBe(true);
  expect(hold('button', 'Enter')).toBe(false);
  expect(hold('button + button', 'Enter')).toBe(false);
  // The key went down on a button, so its repeats are dropped even in a text field that has
  // received the focus since. Only a new press there, as in the next line, makes repeats count as
  // typing.
  expect(hold('textarea', 'Enter')).toBe(false);
  expect(hold('textarea', 'Enter', false)).toBe(true);
  expect(hold('textarea', 'Enter')).toBe(true);
  expect(hold('body', ' ', false)).toBe(true);
  // On the body the space bar scrolls, so its repeats pass.
  expect(hold('body', ' ')).toBe(true);
});
