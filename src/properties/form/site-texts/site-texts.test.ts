/*
 * Checks how a property's address, title and summary are generated, when an edit rebuilds them and
 * when they only follow a price. Many cases go through SearchEngineFields with the Portuguese
 * wording, while the AI service and the currency mask are small stubs. There, begin has to run
 * before follow, finish or withTypedPath, because it sets the wording and remembers which texts
 * were empty. Other cases call SiteWords or the plain functions for addresses, AI answers and
 * markup directly.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { MasksService } from '#core/masks/masks.service';
import type { Integrations, OpenAi } from '#integrations/integration';
import { fillProperty, type Property } from '../../property';
import { applySiteUrlAddition, typedSiteUrl, withCode } from '../../site-url';
import type { FormParameters } from '../form-setup.service';
import { AiTexts } from './ai-texts.service';
import { fitAnswer, isAiWrittenField, withSiteDescription } from './ai-written';
import { markupToText, textToMarkup } from '#core/markup/plain-markup';
import { SearchEngineFields } from './search-engine-fields.service';
import { SiteWords } from './site-words.service';
import english from './texts.en.json';
import words from './texts.pt.json';

/**
 * The home that the cases vary: two bedrooms, one garage place and a sale price of 900. The values
 * in `more` are spread last, so they win.
 */
const flat = (more: Partial<Property> = {}): Property =>
  fillProperty({
    ...{ property_type: 'Casa', finality: 'residential', neighborhood: 'Lapa', city: 'São Paulo', state: 'SP' },
    ...{ code: '1', bedroom: 2, garage: 1, sale_value: 900 },
    ...more,
  });
/**
 * Only site_title gets a template. A field without one isn't left to the AI service, as the table
 * for isAiWrittenField shows.
 */
const openai = (active = true): Integrations => ({
  openai: { active, template_site_title: { db_key: 't' } } as OpenAi,
});
/**
 * A signal, because the stub of AiTexts hands it over as it is: a test can set it after the
 * service was created, and the next check reads the new value.
 */
const integrations = signal<Integrations>({});
let texts: SearchEngineFields;
/**
 * The domain azul.com is used only when the property has no address from which to take one. The
 * cast allows giving just the two parameters that SearchEngineFields.begin reads.
 */
const begin = (more: Partial<Property> = {}, siteUrlAddition = ''): Property =>
  texts.begin(flat(more), { site: 'azul.com', siteUrlAddition } as FormParameters);

beforeEach(() => {
  // The signal is shared by the tests. Without this reset, the AI integration set by one test
  // would still be on in the next.
  integrations.set({});
  // The mask prints numbers as String does, so 1000 becomes "R$ 1000", without a separator.
  // SiteWords provides itself in the root.
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      SearchEngineFields,
      { provide: AiTexts, useValue: { integrations } },
      { provide: MasksService, useValue: { currency: () => ({ prefix: 'R$ ' }), maskFloatFormat: String } },
    ],
  });
  const translate = TestBed.inject(TranslateService);
  const counted = {
    property: 'Imóvel',
    garage: 'Vaga',
    bedrooms: 'Quartos',
    suite: 'Suíte',
    residential: 'Residencial',
  };
  // begin translates the word for the address at once, so the texts must be loaded and their
  // language in use before a test calls it.
  translate.setTranslation('pt', { ...words, ...counted, and: 'e' });
  translate.use('pt');
  texts = TestBed.inject(SearchEngineFields);
});

