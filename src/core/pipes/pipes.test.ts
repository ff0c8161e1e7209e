/*
 * Calls the pipes and the link functions directly, without rendering a template. The stored
 * language, time zone and currency are set before each test, and a test that needs others
 * overwrites them before it creates its pipe. Results that Angular has marked as trusted are
 * objects, so those tests pass them through `DomSanitizer` to get the text that a page would
 * receive.
 */
import { SecurityContext, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DomSanitizer } from '@angular/platform-browser';
import { provideTranslateService } from '@ngx-translate/core';
import { writeChoice } from '#core/choices/local-choices';
import { agencyCurrency, userLanguage, userTimezone } from '#core/choices/shared-choices';
import { ActiveStatusDefaultPipe } from './active-status-default.pipe';
import { HasFilledFieldsPipe } from './has-filled-fields.pipe';
import { linkify, linkifyPlain } from './linkify.pipe';
import { LocalizedDatePipe } from './localized-date.pipe';
import { PluralizePipe } from './pluralize.pipe';
import { SafeHtmlPipe } from './safe-html.pipe';
import { SafeUrlPipe } from './safe-url.pipe';
import { SocialNetworkLinkPipe } from './social-network-link.pipe';
import { TrustedResourceUrlPipe } from './trusted-resource-url.pipe';
import { ValueFormatPipe } from './value-format.pipe';
import { VideoUrlPipe } from './video-url.pipe';

beforeEach(() => {
  writeChoice(userLanguage, 'en-US');
  writeChoice(userTimezone, 'America/Sao_Paulo');
  writeChoice(agencyCurrency, 'BRL');
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
});
// Choices written by one test must not reach the next one.
afterEach(() => localStorage.clear());

/**
 * The pipes call `inject` in their fields, which throws outside an injection context, so a plain
 * `new` isn't enough.
 */
const make = <T>(pipe: Type<T>): T => TestBed.runInInjectionContext(() => new pipe());

// Values that don't fit their kind come back unchanged, such as "much" or "soon". 01:30 UTC is
// 22:30 of the previous day in São Paulo, so `date_at_time` shows 28/02, while the birthday at
// midnight UTC keeps its day. A link of 67 characters is cut to 66 and three dots.
it.each([
  [1234.5, 'currency', 'R$1,234.50'],
  ['much', 'currency', 'much'],
  [null, 'currency', null],
  ['2026-03-01', 'date', '01/03/2026'],
  ['1980-03-01T00:00:00.000Z', 'birthday', '01/03'],
  ['2026-03-01T01:30:00Z', 'date_at_time', '28/02/2026 at 22:30'],
  ['', 'date_at_time', ''],
  ['soon', 'date', 'soon'],
  [12, 'percentage', '12%'],
  ['03-2024', 'period', 'March 2024'],
  ['2024', 'period', '2024'],
  ['x'.repeat(67), 'link', `${'x'.repeat(66)}...`],
  ['', 'link', ''],
  [1234.5, 'number', '1234,50'],
  ['12', 'number', '12'],
  [null, 'number', '0'],
  ['open', 'stage', 'open'],
])('%j as %s is %j', (value, kind, text) => {
  expect(make(ValueFormatPipe).transform<unknown>(value, kind)).toBe(text);
});

it('doesn’t format numbers if the currency is the dollar', () => {
  // Replaces the BRL of `beforeEach`. The result is then the number itself, not a text.
  writeChoice(agencyCurrency, 'USD');
  expect(make(ValueFormatPipe).transform(1234.5, 'number')).toBe(1234.5);
});

it('shows dates in the language and time zone of the user', () => {
  writeChoice(userLanguage, 'pt-BR');
  const pipe = make(LocalizedDatePipe);
  // The "UTC" argument has no effect: the stored time zone moves 01:30 to 22:30 of the day before.
  // The last argument does count, and gives "Feb" although the stored language is Portuguese.
  expect(pipe.transform('2026-03-01T01:30:00Z', 'dd MMM y, H:mm', 'UTC', 'en-US')).toBe('28 Feb 2026, 22:30');
  expect(pipe.transform(null, 'dd/MM/y')).toBe('');
});

