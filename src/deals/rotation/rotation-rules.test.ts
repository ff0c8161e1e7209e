/*
 * Checks who appears in the summary and in what order, ignoring case. Translation is left out by
 * returning words unchanged.
 */
import { usersSummary } from './rotation-rules';

it.each([
  ['-Ana', ''],
  ['Ana', 'Ana'],
  ['Bruno -Davi ana', 'ana and Bruno'],
  ['carla Bruno ana', 'ana, Bruno and carla'],
])('of the users %s, "%s" take part', (names, summary) => {
  // A leading "-" marks a user as removed.
  const users = names
    .split(' ')
    .map((name) => ({ db_id: name, fullname: name, ...(name[0] === '-' && { action: 'DELETE' as const }) }));
  expect(usersSummary(users, (words) => words)).toBe(summary);
});
