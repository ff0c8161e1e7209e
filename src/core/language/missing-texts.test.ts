/*
 * Checks that only lower-case words joined by underscores are rewritten, so a space, capital,
 * accent or digit keeps a text unchanged.
 */
import { readable } from './missing-texts';

it.each([
  ['lease_status_under_review', 'Under review'],
  ['waiting_for_bank', 'Waiting for bank'],
  ['Contrato de locação', 'Contrato de locação'],
  ['planta_2.pdf', 'planta_2.pdf'],
])('shows the unknown word "%s" as "%s"', (key, text) => expect(readable(key)).toBe(text));