const opens = 'target="_blank" rel="noopener"';
// An address can't end with a dot, so the one that closes the sentence stays outside the link.
// After a bare host, a slash is included only at the end of a line, which is why the two equal
// hosts give different links. Existing links and tags are matched whole and returned as they are,
// and a value that isn't a text passes through.
it.each([
  ['veja https://a.com/x?y=1.', `veja <a href="https://a.com/x?y=1" ${opens}>https://a.com/x?y=1</a>.`],
  [
    'www.a.com/ e www.a.com/',
    `<a href="http://www.a.com" ${opens}>www.a.com</a>/ e <a href="http://www.a.com/" ${opens}>www.a.com/</a>`,
  ],
  ['www.casa.com.br, sim', `<a href="http://www.casa.com.br" ${opens}>www.casa.com.br</a>, sim`],
  ['http://www.a.com', `<a href="http://www.a.com" ${opens}>http://www.a.com</a>`],
  ['<p>ana.b@casa21.com.br</p>', '<p><a href="mailto:ana.b@casa21.com.br">ana.b@casa21.com.br</a></p>'],
  [
    `<a href="http://a.com"><b>www.a.com</b></a> <img src="http://a.com/b.png">`,
    `<a href="http://a.com"><b>www.a.com</b></a> <img src="http://a.com/b.png">`,
  ],
  [12, 12],
])('links the addresses in %j', (text, markup) => expect(linkify<unknown>(text)).toBe(markup));

// Addresses are found in the raw text and escaped afterwards. In escaped text, the closing quote
// would be `&quot;`, and the address would take in its first characters.
it('links the addresses in a plain text and escapes everything else', () =>
  expect(linkifyPlain('<img src=x> & "https://a.com/?b&c"')).toBe(
    '&lt;img src=x&gt; &amp; &quot;<a href="https://a.com/?b&amp;c" target="_blank" rel="noopener">https://a.com/?b&amp;c</a>&quot;',
  ));

