/*
 * Writes the demo agency's web site directly into the stores, from files and home page to menus,
 * pop-ups and site parameters. The order of the steps carries data forward: the addresses of the
 * stored files go into the home page, and the ids of the inserted pages go into the menus. The
 * home page also picks from the properties already in the database, so those have to be written
 * beforehand. Dates come from the demo book as offsets in days.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { plainPdf } from '#local/files/plain-pdf';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { house, tower } from '#local/properties/demo/drawings/outside';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { keepRevision } from '#local/timeline/revisions';
import { fillSiteConfiguration, type HomeSection, highlightTotals, layoutList } from '#site/home/site-configuration';
import { fillSiteContent } from '#site/contents/site-content';
import { fillSiteMenuEntry, type SiteMenuEntry, type SiteMenuKind } from '#site/menus/site-menu';
import { propertyOrdersOf, withMoved, withOffered, withPropertyOrders } from '#site/settings/property-order';
import { menuPlans, pagePlans, popupPlans } from './demo-site-plans.ts';
import { siteContents } from '../site-contents.ts';
import { keepSiteFile } from '../site-files.ts';
import { siteMenuEntries } from '../menu-entries.ts';
import { sitePopups } from '../site-popups.ts';
import { keepSite, siteOf } from '../site-records.ts';

/** Adds the web site of the demo's estate agency. */
export function writeDemoSite(
  services: Services,
  { database, story, administrator }: DemoAgency,
  book: DemoBook,
): void {
  // The other demo stories end here, before anything is written, and so get nothing from this
  // function.
  if (story !== 'homes') return;
  const addresses = writeFiles(services, database, book);
  writeHome(services, database, addresses);
  const pages = writePages(services, database, book);
  writeMenus(services, database, pages);
  // Revisions wait until the menus are written, because writeMenus still sets menu_id and
  // linked_menu on the linked pages; an earlier snapshot would differ from the stored page. Each
  // takes the page's own updated_at as its time.
  for (const after of siteContents(services).all(database))
    keepRevision(services, database, {
      kind: 'site_content',
      id: after.db_id,
      after,
      by: administrator,
      at: after.updated_at,
    });
  // The times make both end days count in full: with from -2 and to 5, a pop-up starts at 00:00
  // two days ago and ends at 23:59 in five days.
  for (const { title, content, from, to, active } of popupPlans)
    sitePopups(services).insert(database, {
      popup: { db_key: '', title, content, active, start_date: book.at(from, '00:00'), end_date: book.at(to, '23:59') },
    });

  const { documents } = services;
  // The agency's parameters must be stored by now; the ! only satisfies the type checker, and
  // destructuring a missing record would throw.
  const { site_params } = documents.get<AgencyParameters>('parameters', database)!;
  // The move is applied first, so the order that is no longer offered below is the last active one
  // after the move. The result is spread at the start of site_params, and the keys listed after it
  // win.
  const orders = withMoved(propertyOrdersOf(site_params), 0, 1);
  documents.update('parameters', database, {
    site_params: {
      ...withPropertyOrders(site_params, withOffered(orders, orders.active.at(-1)!, false)),
      site_layout: layoutList[1]!.name,
      contact_buttons: {
        show_realtor_whatsapp: true,
        show_real_estate_whatsapp: true,
        show_real_estate_whatsapp_if_not_realtor: true,
        show_real_estate_phone: true,
      },
      form_email: 'contato@serraazul.exemplo',
      meta_title: 'Serra Azul Imóveis: comprar e alugar em São Paulo',
      meta_description: 'Apartamentos, casas e salas nos Jardins, em Pinheiros e na Vila Madalena.',
      meta_keywords: 'imobiliária nos Jardins, apartamento em Pinheiros, alugar na Vila Madalena',
      show_address: true,
      site_script: {
        script_head: '<meta name="theme-color" content="#23425a">',
        script_body: '<!-- Serra Azul Imóveis -->',
      },
    },
  });
}

/**
 * Builds the logo as one SVG string. Ink colours only the lettering, so the footer's logo can have
 * white letters while the two shapes beside them keep their fixed colours.
 */