// Goes through finish because begin leaves an empty summary empty. Zero counts and the code "0"
// leave no trace in a text. The title with the long neighborhood has 53 characters, and " por R$
// 900" would bring it to 64, over the limit of 60, so it goes without the price.
it.each<[Partial<Property>, keyof Property, string]>([
  [{}, 'site_url', 'azul.com/imovel/casa-2-quartos-lapa-sao-paulo-1-vaga-code-1'],
  [
    { code: '0', bedroom: 0, garage: 0, area: 80, building: true, building_name: 'Sol' },
    'site_url',
    'azul.com/imovel/sol-casa-lapa-sao-paulo-80m2',
  ],
  [{}, 'site_title', 'Casa em Lapa - São Paulo, SP por R$ 900'],
  [
    { neighborhood: 'Jardim Nossa Senhora do Carmo' },
    'site_title',
    'Casa em Jardim Nossa Senhora do Carmo - São Paulo, SP',
  ],
  [
    { area: 1085.5 },
    'site_meta_description',
    'Compre Casa com 2 Quartos,  1 Vaga e com 1.085,5M² em Lapa por R$ 900.  Imóvel Residencial em São Paulo/SP.',
  ],
  [
    { bedroom: 0, garage: 0, suite: 1, sale_value: 0, rental_value: 30 },
    'site_meta_description',
    'Alugue Casa com 1 Suíte,  em Lapa por R$ 30.  Imóvel Residencial em São Paulo/SP.',
  ],
])('writes for %o the %s', (more, field, text) => expect(texts.finish(begin(more))[field]).toBe(text));

// The type and the neighborhood have 150 characters each, more than either limit, so leaving out
// the price alone can't make the texts fit.
it('writes nothing longer than its field', () => {
  const long = begin({ property_type: 'Casa '.repeat(30), neighborhood: 'Vila '.repeat(30) });
  const { site_title, site_meta_description } = texts.finish(long);
  expect([site_title.length <= 60, site_meta_description.length <= 130]).toEqual([true, true]);
});

// The title was empty at the start, so it is the form's own and takes the new neighborhood. The
// address was stored and the summary typed, so neither is rebuilt.
it('updates generated texts after edits, and keeps typed and stored ones', () => {
  const start = begin({ site_url: 'old.com/imovel/casa-code-1' });
  const edited = texts.follow({ ...start, neighborhood: 'Moema', site_meta_description: 'Minha' });
  expect(edited).toMatchObject({
    site_url: start.site_url,
    site_meta_description: 'Minha',
    site_title: expect.stringContaining('Moema') as string,
  });
  // Compares identity, not content: follow must hand back the very object it got when no text
  // changes.
  expect(texts.follow(edited)).toBe(edited);
  // A lone slash counts as an empty address, which is generated again, on the domain of the stored
  // one and not on azul.com.
  expect(texts.withTypedPath(edited, '/').site_url).toBe('old.com/imovel/casa-2-quartos-moema-sao-paulo-1-vaga-code-1');
});

it.each([[{}], [openai()]])('lets stored texts follow only the price, with %o', (set) => {
  integrations.set(set);
  const stored = {
    site_url: 'azul.com/imovel/casa-code-1',
    site_title: 'Casa em Lapa - São Paulo, SP por R$ 900',
    // Has another room since, and was written by a colleague who works in English.
    site_meta_description: 'Buy Casa with 1 Bedroom,  in Lapa for R$ 900.  Property Residential in São Paulo/SP.',
  };
  const opened = begin(stored);
  expect(opened).toMatchObject(stored);
  expect(texts.checkFieldsChatGPT('site_title', opened)).toBe(false);
  // None of the three texts was empty when the form opened, so a new neighborhood changes nothing.
  expect(texts.follow({ ...opened, neighborhood: 'Moema' })).toMatchObject(stored);
  // While the price is typed.
  const typed = [null, 8, 85, 850].reduce((one, sale_value) => texts.follow({ ...one, sale_value }), opened);
  // Each step starts from the record kept by begin, not from the text of the step before. That is
  // why the empty price in between doesn't lose the place where 850 belongs.
  expect(typed).toMatchObject({
    site_url: stored.site_url,
    site_title: 'Casa em Lapa - São Paulo, SP por R$ 850',
    site_meta_description: stored.site_meta_description.replace('900', '850'),
  });
});