it('links accounts of social networks and escapes their names', () => {
  const pipe = make(SocialNetworkLinkPipe);
  expect(pipe.transform({ name: 'Skype', account: 'ana' })).toContain('href="skype:ana?call"');
  // An account that is already a web address is used as it is, whatever the network.
  expect(pipe.transform({ name: 'Facebook', account: 'https://x.com/ana' })).toContain('href="https://x.com/ana"');
  // Both spellings must lead to the same page, with a single "@".
  for (const account of ['ana', '@ana'])
    expect(pipe.transform({ name: 'TikTok', account })).toContain('href="https://www.tiktok.com/@ana"');
  // This network is unknown, so the account itself becomes the address. Name and account both end
  // up inside attributes, where an unescaped quote would end the value.
  expect(pipe.transform({ name: '"><script>', account: '"onclick="x' })).not.toMatch(/"onclick|<script/);
  expect(pipe.transform({ name: 'Facebook', account: '' })).toBe('');
});

// The entry with a space and a line break is there because browsers drop these characters when
// they read the scheme.
it.each([
  ['https://a.com', true],
  ['assets/images/a.svg', true],
  ['blob:https://a.com/1', true],
  ['data:image/png;base64,AAAA', true],
  ['mailto:ana@a.com', true],
  ['javascript:alert(1)', false],
  [' java\nscript:alert(1)', false],
  ['data:text/html,<script>alert(1)</script>', false],
  ['vbscript:x', false],
  ['', false],
])('lets only safe addresses through: %j', (address, safe) => {
  const url = make(SafeUrlPipe).transform(address);
  // `sanitize` unwraps a marked address to its original text. For a refused one the pipe returns
  // null, and `&&` passes that on.
  expect(url && TestBed.inject(DomSanitizer).sanitize(SecurityContext.URL, url)).toBe(safe ? address : null);
});

it('trusts only http and https addresses for frames', () => {
  const sanitizer = TestBed.inject(DomSanitizer);
  // In this context Angular throws for a plain string and unwraps only marked values, so getting a
  // text back proves the mark.
  const frame = (value: unknown): string | null => sanitizer.sanitize(SecurityContext.RESOURCE_URL, value as string);
  expect(frame(make(TrustedResourceUrlPipe).transform('https://a.com'))).toBe('https://a.com');
  // The address comes back as the same plain string, without a mark, so Angular would still refuse
  // it as the source of a frame.
  expect(make(TrustedResourceUrlPipe).transform('javascript:alert(1)')).toBe('javascript:alert(1)');
  const video = make(VideoUrlPipe);
  // The video's id is found behind another parameter, and `t=3` isn't carried over.
  expect(frame(video.transform('https://www.youtube.com/watch?a=1&v=a-B_1&t=3', 'embed'))).toBe(
    'https://www.youtube.com/embed/a-B_1',
  );
  expect(video.transform('https://youtu.be/a-B_1?t=3', 'thumbnail')).toBe(
    'http://img.youtube.com/vi/a-B_1/default.jpg',
  );
  // Another host and a missing address both give null.
  expect([video.transform('https://a.com', 'embed'), video.transform(null, 'thumbnail')]).toEqual([null, null]);
});

it('cleans markup and keeps its styles', async () => {
  const pipe = make(SafeHtmlPipe);
  // Plain strings are cleaned here by Angular, and marked ones are only unwrapped. The same pipe
  // serves all calls, so it keeps its state between them.
  const shown = (markup: string): unknown =>
    TestBed.inject(DomSanitizer).sanitize(SecurityContext.HTML, pipe.transform(markup));
  const link = '<a href="https://casa.exemplo" target="_blank" rel="noopener">a</a>';
  // Plain tags are shown at once, and Angular still cleans them.
  expect(pipe.transform(`<p><b>a</b><br>${link}</p>`)).toBe(`<p><b>a</b><br>${link}</p>`);
  // The `style` attribute makes the pipe load its cleaner, and until that arrives it returns an
  // empty text. Polling calls it again with the same markup. The style is still there after
  // cleaning, hence the box around the result.
  await expect
    .poll(() => shown('<p style="color: red;" onclick="x()">a</p><script>x()</script>'), { timeout: 4000 })
    .toBe('<div style="overflow: auto hidden; contain: paint"><p style="color: red;">a</p></div>');
  // Without styles there is no box, so the text can be part of a line.
  expect(shown('<a href="https://casa.exemplo" class="button">a</a>')).toBe(link);
  // The class sends this text to the cleaner, which is loaded by now, so the result comes at once.
  // Only a plain tag is left, so no box is added.
  expect(shown('<p class="button">a</p>')).toBe('<p>a</p>');
});

it('chooses plurals and finds filled fields', () => {
  const plural = make(PluralizePipe);
  // 0 takes the singular like 1, and a missing count takes the plural.
  expect([
    plural.transform('day', 0),
    plural.transform('day', 1),
    plural.transform('day', 2),
    plural.transform('day'),
    plural.transform(''),
  ]).toEqual(['day', 'day', 'days', 'days', '']);
  const filled = make(HasFilledFieldsPipe);
  // One filled field in any row is enough. The number 12 doesn't count, as only texts and lists
  // do.
  expect([
    filled.transform([[{ value: '' }], [{ value: ['a'] }]]),
    filled.transform([[{ value: 12 }, { value: [] }]]),
    filled.transform(null),
  ]).toEqual([true, false, false]);
});

// For entry 0, a missing or empty status reads as "active", and "active" itself is hidden. Later
// entries show their own status, or nothing.
it.each([
  [null, 0, 'active'],
  ['active', 0, ''],
  ['', 0, 'active'],
  [undefined, 2, ''],
  ['won', 0, 'won'],
])('shows the status %j of entry %i as %j', (status, index, shown) =>
  expect(make(ActiveStatusDefaultPipe).transform(status, index)).toBe(shown),
);