const mark = (ink: string, name: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="480" height="120" viewBox="0 0 480 120"><path d="M8 96 44 36l20 30 14-20 34 50z" fill="#3f6b8e"/>` +
  `<path d="m44 36 12 18-8 8-7-6-9 6z" fill="#bfd0dd"/><text x="128" y="76" font-family="Inter,system-ui,sans-serif" font-size="42" font-weight="650" fill="${ink}">${name}</text></svg>`;

/**
 * Stores the files and returns their addresses by file name. writeHome reads them by literal names
 * such as 'logo.svg', so a renamed row here would give it undefined without a type error.
 */
function writeFiles(services: Services, database: string, book: DemoBook): Record<string, string> {
  // The PDF numbers these headings from 1, so the first line of the list reads '1. Documentos'.
  const guide = [
    'Documentos',
    'Análise de crédito',
    'Vistoria de entrada',
    'Entrega das chaves',
    'Boletos e reajuste',
    'Manutenção',
  ];
  const svg = 'image/svg+xml';
  // The last value is the file's day relative to today. For the favicon, replace changes the first
  // '480 120', which is the one in viewBox: the visible area shrinks to the left 120 units, where
  // the shapes span 8 to 112, and leaves out the lettering that starts at 128.
  const files: [name: string, title: string, type: string, content: string | Buffer, days: number][] = [
    ['logo.svg', 'Logotipo', svg, mark('#23425a', 'Serra Azul'), -410],
    ['logo-interno.svg', 'Logotipo das páginas internas', svg, mark('#23425a', 'Serra Azul'), -410],
    ['logo-rodape.svg', 'Logotipo do rodapé', svg, mark('#ffffff', 'Serra Azul'), -410],
    ['favicon.svg', '', svg, mark('#23425a', '').replace('480 120', '120 120'), -410],
    [
      'pin.svg',
      'Marcador do mapa',
      svg,
      '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><path fill="#23425a" d="M12 2a7 7 0 0 0-7 7c0 5 7 13 7 13s7-8 7-13a7 7 0 0 0-7-7Z"/><circle cx="12" cy="9" r="2.5" fill="#fff"/></svg>',
      -410,
    ],
    ['land.svg', 'Imagem da página inicial', svg, tower(randomNumbers(71)), -96],
    ['sede-alameda-lorena.svg', 'Nossa sede', svg, house(randomNumbers(12)), -230],
    [
      'guia-do-inquilino.pdf',
      'Guia do inquilino',
      'application/pdf',
      plainPdf([
        [{ text: 'Guia do inquilino', x: 0, bold: true, size: 18 }],
        [],
        ...guide.map((text, i) => [{ text: `${i + 1}. ${text}`, x: 0 }]),
      ]),
      -41,
    ],
  ];
  // Buffer.from accepts both kinds of content: it encodes an SVG string as UTF-8 and copies a
  // Buffer.
  return Object.fromEntries(
    files.map(([name, title, type, content, days]) => [
      name,
      keepSiteFile(services, database, { name, title, type, content: Buffer.from(content) }, book.at(days)).url,
    ]),
  );
}

/**
 * Adds two sections to the existing home page and gives properties to two highlight sections.
 * Home, texts and places are kept in one call because the places are keyed by the ids of the
 * sections.
 */
function writeHome(services: Services, database: string, address: Record<string, string>): void {
  const { home, texts } = siteOf(services, database);
  // New sections continue the count: with four present, they get ids and positions 5 and 6, and
  // last_section becomes 6. This relies on the existing ids running from 1 without gaps, as a new
  // id could otherwise repeat one in use.
  const last = home.sections.length;
  // The defaults are spread before each section and the position after it, so a section can
  // override subtitle and active but not its position.
  const more: HomeSection[] = [
    {
      type: 'highlights',
      name: 'Para morar já',
      highlight_type: 'square',
      highlight: { total: highlightTotals.square },
      db_id: last + 1,
    },
    {
      type: 'custom',
      name: 'Depoimentos',
      custom_html: '<blockquote>Alugamos em quatro dias, sem sair de casa.</blockquote>',
      db_id: last + 2,
    },
  ].map((section, i) => ({ subtitle: '', active: true, ...section, position: last + 1 + i }) as HomeSection);
  const properties = propertyRecords(services);
  // Candidates for the home page: published, available and with at least one photo.
  const published = properties.all(
    database,
    { building: false, active: true, published: true, status: 'available', photos: { from: 1 } },
    ['touched'],
  );
  // Picked out before the loop below clears the marks, since these properties are to come first.
  const featured = published.filter((property) => property.site_highlights_section);
  // The places on the home page decide which properties are marked.
  for (const { db_id } of featured) properties.update(database, db_id, { site_highlights_section: false });
  // A Set keeps the first occurrence, so marked properties lead and are not repeated. If published
  // is 9, 7, 4, 3 and the marked ones are 7 and 3, the ids are 7, 3, 9, 4.
  const ids = [...new Set([...featured, ...published].map((property) => property.db_id))];
  // The site must already have a highlights section, or reading first.db_id below would throw.
  const first = home.sections.find((section) => section.type === 'highlights')!;
  // In places, the first section gets up to two ids fewer than its total, so six for a total of
  // eight. The last five ids go under last + 1, the id of the new highlights section. With few
  // properties the two slices overlap, and a property then appears in both sections.
  keepSite(services, database, {
    home: fillSiteConfiguration({
      ...home,
      header_background: 'white',
      search_type: 'grouped_buttons',
      home_button: {
        label: 'Lançamentos',
        button_type: 'property_filter',
        link: { query_params: { availability: 'buy', stage: 'launch' }, modal: '' },
      },
      logo: address['logo.svg']!,
      logo_inner: address['logo-interno.svg']!,
      logo_footer: address['logo-rodape.svg']!,
      favicon: address['favicon.svg']!,
      pin: address['pin.svg']!,
      land: address['land.svg']!,
      sections: [...home.sections, ...more],
    }),
    texts: {
      ...texts,
      site_texts_about: texts['site_texts_about']!.map((field) =>
        field.field_id === 'about_text'
          ? { ...field, value: 'Desde 2006 nos Jardins, cuidamos de quem compra, vende e aluga em São Paulo.' }
          : field,
      ),
      site_texts_footer: texts['site_texts_footer']!.map((field) => ({
        ...field,
        value: 'Serra Azul Negócios Imobiliários Ltda. · CRECI 28.114-J',
      })),
    },
    places: { [first.db_id!]: ids.slice(0, first.highlight!.total - 2), [last + 1]: ids.slice(-5) },
    last_section: last + more.length,
  });
}

/**
 * Returns the new ids by url, which is how the menu plans name their pages.
 */
function writePages(services: Services, database: string, book: DemoBook): Map<string, number> {
  const pages = pagePlans.map(({ url, title, description, content, publish, touched }): [string, number] => {
    // db_id is left out of the inserted page; the id that counts is the one insert returns.
    const { db_id: _, ...page } = fillSiteContent({ url, title, description, content, publish });
    return [url, siteContents(services).insert(database, { ...page, updated_at: book.at(touched) }).db_id];
  });
  return new Map(pages);
}

function writeMenus(services: Services, database: string, pages: ReadonlyMap<string, number>): void {
  // Inserts one entry and, if it links to a page, records the link on the page as well, since both
  // sides store it.
  const write = (entry: Partial<SiteMenuEntry>, page?: string): void => {
    // An entry without a page and a url that matches none both give null, and the entry is then
    // written as it was given.
    const content_id = (page && pages.get(page)) || null;
    // The link to a page is spread last, so it overrides a menu_type from the plan.
    const { db_id: _, ...complete } = fillSiteMenuEntry({
      ...entry,
      ...(content_id && { menu_type: 'linked_content', content_id, linked_content: true }),
    });
    const { db_id, menu } = siteMenuEntries(services).insert(database, complete);
    const content = content_id && siteContents(services).get(database, content_id);
    // Other menus' ids are kept, so a page can hold one entry id for each menu. A second link from
    // the same menu would replace the first.
    if (content)
      siteContents(services).update(database, content_id, {
        menu_id: { ...content.menu_id, [menu]: db_id },
        linked_menu: true,
      });
  };
  for (const [menu, groups] of Object.entries(menuPlans) as [SiteMenuKind, (typeof menuPlans)[SiteMenuKind]][])
    for (const [i, { group, items, ...own }] of groups.entries()) {
      // A heading is written without group_item, which the items below do set. Its own entry comes
      // last and can override the values before it.
      write({ menu, group, title: group, position: i + 1, ...own.entry }, own.page);
      for (const [j, { title, page, entry }] of items.entries())
        write({ menu, group, group_item: title, title, position: j + 1, ...entry }, page);
    }
}
