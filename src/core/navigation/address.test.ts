/*
 * Runs the address functions against a small table of patterns, mostly as a round trip: parameters
 * are formatted into an address, which must then lead back to the same pattern and parameters.
 * Other cases cover empty parameters, query filtering, competing patterns and addresses without a
 * page.
 */
import { findAddress, fixedPart, formatAddress } from './address';
import type { KnownScreen } from './area';

const entries = ['contacts/:show?', 'contacts/new', 'deal/:deal_id/:tab?', 'homes/:code?/:agency*', 'home'].map(
  (address): KnownScreen => ({
    name: address as KnownScreen['name'],
    address,
    // The lookup reads only the address and query of an entry, so no test gets as far as loading a
    // screen.
    load: () => Promise.reject(),
  }),
);

describe('the addresses of pages', () => {
  it.each([
    ['contacts/:show?', {}, 'contacts'],
    ['contacts/:show?', { show: 'person-12' }, 'contacts/person-12'],
    ['deal/:deal_id/:tab?', { deal_id: 'a/b&c#d+e%f g', tab: 'notes' }, 'deal/a%2Fb%26c%23d%2Be%25f%20g/notes'],
    ['deal/:deal_id/:tab?', { deal_id: 0 }, 'deal/0'],
    ['homes/:code?/:agency*', { code: 'all' }, 'homes/all'],
    ['homes/:code?/:agency*', { code: 12, agency: 'azul' }, 'homes/12/azul'],
  ])('%s with %j is %s, and leads back', (pattern, params, address) => {
    expect(formatAddress(pattern, params)).toBe(address);
    const found = findAddress(entries, `#/${address}`);
    expect(found?.entry.name).toBe(pattern);
    // Values come back as text, so the number 0 is expected as "0".
    expect(found?.params).toEqual(
      Object.fromEntries(Object.entries(params).map(([name, value]) => [name, String(value)])),
    );
  });

  it('keep the place of an empty parameter only where the page asks for it', () => {
    expect(formatAddress('homes/:code?/:agency*', { code: 'all', agency: '' })).toBe('homes/all/');
    expect(formatAddress('contacts/:show?', { show: '' })).toBe('contacts');
    // The lookup drops empty segments, so the trailing slash yields no agency instead of an empty
    // one.
    expect(findAddress(entries, '#/homes/all/')?.params).toEqual({ code: 'all' });
  });

  it('take from a query only what the page asks for', () => {
    const home = [{ ...entries.at(-1)!, query: ['open'] }];
    expect(findAddress(home, '#/home?open=Olho%20M%C3%A1gico&readOnly=0')?.params).toEqual({ open: 'Olho Mágico' });
  });

  it('prefer the page with more fixed parts, and know when there is none', () => {
    expect(findAddress(entries, '#/contacts/new')?.entry.name).toBe('contacts/new');
    // The first two have no segments, "deal" lacks its required parameter, and "home/too/long" has
    // more segments than the pattern "home".
    for (const address of ['', '#/', '#/deal', '#/home/too/long', '#/nonsense'])
      expect(findAddress(entries, address)).toBeUndefined();
    expect(findAddress(entries, '#/contacts/100%')?.params).toEqual({ show: '100%' });
    expect(fixedPart('deal/:deal_id/:tab?')).toBe('deal');
  });
});