// In the offer, the price after "por" is 899, which isn't the property's, so a new sale price
// leaves the text alone. A hidden price is already removed by begin, before any edit.
it('keeps other prices in a text, and names none that is hidden', () => {
  const [named, plain] = ['Casa em Lapa - São Paulo, SP por R$ 900', 'Casa em Lapa - São Paulo, SP'];
  const offer = 'De R$ 900 por R$ 899';
  expect(texts.follow({ ...begin({ site_title: offer }), sale_value: 850 }).site_title).toBe(offer);

  const hidden = texts.finish(begin({ site_title: named, site_publish_price: false }));
  expect(hidden.site_title).toBe(plain);
  expect(texts.finish(begin({ site_publish_price: false })).site_meta_description).toContain(' em Lapa. Imóvel');
  // Opens a second form on the saved record, whose title has no price left. Showing the price adds
  // it again.
  const shown = { ...begin(hidden), site_publish_price: true };
  expect(texts.follow(shown).site_title).toContain('900');
});

// A text seen for the first time is kept together with the prices of that moment. It therefore
// stays as typed, even if it names a hidden price, and changes only with a later edit of the
// price.
it('follows the price in texts that the user types, but not while they are typed', () => {
  const title = 'Sobrado por R$ 900';
  const typed = texts.follow({ ...begin(), site_title: title });
  expect(typed.site_title).toBe(title);
  expect(texts.follow({ ...typed, sale_value: 850 }).site_title).toBe('Sobrado por R$ 850');
  expect(texts.follow({ ...begin({ site_publish_price: false }), site_title: title }).site_title).toBe(title);
});

// The columns are the case, the property's differences from the default home, the edit and the
// texts expected to change; {} means none. In the last row, 49 characters and " por R$ 900" make
// exactly 60, while 1000 needs one more, so the price goes. "R$ 900.000" only begins like "R$ 900"
// and must stay.
it.each<[string, Partial<Property>, Partial<Property>, Partial<Property>]>([
  ['is hidden', {}, { site_publish_price: false }, { site_title: 'Casa em Lapa - São Paulo, SP' }],
  ['changes', {}, { sale_value: 800 }, { site_title: 'Casa em Lapa - São Paulo, SP por R$ 800' }],
  [
    'is the rent',
    { site_title: 'Aluguel por R$ 30', rental_value: 30 },
    { rental_value: 40 },
    { site_title: 'Aluguel por R$ 40' },
  ],
  [
    'was typed as the rent',
    { site_title: 'Sobrado por R$ 30', sale_value: 30, rental_value: 900 },
    { sale_value: 900, rental_value: 30 },
    { site_title: 'Sobrado por R$ 900' },
  ],
  ['is the beginning of another one', { site_title: 'Sobrado por R$ 900.000' }, { sale_value: 800 }, {}],
  ['belongs to another offer', { site_title: 'Aluguel por R$ 30', rental_value: 30 }, { sale_value: 800 }, {}],
  [
    'no longer fits',
    { site_title: `${'x'.repeat(49)} por R$ 900` },
    { sale_value: 1000 },
    { site_title: 'x'.repeat(49) },
  ],
])('changes a text whose price %s', (_, more, change, changed) => {
  const words = TestBed.inject(SiteWords);
  // The title defaults to the generated one, which names the price of 900. SiteWords remembers
  // nothing between calls, so this record has to carry both the old text and the old prices.
  const home = flat({ site_title: begin().site_title, ...more });
  expect(words.followPrice(home, { ...home, ...change })).toEqual(changed);
});

it('names a price again when it is shown again', () => {
  const words = TestBed.inject(SiteWords);
  const { site_title } = begin();
  const hidden = flat({ site_publish_price: false, site_title: 'Casa em Lapa - São Paulo, SP' });
  expect(words.followPrice(hidden, { ...hidden, site_publish_price: true })).toEqual({ site_title });
});

