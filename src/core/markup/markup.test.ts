/*
 * Checks how web addresses become links and what is left of foreign markup after cleaning. Whole
 * strings are compared, so the order of attributes counts too. `linkifyText` leaves
 * `casa.com.br/venda` without a scheme, because `cleanMarkup` adds it afterwards;
 * `linkifyPlainText` does both steps itself.
 */
import { cleanDocument, cleanMarkup } from './clean-markup';
import { linkifyPlainText, linkifyText } from './linkify-text';

const link = (address: string, target = address): string =>
  `<a href="${target}" target="_blank" rel="noopener">${address}</a>`;

describe('linkifyText', () => {
  const site = 'http://www.casa.com.br/a?b=1&c=%20x';
  // A path may contain a full stop, but a match must end after a word character, or at the text's
  // end without punctuation. So `%20x.` gives back its stop, and `site.comercial` isn't cut to
  // `site.com`.
  it.each([
    ['', ''],
    ['sem endereço', 'sem endereço'],
    [`Veja ${site}.`, `Veja ${link(site)}.`],
    ['casa.com.br/venda e imóveis.com.br', `${link('casa.com.br/venda')} e ${link('imóveis.com.br')}`],
    ['HTTPS://ana:1@site.com:8080', link('HTTPS://ana:1@site.com:8080')],
    ['câmera rtsp://192.168.0.10/ch1', `câmera ${link('rtsp://192.168.0.10/ch1')}`],
    ['relatorio.pdf, site.comercial', 'relatorio.pdf, site.comercial'],
    ['ana@site.com', 'ana@site.com'],
    [`<a href="${site}"><b>${site}</b></a> ou site.com`, `<a href="${site}"><b>${site}</b></a> ou ${link('site.com')}`],
    [`<img src="${site}"> site.com`, `<img src="${site}"> ${link('site.com')}`],
  ])('%s', (text, markup) => expect(linkifyText(text)).toBe(markup));

  it('returns a missing text unchanged', () => {
    expect(linkifyText(null)).toBeNull();
    expect(linkifyText(undefined)).toBeUndefined();
  });

  it('escapes markup in a plain text', () => {
    // Addresses are found before the text is escaped. The other way round, a quote after a path
    // would become `&quot;`, whose signs may all belong to a path.
    expect(linkifyPlainText('<b>1 & 2</b> "site.com" <ana@site.com>')).toBe(
      `&lt;b&gt;1 &amp; 2&lt;/b&gt; &quot;${link('site.com', 'http://site.com')}&quot; &lt;ana@site.com&gt;`,
    );
    // The browser reads `&amp;` in the attribute as `&`, so the link still leads to `?a=1&b=2`.
    expect(linkifyPlainText('https://site.com/?a=1&b=2')).toBe(link('https://site.com/?a=1&amp;b=2'));
  });
});

describe('cleanMarkup', () => {
  // Links that open another program, such as `skype:`, don't get these attributes, nor does an
  // `<a>` that lost its script address.
  const opens = 'target="_blank" rel="noopener"';
  // A class attribute is judged as a whole: `open_deal` stays, but `open_deal icon` goes entirely,
  // because the pattern allows no space. In the case with `position`, the remaining `inset` has no
  // effect on its own.
  it.each([
    [
      'keeps styles and pictures',
      '<p style="color: red;"><img src="https://x.com/a.png" alt="casa"></p>',
      '<p style="color: red;"><img src="https://x.com/a.png" alt="casa"></p>',
    ],
    ['keeps embedded pictures', '<img src="data:image/png;base64,AAAA">', '<img src="data:image/png;base64,AAAA">'],
    [
      'opens links in a new window',
      '<a href="https://x.com" target="_top">x</a>',
      `<a href="https://x.com" ${opens}>x</a>`,
    ],
    ['keeps addresses of calls', '<a href="skype:ana?call">x</a>', '<a href="skype:ana?call">x</a>'],
    ['gives bare hosts a scheme', '<a href="x.com/casa">x</a>', `<a href="http://x.com/casa" ${opens}>x</a>`],
    ['removes scripts', 'a<script>alert(1)</script><img src="x" onerror="alert(1)">', 'a<img src="x">'],
    ['removes script addresses', '<a href="java&#10;script:alert(1)">x</a>', '<a>x</a>'],
    [
      'removes forms and style sheets',
      '<form action="https://x.com">Senha <input name="password"></form><style>body{display:none}</style>',
      'Senha ',
    ],
    [
      'keeps markup in its place',
      '<div style="position: fixed; inset: 0px; color: red;">x</div>',
      '<div style="inset: 0px; color: red;">x</div>',
    ],
    [
      'removes the classes of the app, except those of mentions and actions',
      '<p class="button main"><b class="user-name-badge">@Ana</b><i class="open_deal icon">x</i><i class="open_deal">y</i></p>',
      '<p><b class="user-name-badge">@Ana</b><i>x</i><i class="open_deal">y</i></p>',
    ],
  ])('%s', (_, markup, clean) => expect(cleanMarkup(markup)).toBe(clean));

  // The sheet comes first in the mail, so this depends on `FORCE_BODY`.
  it('keeps the style sheets and classes of an e-mail', () => {
    const mail = '<style>.a { color: red }</style><p class="a">Olá</p>';
    const sheet = document.createElement('div');
    // A fragment has no `innerHTML`, so an element takes over its nodes for the comparison.
    sheet.append(cleanDocument(mail));
    expect(sheet.innerHTML).toBe(mail);
  });
});
