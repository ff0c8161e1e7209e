/*
 * Describes the demo site's pages, menus and pop-ups as plain data, free of database ids and
 * absolute dates. A menu plan names its page by url, so the pages can be inserted first and each
 * url then exchanged for the id it received. Days are offsets from today, negative for the past,
 * which keeps the demo equally fresh whenever it is written.
 */
import type { SiteContent } from '#site/contents/site-content';
import type { SiteLinkQueryParams, SiteMenuEntry, SiteMenuKind } from '#site/menus/site-menu';

/**
 * Holds just the fields that a plan sets itself; fillSiteContent completes the page when it is
 * written.
 */
interface DemoPage extends Pick<SiteContent, 'url' | 'title' | 'description' | 'content' | 'publish'> {
  /** The day of its last change. */
  touched: number;
}

/**
 * Puts each paragraph in its own p element and joins them without a separator, so two arguments
 * give two elements back to back. The words are not escaped, so an ampersand or angle bracket in
 * them has to be written as HTML.
 */
const text = (...paragraphs: string[]): string => paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join('');

/**
 * The url is also the key by which menuPlans finds a page, so a url changed here must be changed
 * there too, or the entry is written without its link. Only 'trabalhe-conosco' is unpublished, and
 * no menu plan refers to it.
 */
export const pagePlans: readonly DemoPage[] = [
  {
    url: 'quem-somos',
    title: 'Quem somos',
    description: 'A história da Serra Azul Imóveis, nos Jardins desde 2006',
    content: text(
      'A Serra Azul nasceu em 2006, numa sala da Alameda Lorena, com três corretores e uma lista de telefones.',
      'Hoje somos uma equipe que conhece cada rua da região e responde pelo nome a cada cliente.',
    ),
    publish: true,
    touched: -118,
  },
  {
    url: 'anuncie-seu-imovel',
    title: 'Anuncie o seu imóvel',
    description: 'Avaliação sem custo, fotos profissionais e anúncio nos principais portais',
    content:
      text(
        'Visitamos o imóvel, sugerimos o valor com base no que foi fechado na rua e cuidamos das fotos e do anúncio.',
      ) + '<ul><li>Avaliação em 48 horas</li><li>Relatório de visitas toda semana</li></ul>',
    publish: true,
    touched: -33,
  },
  {
    url: 'documentos-para-alugar',
    title: 'Documentos para alugar',
    description: 'O que separar antes de fazer uma proposta de locação',
    content:
      '<ul><li>RG e CPF</li><li>Comprovante de renda dos últimos três meses</li><li>Comprovante de residência</li></ul>' +
      text('Sem fiador? Trabalhamos também com seguro-fiança e caução.'),
    publish: true,
    touched: -12,
  },
  {
    url: 'como-financiar',
    title: 'Como financiar',
    description: 'Passo a passo do crédito imobiliário, da simulação ao registro',
    content: text(
      'A aprovação leva de cinco a dez dias. Comparamos as taxas de quatro bancos e acompanhamos a vistoria e o registro.',
    ),
    publish: true,
    touched: -57,
  },
  {
    url: 'privacidade',
    title: 'Política de privacidade',
    description: 'Como tratamos os seus dados',
    content: text(
      'Usamos os seus dados para responder ao seu contato e para preparar propostas e contratos. Você pode pedir a exclusão quando quiser.',
    ),
    publish: true,
    touched: -290,
  },
  {
    url: 'trabalhe-conosco',
    title: 'Trabalhe conosco',
    description: '',
    content: text('Procuramos corretores com CRECI ativo para a equipe de lançamentos.'),
    publish: false,
    touched: -4,
  },
];

/**
 * One line below a group's heading. It names a page by its url or brings its own menu fields in
 * entry; if both were given, the page would win, because writeMenus spreads the link to it last.
 */
interface DemoItem {
  title: string;
  page?: string;
  entry?: Partial<SiteMenuEntry>;
}

/**
 * A heading and the lines below it. The heading can be a link itself, through page as in 'Anuncie'
 * or through entry as in 'Contato'; with neither, as in 'Comprar', it is written with just its
 * menu, name and position plus the defaults.
 */
interface DemoGroup {
  group: string;
  page?: string;
  entry?: Partial<SiteMenuEntry>;
  items: DemoItem[];
}

/**
 * Makes an item that opens a property search, with the query kept as given and no modal. 'Contato'
 * below does the reverse: its query is empty and it names a modal.
 */
const search = (title: string, query_params: SiteLinkQueryParams): DemoItem => ({
  title,
  entry: { menu_type: 'custom_link', link: { query_params, modal: '' } },
});

/**
 * Array order decides the order on the site: writeMenus numbers the groups from 1, and the items
 * from 1 again within each group, so 'Alugar' is group 2 and its 'Studios' is item 2. Items are
 * tied to their heading by the group's name alone, so a name may occur only once in a menu.
 */
export const menuPlans: Record<SiteMenuKind, DemoGroup[]> = {
  'main-menu': [
    {
      group: 'Comprar',
      items: [
        search('Apartamentos', { availability: 'buy', property_type: 'Apartamento' }),
        search('Casas', { availability: 'buy', property_type: 'Casa' }),
        search('Coberturas', {
          availability: 'buy',
          property_type: 'Cobertura',
          order: 'max_value',
          direction: 'desc',
        }),
        search('Lançamentos', { availability: 'buy', stage: 'launch' }),
        { title: 'Como financiar', page: 'como-financiar' },
      ],
    },
    {
      group: 'Alugar',
      items: [
        search('Perto do metrô', {
          availability: 'rent',
          neighborhood: [{ city: 'São Paulo', neighborhoods: ['Pinheiros', 'Vila Madalena', 'Vila Mariana'] }],
        }),
        search('Studios', { availability: 'rent', property_type: 'Studio' }),
        search('Para empresas', { availability: 'rent', property_type: 'Sala comercial' }),
        { title: 'Documentos para alugar', page: 'documentos-para-alugar' },
      ],
    },
    { group: 'Anuncie', page: 'anuncie-seu-imovel', items: [] },
    {
      group: 'Contato',
      entry: { menu_type: 'custom_link', link: { query_params: {}, modal: 'site_modal_contact' } },
      items: [],
    },
  ],
  'footer-menu': [
    {
      group: 'A Serra Azul',
      items: [
        { title: 'Quem somos', page: 'quem-somos' },
        { title: 'Privacidade', page: 'privacidade' },
      ],
    },
    {
      group: 'Redes',
      items: [
        { title: 'Instagram', entry: { menu_type: 'external_link', url: 'https://instagram.com/serraazul.exemplo' } },
        {
          title: 'LinkedIn',
          entry: { menu_type: 'external_link', url: 'https://linkedin.com/company/serraazul-exemplo' },
        },
      ],
    },
  ],
};

/** Their first and last days, counted from today. */
export const popupPlans = [
  {
    title: 'Plantão de vendas',
    content: '<h2>Plantão no Sumaré</h2><p>Venha conhecer a casa da Rua Cayowaá no sábado, das 10h às 13h.</p>',
    from: -2,
    to: 5,
    active: true,
  },
  {
    title: 'Anuncie com a gente',
    content: '<h2>Quer vender em 60 dias?</h2><p>Avaliamos o seu imóvel sem custo.</p>',
    from: 7,
    to: 37,
    active: false,
  },
  {
    title: 'Reforma da sede',
    content: '<h2>Estamos em obras</h2><p>Por duas semanas atendemos por telefone e WhatsApp.</p>',
    from: -190,
    to: -178,
    active: false,
  },
] as const;
