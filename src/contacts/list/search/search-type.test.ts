/*
 * Checks for each typed text which search type is detected and which normalized text is searched
 * for.
 */
import { getSearchType, searchText } from './search-type';

// Punctuation decides where digits alone are ambiguous: "529.98" starts like a formatted document
// and counts as a CPF, while "98422" has no point and counts as a phone.
it.each([
  ['helena', 'name_begins_with', 'helena'],
  ['J.P. Moraes', 'name_begins_with', 'J.P. Moraes'],
  ['maria.silva', 'name_begins_with', 'maria.silva'],
  ['3 Irmãos Ltda.', 'name_begins_with', '3 Irmãos Ltda.'],
  ['helena.prado@', 'email', 'helena.prado@'],
  ['www.serraazul.exemplo', 'site', 'www.serraazul.exemplo'],
  ['serraazul.com.br', 'site', 'serraazul.com.br'],
  ['529.982.247-25', 'cpf', '52998224725'],
  ['52998224725', 'cpf', '52998224725'],
  ['529.98', 'cpf', '52998'],
  ['11.222.333/0001-81', 'cnpj', '11222333000181'],
  ['12.abc.3', 'cnpj', '12ABC3'],
  ['12ABC34501DE35', 'cnpj', '12ABC34501DE35'],
  ['(11) 98422-1706', 'phone_number', '11984221706'],
  ['+55 11 98422.1706', 'phone_number', '11984221706'],
  ['015 11 984221706', 'phone_number', '11984221706'],
  ['\u202a+55\u00a011\u00a098422\u20111706\u202c', 'phone_number', '11984221706'],
  ['98422', 'phone_number', '98422'],
  // These digits are also a valid CPF.
  ['(52) 99822-4725', 'phone_number', '52998224725'],
] as const)('"%s" is searched for as %s', (typed, type, text) => {
  expect(getSearchType(typed)).toBe(type);
  // Normalizes with the expected type, not the detected one, so this step is checked independently
  // of the detection.
  expect(searchText(typed, type)).toBe(text);
});
