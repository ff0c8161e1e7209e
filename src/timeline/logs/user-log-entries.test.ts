/*
 * Checks that logs with equal times get distinct keys, within one call of `logEntries` and across
 * two.
 */
import { logEntries } from './user-log-entries';

it('gives logs of the same second different keys, also on different pages', () => {
  const mails = (...names: string[]) =>
    logEntries(
      names.map((link_name) => ({
        type: 'mail',
        action: 'create',
        created_at: '2026-03-05T12:00:00Z',
        details: { label: ['sent'], link_name },
      })),
    );
  // The two equal Bruno logs differ only by the number at the key's end, 1 and 2.
  const keys = [...mails('Alice', 'Bruno', 'Bruno'), ...mails('Caio', 'Dora')].map(({ key }) => key);
  expect(new Set(keys).size).toBe(5);
});