// The user's language stays Portuguese for both files, so the English word must be found in a text
// that isn't in the user's language.
it('knows the word before a price in every language', () => {
  for (const { for_the_price } of [words, english]) {
    const home = flat({ site_title: `Casa ${for_the_price} R$ 900` });
    const after = TestBed.inject(SiteWords).followPrice(home, { ...home, sale_value: 1 });
    expect(after.site_title).toBe(`Casa ${for_the_price} R$ 1`);
  }
});

it('leaves a text to the AI service, and generates it when the service fails', () => {
  integrations.set(openai());
  const edited = texts.follow({ ...begin(), neighborhood: 'Moema' });
  // The title that begin generated still names Lapa, because follow skips the fields that belong
  // to the AI service.
  expect(edited.site_title).toContain('Lapa');
  // A text generated by the form counts as empty here, so the AI service may replace it. The typed
  // "Meu" may not be replaced.
  expect([edited, { ...edited, site_title: 'Meu' }].map((one) => texts.checkFieldsChatGPT('site_title', one))).toEqual([
    true,
    false,
  ]);
  expect(texts.finish(edited).site_title).toContain('Moema');
});

// The domain, the addition, the word for the property and the code at the end are all left out.
it('offers only the editable part of an address', () => {
  expect(texts.editablePath(begin({ site_url: 'azul.com/imovel/casa-code-1' }, 'sp'))).toBe('/casa');
});

// The code is added unless the typed text already ends with it: "casa-code-12" doesn't end with
// the code 1, "casa-code-1" does.
it.each([
  ['Casa / Ótima!', '', 'a.com/imovel/casa-otima-code-1'],
  ['/zona sul/casa//nova', 'sp', 'a.com/sp/imovel/zona-sul/casa-nova-code-1'],
  ['casa-code-12', '', 'a.com/imovel/casa-code-12-code-1'],
  ['casa-code-1', '', 'a.com/imovel/casa-code-1'],
])('makes an address of %s', (typed, addition, url) => {
  expect(typedSiteUrl(typed, { domain: 'a.com', addition, word: 'Imóvel' }, '1')).toBe(url);
  // Applying the addition and the code to a finished address must change nothing, or they would
  // pile up.
  expect(withCode(applySiteUrlAddition(url, addition), '1')).toBe(url);
});

// The first row meets every condition, and each other row breaks exactly one of them.
it.each<[string, Integrations, Partial<Property>, boolean]>([
  ['an empty text', openai(), {}, true],
  ["a person's text", openai(), { site_title: 'Meu' }, false],
  ['an inactive property', openai(), { active: false }, false],
  ['an inactive integration', openai(false), {}, false],
  ['a text without a template', { openai: { active: true } as OpenAi }, {}, false],
])('has %s written or not', (_, set, more, written) =>
  expect(isAiWrittenField('site_title', set, flat(more))).toBe(written),
);

it('fits answers to their fields, and uses the description for a site without its own', () => {
  // Cuts between words: seven words take 55 characters, and an eighth would make 63, over the
  // limit of 60.
  expect(fitAnswer('site_title', `<p>${'palavra '.repeat(9)}</p>`)).toBe('palavra '.repeat(7).trim());
  expect(fitAnswer('description', 'a < b\n\nc')).toBe('<p>a &lt; b</p><p>c</p>');
  // The list names the fields that have a template. The description is lent to site_description
  // only when that field isn't among them.
  const lent = (names: 'site_description'[]): unknown =>
    withSiteDescription(
      { description: 'A' },
      flat(),
      names.map((name) => ({ name, template_id: 't' })),
    ).site_description;
  expect([lent([]), lent(['site_description'])]).toEqual(['A', undefined]);
});

// Covers markup characters, quotes, single and double line breaks and the empty text, which must
// all survive the round trip.
it.each(['Sala <ampla> & "clara"', 'Um\ndois\n\ntrês', ''])('keeps %j when it is turned into markup and back', (text) =>
  expect(markupToText(textToMarkup(text))).toBe(text),
);
