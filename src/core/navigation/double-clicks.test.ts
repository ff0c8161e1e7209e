import { TestBed } from '@angular/core/testing';
import { guardDoubleClicks } from './double-clicks';

const heard: string[] = [];
const target = (selector: string): Element => document.querySelector(selector)!;

function press(selector: string, detail = 1): void {
  for (const name of ['mousedown', 'click'])
    target(selector).dispatchEvent(new MouseEvent(name, { bubbles: true, cancelable: true, detail }));
}

/**
 * A list whose rows are tracked by index: removing an entry removes the last row, and the others show the next entry.
 */
const phones = '<div class="row"><button>Remove</button></div>'.repeat(3);

beforeAll(() => {
  TestBed.runInInjectionContext(guardDoubleClicks);
  document.addEventListener('click', (event) => heard.push((event.target as Element).textContent!));
});
beforeEach(() => (heard.length = 0));

it.each<[string, string, (button: Element) => void, boolean]>([
  ['the same button', '<button>Next month</button>', () => undefined, true],
  [
    'a switch whose icon has changed',
    '<button><i aria-hidden="true">off</i></button>',
    (button) => (button.firstElementChild!.textContent = 'on'),
    true,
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
  press('button');
  expect(heard).toHaveLength(passes ? 3 : 2);
});

it('a held key repeats characters and scrolls, but activates a control only once', () => {
  document.body.innerHTML = '<button>Delete</button><button>Yes</button><textarea></textarea>';
  const hold = (selector: string, key: string, repeat = true): boolean =>
    target(selector).dispatchEvent(new KeyboardEvent('keydown', { key, repeat, bubbles: true, cancelable: true }));
  expect(hold('button', 'Enter', false)).toBe(true);
  expect(hold('button', 'Enter')).toBe(false);
  expect(hold('button + button', 'Enter')).toBe(false);
  expect(hold('textarea', 'Enter')).toBe(false);
  expect(hold('textarea', 'Enter', false)).toBe(true);
  expect(hold('textarea', 'Enter')).toBe(true);
  expect(hold('body', ' ', false)).toBe(true);
  expect(hold('body', ' ')).toBe(true);
});
