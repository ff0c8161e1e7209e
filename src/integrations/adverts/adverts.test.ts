/*
 * Checks the pure rules behind the advert pages without rendering a component: mistakes in the
 * form, notices of a new client code, merging with newer data, and moves of properties between
 * places. The last test covers the queue of pending changes. The helpers build small objects with
 * just the properties that a rule reads, which is why some of them are cast.
 */
import type { Property } from '#properties/property';
import type { AdvertField } from '#settings/media-source';
import type { SiteHighlights } from '#site/highlights/site-highlights';
import { type Advert, type AdvertedProperty, fillAdvert } from '../advert';
import {
  type AdvertDraft,
  advertFault,
  announcesClientCode,
  draftOf,
  withEdits,
  withPortalFields,
} from './form/advert-rules';
import { inSection, moved, placed, without } from './highlights/highlight-edits';
import { PendingEdits } from './pending-edits';
import { withProperties } from './portals/advert-edits';

/**
 * Required by default, so a case has to say so when a field may stay empty.
 */
const field = (name: string, value: AdvertField['value'], more: Partial<AdvertField> = {}): AdvertField => ({
  name,
  value,
  type: 'text',
  required: true,
  position: 0,
  ...more,
});
const CODE = 'Código do cliente';

// Each case changes one or two parts of a ZAP draft that has no mistake itself, so the expected
// key comes from the change alone. The two spaces in the second case count as an empty code.
it.each<[Partial<AdvertDraft>, string | undefined]>([
  [{ portal: null }, 'advert_add_media_source'],
  [{ fields: [field(CODE, '  ')] }, 'advert_insert_client_code'],
  [{ fields: [field(CODE, null, { required: false })] }, undefined],
  [{ portal: 'Olho Mágico' }, 'email_invalid'],
  [{ portal: 'Olho Mágico', fields: [field('Email', 'a@b')] }, 'email_invalid'],
  [{ plans: [{ name: 'Simples', quantity: 0, placed: 0 }] }, 'advert_plan_without_places'],
  [{ plans: [{ name: 'Simples', quantity: 0, placed: 0 }], unlimited_plan: true }, undefined],
])('an advert with %j shows the error %s', (changes, fault) => {
  expect(advertFault({ ...draftOf(fillAdvert({ name: 'ZAP' })), ...changes }, true)).toBe(fault);
});

// Only a code that is filled in, differs from the old one and belongs to a portal working by
// client code is notified. ZAP isn't such a portal, so its change from 1 to 2 stays silent.
it.each([
  ['Imovelweb', '1', '1', false],
  ['Imovelweb', '2', '1', true],
  ['Imovelweb', '', '1', false],
  ['ZAP', '2', '1', false],
])('%s with the code "%s" instead of "%s" is notified: %s', (name, code, old, told) => {
  expect(announcesClientCode(fillAdvert({ name, settings: { fields: [field(CODE, code)] } }), old)).toBe(told);
});

it('adds new fields and plans of a portal, and keeps existing values', () => {
  const plan = (name: string, position: number): AdvertField => field(name, null, { type: 'plan', position });
  const own = fillAdvert({
    advert_plans: [{ ...plan('C', 3), quantity: 7 }],
    settings: { fields: [field(CODE, '1')] },
  });
  // C and the client code exist already and keep 7 and "1". A is new, gets the quantity 0 and
  // comes first because of its position.
  const { advert_plans, settings } = withPortalFields(own, [
    plan('C', 3),
    plan('A', 1),
    field(CODE, ''),
    field('Nova', 'x'),
  ]);
  expect(advert_plans.map(({ name, quantity }) => name + quantity)).toEqual(['A0', 'C7']);
  expect(settings.fields.map(({ value }) => value)).toEqual(['1', 'x']);
});

// Both plans and both fields carry different edits, to show that merging works per plan and per
// field and not on whole lists.
it("keeps others' changes made while an advert's form was open", () => {
  const advert = (description: string, quantities: [number, number], codes: string, email = ''): Advert =>
    fillAdvert({
      description,
      all_properties: codes.length > 1,
      advert_plans: quantities.map((quantity, i) => ({
        name: 'AB'[i]!,
        quantity,
        properties: i ? [] : [...codes].map((code) => ({ code }) as AdvertedProperty),
      })),
      settings: { fields: [field(CODE, description), field('Email', email)] },
    });
  // `before` is what the form opened with, and `now` is what someone else has stored since. The
  // draft raises plan A from 5 to 9, while `now` raises B from 5 to 7 and adds a property and an
  // e-mail address. All of these changes must survive.
  const before = advert('old', [5, 5], '1');
  const draft = { ...draftOf(advert('old', [9, 5], '1')), description: 'mine' };
  const now = advert('old', [5, 7], '12', 'a@b.com');
  expect(withEdits(draft, before, now)).toEqual({ ...advert('old', [9, 7], '12', 'a@b.com'), description: 'mine' });
});

it('gives a property only one place on a portal', () => {
  const some = (...codes: string[]): AdvertedProperty[] => codes.map((code) => ({ code }) as AdvertedProperty);
  const advert = fillAdvert({
    advert_plans: [
      { name: 'A', properties: some('1', '2') },
      { name: 'B', properties: some('3', '4') },
    ],
  });
  // Property 2 leaves plan A because B receives it. Property 3 wasn't named but stays in B, behind
  // the ones given.
  const { advert_plans } = withProperties('B', some('2', '4'))(advert);
  expect(advert_plans.map(({ properties }) => properties)).toEqual([some('1'), some('2', '4', '3')]);
});

// The expected texts show how places are counted: `moved` counts from 1, so 2 to 4 puts b last,
// while 3 in `placed` means the fourth place. A property placed again leaves its former place
// empty.
it.each([
  [moved(2, 4), 'ac-b'],
  [moved(3, 1), 'cab-'],
  [placed({ db_id: 'a' } as Property, 3), '-bca'],
  [without('b'), 'a-c-'],
])('changes the places of one section only: %#', (edit, expected) => {
  const highlight = {
    properties: [...'abc-'].map((db_id) => ({ property: db_id === '-' ? null : ({ db_id } as Property) })),
  };
  const site: SiteHighlights = {
    sitePages: { search_type: 'banner', banner: highlight },
    sections: { Novos: { db_id: 2, highlight } },
  };
  const shown = ({ sitePages, sections }: SiteHighlights): string[] =>
    [sitePages.banner, sections['Novos']!.highlight].map(({ properties }) =>
      properties.map(({ property }) => property?.db_id ?? '-').join(''),
    );
  // The same edit runs once on the section with the id 2 and once on the banner, and the other one
  // must stay as it was.
  expect(shown(inSection(2, edit)(site))).toEqual(['abc-', expected]);
  expect(shown(inSection('banner', edit)(site))).toEqual([expected, 'abc-']);
});

it('shows changes at once, sends them one by one, and undoes only a failed one', async () => {
  const edits = new PendingEdits<string>();
  let stored = '';
  // The three functions change the shown text, send the request and store its answer. The request
  // reads `stored` when it is sent, so c builds on a's answer only if it waits for it.
  const add = (letter: string): Promise<boolean> =>
    edits.run(
      (text) => text + letter,
      () => (letter === 'b' ? Promise.reject(new Error()) : Promise.resolve(stored + letter)),
      (answer) => (stored = answer),
    );
  const written = [...'abc'].map(add);
  // Nothing has been answered yet, so this text comes from the pending changes alone.
  expect(edits.over(stored)).toBe('abc');
  expect(await Promise.all(written)).toEqual([true, false, true]);
  expect(edits.over(stored)).toBe('ac');
});
