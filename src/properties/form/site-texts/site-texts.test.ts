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
import words from './texts.pt.json';

const flat = (more: Partial<Property> = {}): Property =>
  fillProperty({
    ...{ property_type: 'Casa', finality: 'residential', neighborhood: 'Lapa', city: 'São Paulo', state: 'SP' },
    ...{ code: '1', bedroom: 2, garage: 1, sale_value: 900 },
    ...more,
  });
const openai = (active = true): Integrations => ({
  openai: { active, template_site_title: { db_key: 't' } } as OpenAi,
});
const integrations = signal<Integrations>({});
let texts: SearchEngineFields;
const begin = (more: Partial<Property> = {}, siteUrlAddition = ''): Property =>
  texts.begin(flat(more), { site: 'azul.com', siteUrlAddition } as FormParameters);

beforeEach(() => {
  integrations.set({});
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
  translate.setTranslation('pt', { ...words, ...counted, and: 'e' });
  translate.use('pt');
  texts = TestBed.inject(SearchEngineFields);
});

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

it('writes nothing longer than its field', () => {
  const long = begin({ property_type: 'Casa '.repeat(30), neighborhood: 'Vila '.repeat(30) });
  const { site_title, site_meta_description } = texts.finish(long);
  expect([site_title.length <= 60, site_meta_description.length <= 130]).toEqual([true, true]);
});

it('updates generated texts after edits, and keeps typed and stored ones', () => {
  const start = begin({ site_url: 'old.com/imovel/casa-code-1' });
  const edited = texts.follow({ ...start, neighborhood: 'Moema', site_meta_description: 'Minha' });
  expect(edited).toMatchObject({
    site_url: start.site_url,
    site_meta_description: 'Minha',
    site_title: expect.stringContaining('Moema') as string,
  });
  expect(texts.follow(edited)).toBe(edited);
  expect(texts.withTypedPath(edited, '/').site_url).toBe('old.com/imovel/casa-2-quartos-moema-sao-paulo-1-vaga-code-1');
});

it.each([[{}], [openai()]])('lets generated texts from before follow the price, and only these, with %o', (set) => {
  integrations.set(set);
  const stored = {
    site_url: 'azul.com/imovel/casa-code-1',
    site_title: 'Casa em Lapa - São Paulo, SP por R$ 900',
    // The price has changed since this was generated.
    site_meta_description:
      'Compre Casa com 2 Quartos,  1 Vaga,  em Lapa por R$ 1.200.  Imóvel Residencial em São Paulo/SP.',
  };
  const opened = begin(stored);
  expect(opened).toMatchObject(stored);
  expect(texts.checkFieldsChatGPT('site_title', opened)).toBe(false);
  expect(texts.follow({ ...opened, neighborhood: 'Moema' })).toMatchObject(stored);
  expect(texts.follow({ ...opened, sale_value: 850 })).toMatchObject({
    site_url: stored.site_url,
    site_title: 'Casa em Lapa - São Paulo, SP por R$ 850',
    site_meta_description: expect.stringContaining('por R$ 850.') as string,
  });
  const typed = {
    site_title: 'Casa em Lapa - São Paulo, SP',
    site_meta_description: stored.site_meta_description.replace('2 Quartos', '3 Quartos'),
  };
  expect(texts.follow({ ...begin(typed), sale_value: 850 })).toMatchObject(typed);
});

it('keeps another price in a title until the price changes, and leaves out a hidden one', () => {
  const [named, plain] = ['Casa em Lapa - São Paulo, SP por R$ 899', 'Casa em Lapa - São Paulo, SP'];
  const opened = begin({ site_title: named });
  expect(texts.finish(opened).site_title).toBe(named);
  const lowered = texts.follow({ ...opened, sale_value: 850 });
  expect(lowered.site_title).toContain('850');
  expect(texts.follow({ ...lowered, sale_value: 900 }).site_title).toContain('900');

  const hidden = texts.finish(begin({ site_title: named, site_publish_price: false }));
  expect(hidden.site_title).toBe(plain);
  expect(texts.finish(begin({ site_publish_price: false })).site_meta_description).toContain(' em Lapa. Imóvel');
  const shown = { ...begin(hidden), site_publish_price: true };
  expect(texts.follow(shown).site_title).toContain('900');
});

it('names a price while visitors see it, in generated texts only', () => {
  const words = TestBed.inject(SiteWords);
  const { site_title } = begin();
  const hidden = flat({ site_publish_price: false, site_title, site_meta_description: 'Por R$ 900, só hoje' });
  const plain = words.followPrice(hidden);
  expect(plain).toEqual({ site_title: 'Casa em Lapa - São Paulo, SP' });
  expect(words.followPrice({ ...hidden, ...plain, site_publish_price: true })).toEqual({ site_title });
});

it('leaves a text to the AI service, and generates it when the service fails', () => {
  integrations.set(openai());
  const edited = texts.follow({ ...begin(), neighborhood: 'Moema' });
  expect(edited.site_title).toContain('Lapa');
  expect([edited, { ...edited, site_title: 'Meu' }].map((one) => texts.checkFieldsChatGPT('site_title', one))).toEqual([
    true,
    false,
  ]);
  expect(texts.finish(edited).site_title).toContain('Moema');
});

it('offers only the editable part of an address', () => {
  expect(texts.editablePath(begin({ site_url: 'azul.com/imovel/casa-code-1' }, 'sp'))).toBe('/casa');
});

it.each([
  ['Casa / Ótima!', '', 'a.com/imovel/casa-otima-code-1'],
  ['/zona sul/casa//nova', 'sp', 'a.com/sp/imovel/zona-sul/casa-nova-code-1'],
  ['casa-code-12', '', 'a.com/imovel/casa-code-12-code-1'],
  ['casa-code-1', '', 'a.com/imovel/casa-code-1'],
])('makes an address of %s', (typed, addition, url) => {
  expect(typedSiteUrl(typed, { domain: 'a.com', addition, word: 'Imóvel' }, '1')).toBe(url);
  expect(withCode(applySiteUrlAddition(url, addition), '1')).toBe(url);
});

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
  expect(fitAnswer('site_title', `<p>${'palavra '.repeat(9)}</p>`)).toBe('palavra '.repeat(7).trim());
  expect(fitAnswer('description', 'a < b\n\nc')).toBe('<p>a &lt; b</p><p>c</p>');
  const lent = (names: 'site_description'[]): unknown =>
    withSiteDescription(
      { description: 'A' },
      flat(),
      names.map((name) => ({ name, template_id: 't' })),
    ).site_description;
  expect([lent([]), lent(['site_description'])]).toEqual(['A', undefined]);
});

it.each(['Sala <ampla> & "clara"', 'Um\ndois\n\ntrês', ''])('keeps %j when it is turned into markup and back', (text) =>
  expect(markupToText(textToMarkup(text))).toBe(text),
);
