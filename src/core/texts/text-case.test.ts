/*
 * Tries every case on short texts: a listed word such as "de" stays small in a title, even in
 * first place, but not with 'capitalize'.
 */
import { inCase, type TextCase } from './text-case';

it.each<[TextCase, string, string]>([
  ['titlecase', 'valor total de venda', 'Valor Total de Venda'],
  ['titlecase', 'de VENDA', 'de Venda'],
  ['capitalize', 'valor de venda', 'Valor De Venda'],
  ['onlyfirst', 'ver MAIS', 'Ver mais'],
  ['uppercase', 'ver mais', 'VER MAIS'],
  ['lowercase', 'Ver', 'ver'],
  ['', 'Ver mais', 'Ver mais'],
  ['uppercase', '', ''],
])('writes with %s "%s" as "%s"', (mode, text, written) => expect(inCase(text, mode)).toBe(written));
