/*
 * Tests the collection on SQLite databases in memory. Each test opens its own, so keys and codes
 * start at 1 and can be written into the expectations.
 */
import { Collection, type CollectionDefinition, type Stored } from './collection.ts';
import { Database } from './database.ts';

interface Person extends Stored {
  name: string;
  phone?: string;
}

function people(names: string[]): Collection<Person> {
  const records = new Collection<Person>(new Database(':memory:'), {
    name: 'person',
    columns: { name: (person) => person.name.toLowerCase() },
    orders: [['name']],
    words: (person) => [person.name, person.phone],
  });
  for (const name of names) records.insert('a', { name });
  return records;
}

it('returns pages without skipped or repeated rows while records are inserted', () => {
  const records = people(['Bia', 'Caio', 'Davi', 'Eva']);
  const first = records.page('a', { order: ['name'], limit: 2 });
  records.insert('a', { name: 'Ana' });
  // Removes Caio, the row at which the cursor stands. The cursor holds his values and not an
  // offset, so the next page still starts with Davi, and Ana, who sorts before him, does not shift
  // it.
  records.remove('a', first.rows[1]!.db_id);
  const second = records.page('a', { order: ['name'], limit: 2, cursor: first.cursor });
  expect([...first.rows, ...second.rows].map((person) => person.name)).toEqual(['Bia', 'Caio', 'Davi', 'Eva']);
  expect(second.cursor).toBe('');
});

it('finds records of the agency by the beginnings of words, and ignores accents', () => {
  const records = people(['João da Silva', 'Joana Prado']);
  records.insert('b', { name: 'Joaquim' });
  const found = (search: string): string[] => records.page('a', { search }).rows.map((person) => person.name);
  expect(found('joa')).toHaveLength(2);
  // Both words must match, in any order: "SIL" begins "Silva" and "joao" is "João" without its
  // accent.
  expect(found('SIL joao')).toEqual(['João da Silva']);
  expect(found('ilva')).toEqual([]);
  expect(found("' OR 1=1 --")).toEqual([]);
});

it('counts codes separately for each agency, and keeps them after changes', () => {
  const records = people(['Ana', 'Bia']);
  expect(records.insert('b', { name: 'Caio' }).code).toBe('1');
  const bia = records.byCode('a', 2)!;
  // The new code is ignored while the name changes, because only `recode` may change codes.
  expect(records.update('a', bia.db_id, { name: 'Bianca', code: '9' })).toMatchObject({ code: '2', name: 'Bianca' });
  expect(records.get('b', bia.db_id)).toBeUndefined();
});

it('never gives the key of a deleted record to a new one, even after the definition has changed', () => {
  const db = new Database(':memory:');
  // Opens the collection again on the same database. Other columns than the last time make it
  // rebuild its tables.
  const open = (columns: CollectionDefinition<Person>['columns'] = {}): Collection<Person> =>
    new Collection<Person>(db, { name: 'person', columns });
  const [ana, bia] = ['Ana', 'Bia'].map((name) => open().insert('a', { name }));
  open().remove('a', bia!.db_id);
  const caio = open({ name: (person) => person.name }).insert('a', { name: 'Caio' });
  open({ name: (person) => person.name }).remove('a', ana!.db_id);
  open({ name: (person) => person.name }).remove('a', caio.db_id);
  // The table is empty by now and is rebuilt once more by `open()`, so Davi's key 4 can only
  // follow from the remembered last key, 3.
  expect([caio.db_id, open().insert('a', { name: 'Davi' }).db_id]).toEqual([3, 4]);
});
