/*
 * Runs `leadsElsewhere` on pairs of Brazilian addresses, with the expected answer beside each
 * pair.
 */
import { leadsElsewhere } from './appointment-place.ts';

// A neighborhood may be missing on one side, but Pinheiros replaced by Lapa counts as a change,
// because one part goes and another comes.
it.each([
  ['Rua Girassol, 120', 'R. Girassol 120, Vila Madalena', false],
  ['Av. Dr. Arnaldo, 7 - Apto. 18, Sumaré', 'Avenida Doutor Arnaldo, 7 - Ap. 18, Sumaré', false],
  ['Rua Girassol, 120, Pinheiros', 'Rua Girassol, 120', false],
  ['Rua Girassol, 120, Pinheiros', 'Rua Girassol, 120, Lapa', true],
  ['Rua Girassol, 120', 'Rua Girassol, 12', true],
  ['Rua Girassol, 120', 'Avenida Girassol, 120', true],
  ['Rua Girassol, 120', 'Rua Girassol, 120 - Apto. 18', true],
  ['Rua Girassol, 120', 'Rua Girassol, 120 - Bloco B', true],
  ['Rua Girassol, 120', 'Rua Girassol, 120; Rua Harmonia, 9', true],
])('tells whether the way from "%s" to "%s" changes', (was, now, elsewhere) => {
  expect(leadsElsewhere(was, now)).toBe(elsewhere);
});
