/*
 * Makes up contacts and serves them in pages, with a delay like that of a real request. Everything
 * is computed from the index, so the same count always gives the same people. The cursor is the
 * index of the next row as text, and an empty one marks the end.
 */
import { defer, delay, map, type Observable, of, timer } from 'rxjs';
import { RequestError } from '#core/requests/request-error';
import type { RowsPage } from './paged-list';

export interface ShowcasePerson {
  db_id: number;
  name: string;
  phone: string;
  /** Such as "2026-03-01". */
  since: string;
  /** Makes some rows higher. */
  note: string;
}

const FIRST =
  'Adriana Alexandre Beatriz Bruno Camila Carlos Daniela Diego Elisa Fábio Gabriel Helena Igor Júlia Karina Lucas Marina Nelson Olívia Paulo Rafael Sofia Tiago Vera';
const LAST =
  'Almeida Barros Camargo Duarte Esteves Figueiredo Gonçalves Hirata Lacerda Moreira Nakamura Oliveira Prado Queiroz Rocha Siqueira Teixeira Vasconcelos';
const NOTE =
  'Prefere visitas aos sábados pela manhã; procura um apartamento de três quartos perto do metrô, com vaga para dois carros.';
/**
 * Months count from 0, so 2 is March. UTC matches `toISOString`, which keeps the local time zone
 * from shifting the day.
 */
const NEWEST = Date.UTC(2026, 2, 31);
const DAY = 86_400_000;

/** The contacts of a large agency, newest first. */
export function people(count: number): ShowcasePerson[] {
  const [first, last] = [FIRST.split(' '), LAST.split(' ')];
  return Array.from({ length: count }, (_, index) => {
    const middle = Math.floor(index / 7) + index;
    // The remainder stays below 89,999,999, so there are always eight digits to split in two
    // halves: index 1 gives 10007919 and "(11) 91000-7919".
    const digits = String(10_000_000 + ((index * 7919) % 89_999_999));
    return {
      db_id: index + 1,
      name: `${first[(index * 7) % first.length]} ${last[middle % last.length]} ${last[(middle * 5 + index) % last.length]}`,
      phone: `(11) 9${digits.slice(0, 4)}-${digits.slice(4)}`,
      since: new Date(NEWEST - Math.floor(index / 9) * DAY).toISOString().slice(0, 10),
      note: index % 5 === 3 ? NOTE : '',
    };
  });
}

/** Acts as a service that returns them page by page. */
export function readPeople(
  all: readonly ShowcasePerson[],
  cursor: string,
  { size = 50, wait = 300 } = {},
): Observable<RowsPage<ShowcasePerson>> {
  // An empty cursor becomes 0, the first page. With 120 rows and pages of 50, the cursors that
  // follow are "50", "100" and "".
  const from = Number(cursor);
  const next = from + size;
  return of({ rows: all.slice(from, next), cursor: next < all.length ? String(next) : '', count: all.length }).pipe(
    delay(wait),
  );
}

export function failToRead(): Observable<never> {
  return defer(() =>
    timer(300).pipe(
      map(() => {
        // `map` turns the throw into an error for the subscriber.
        throw new RequestError(0, 'No answer');
      }),
    ),
  );
}
