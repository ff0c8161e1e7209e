/*
 * Turns a fixed table of bank codes into the list of banks, once when the module loads, with a
 * logo drawn for each as an SVG data URL. Lookups by code and the bank accounts of demo contacts
 * use this same list, so their names agree with it.
 */
import type { BankAccountEntry } from '#contacts/contact';
import type { Bank } from '#financial/banks.service';

/** Brazilian banks by their number, each with a short text and color for its logo. */
const BANKS: readonly [code: string, name: string, mark: string, colour: string][] = [
  ['001', 'Banco do Brasil', 'BB', '#2c5aa0'],
  ['003', 'Banco da Amazônia', 'BA', '#1f7a4d'],
  ['004', 'Banco do Nordeste', 'BN', '#a6192e'],
  ['021', 'Banestes', 'BE', '#1b5fa7'],
  ['033', 'Santander', 'SA', '#c8102e'],
  ['037', 'Banpará', 'BP', '#b3202c'],
  ['041', 'Banrisul', 'BR', '#0a5ca8'],
  ['047', 'Banese', 'BS', '#1d7a46'],
  ['070', 'BRB', 'BRB', '#0b67a5'],
  ['077', 'Inter', 'IN', '#c25400'],
  ['085', 'Ailos', 'AI', '#1a6aa0'],
  ['104', 'Caixa Econômica Federal', 'CX', '#1c60ab'],
  ['133', 'Cresol', 'CR', '#b85c00'],
  ['136', 'Unicred', 'UN', '#0f6b5c'],
  ['197', 'Stone', 'ST', '#0c7a43'],
  ['208', 'BTG Pactual', 'BTG', '#123a72'],
  ['212', 'Banco Original', 'OR', '#1a7f37'],
  ['237', 'Bradesco', 'BD', '#c4122f'],
  ['246', 'ABC Brasil', 'ABC', '#5a4a1f'],
  ['260', 'Nubank', 'NU', '#7a1fa2'],
  ['274', 'BMP Money Plus', 'BMP', '#31456a'],
  ['290', 'PagBank', 'PB', '#18794e'],
  ['318', 'BMG', 'BMG', '#b84a00'],
  ['323', 'Mercado Pago', 'MP', '#1767a8'],
  ['336', 'C6 Bank', 'C6', '#2b2b2b'],
  ['341', 'Itaú Unibanco', 'IT', '#b34700'],
  ['348', 'XP', 'XP', '#2b2b2b'],
  ['380', 'PicPay', 'PP', '#16794a'],
  ['389', 'Banco Mercantil', 'BM', '#1d4f91'],
  ['403', 'Cora', 'CO', '#b52a5b'],
  ['422', 'Safra', 'SF', '#6a5420'],
  ['461', 'Asaas', 'AS', '#1b5fc1'],
  ['611', 'Paulista', 'PA', '#31456a'],
  ['623', 'Banco Pan', 'PAN', '#0f6ea8'],
  ['633', 'Rendimento', 'RE', '#31456a'],
  ['637', 'Sofisa', 'SO', '#2f6f4f'],
  ['655', 'Banco BV', 'BV', '#2a52a3'],
  ['707', 'Daycoval', 'DA', '#1d4e89'],
  ['745', 'Citibank', 'CI', '#1a4e8a'],
  ['748', 'Sicredi', 'SI', '#2b7a1f'],
  ['756', 'Sicoob', 'SC', '#0b6e66'],
];

/** A plain logo of our own. Users recognize accounts by its color. */
function logo(mark: string, colour: string): string {
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><rect width="40" height="40" rx="8" fill="${colour}"/>` +
    `<text x="20" y="25.5" text-anchor="middle" font-family="Inter,sans-serif" font-size="15" font-weight="650" fill="#fff">${mark}</text></svg>`;
  // The encoding is required: the markup contains # in its colors, and an unescaped # would end
  // the data and start a fragment.
  return `data:image/svg+xml,${encodeURIComponent(picture)}`;
}

/**
 * The key is the code as a number, so "001" becomes 1, while code keeps its leading zeros.
 */
export const banks: readonly Bank[] = BANKS.map(([code, name, mark, colour]) => ({
  db_id: Number(code),
  name,
  code,
  logo_url: logo(mark, colour),
}));

/**
 * Compares the text exactly: "001" finds Banco do Brasil, but "1" finds nothing and gives null.
 */
export const bankWithCode = (code: string): Bank | null => banks.find((bank) => bank.code === code) ?? null;

/** Bank data for demo contacts: a single account. */
export function firstAccountAt(code: string, agency: string, account: string): BankAccountEntry {
  // The code must be in the table with its leading zeros, since reading the name of an unknown
  // bank throws. For "077", bank_id is 77, equal to that bank's db_id, and the name is Inter.
  return {
    id: '1',
    bank_id: Number(code),
    bank_name: bankWithCode(code)!.name,
    agency,
    account,
    account_type: 'checking_account',
    notes: '',
  };
}
