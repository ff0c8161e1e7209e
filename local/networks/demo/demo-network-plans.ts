/*
 * Describes, as plain data, the networks, feed posts, proposals and shared contacts of a demo in
 * which two agencies work together. Nothing runs here: demo-networks.ts walks through the lists
 * and turns the entries into stored records. Entries refer to each other and to other demo data by
 * short keys, which are resolved only then, so the type check doesn't catch a misspelled one.
 * Times are relative to today in two notations: `when` holds negative days with a time, `since`
 * holds positive days that the writer negates. The lists also agree in time, so a proposal on a
 * posted home comes after its post.
 */
import type { Network } from '#networks/network';
import type { ProposalStatus } from '#networks/network-proposal';
import type { StoredMembership } from '../network-records.ts';

/** Days before today, at least 1, because the time may still be ahead today. */
type When = [day: number, time: string];

/**
 * A network is written in two steps: `network` goes to createNetwork, then the entries of `joined`
 * are appended to the memberships that it returned. Keep each `since` in `joined` below the
 * network's own, or a member would have joined before the network began. The open network starts
 * 240 days ago, and Diego joins it 214 days ago.
 */
interface DemoNetwork {
  /**
   * The name by which feedPlans points to this network. The key 'open' has to exist, because each
   * proposal records the database of that network.
   */
  key: string;
  /**
   * Uid of a user whose profile is already stored. It also decides the agency: the partner's
   * administrator belongs to the partner, any other uid to the main agency.
   */
  owner: string;
  /**
   * Becomes the fill of the badge drawing, so it has to be a colour that SVG understands.
   */
  color: string;
  /** Days ago. */
  since: number;
  /**
   * A `profile_image` given here has no effect, because the badge is set after these fields and
   * replaces it.
   */
  network: Partial<Network>;
  /** Members who joined later, and those who still wait for an answer. */
  joined: (Pick<StoredMembership, 'user_id'> &
    Partial<Pick<StoredMembership, 'all' | 'waits_for'>> & { since: number })[];
}

const ana = 'ana-martins';
const bruno = 'bruno-nakamura';
const sofia = 'sofia-camargo';
const thiago = 'thiago-barreto';
/**
 * Has to be the uid of the partner's administrator. Otherwise his networks, posts and proposals
 * would count as the main agency's, and his homes, such as 'lourdes', would be looked up there.
 */
const diego = 'diego-vale';

/**
 * An entry of `joined` with `waits_for: 'network'` is a request that a manager of the network
 * answers, one with 'member' is an invitation that the user answers, and one without it is already
 * accepted. So Diego asks to join 'launches', Ana asks to join 'high-end' with her whole agency,
 * and in 'rentals' she is invited alone.
 */
export const networkPlans: readonly DemoNetwork[] = [
  {
    key: 'open',
    owner: ana,
    color: '#23425a',
    since: 240,
    network: {
      name: 'Imóveis sem Fronteiras',
      description: 'Imobiliárias de São Paulo e Belo Horizonte que dividem comissões e clientes que mudam de cidade.',
      cities: 'São Paulo, Belo Horizonte, Nova Lima',
      site: 'semfronteiras.exemplo',
      email: ['parcerias@serraazul.exemplo'],
      phone: [{ country_code: '+55', number: '(11) 3062-9000' }],
      social_networks: [{ name: 'Instagram', account: 'imoveissemfronteiras' }],
    },
    joined: [{ user_id: diego, all: true, since: 214 }],
  },
  {
    key: 'launches',
    owner: ana,
    color: '#0b7a5f',
    since: 96,
    network: {
      name: 'Lançamentos SP',
      description: 'Tabelas, plantões e sobras de lançamentos na capital.',
      cities: 'São Paulo',
      private: true,
      members: [
        { user_id: thiago, database: 'serra-azul' },
        { user_id: sofia, database: 'serra-azul' },
      ],
    },
    joined: [{ user_id: diego, waits_for: 'network', since: 1 }],
  },
  {
    key: 'high-end',
    owner: diego,
    color: '#8f5a06',
    since: 330,
    network: {
      name: 'Alto Padrão Brasil',
      description: 'Imóveis acima de R$ 3 milhões, com visita sempre acompanhada.',
      cities: 'Belo Horizonte, Rio de Janeiro, São Paulo',
      private: true,
    },
    joined: [{ user_id: ana, all: true, waits_for: 'network', since: 2 }],
  },
  {
    key: 'rentals',
    owner: diego,
    color: '#3f6b8e',
    since: 60,
    network: {
      name: 'Locação Garantida',
      description: 'Quem aluga sem fiador, e com quais seguradoras.',
      cities: 'Belo Horizonte',
      private: true,
    },
    joined: [{ user_id: ana, waits_for: 'member', since: 3 }],
  },
  {
    key: 'farms',
    owner: diego,
    color: '#526473',
    since: 150,
    network: {
      name: 'Sítios e Fazendas de Minas',
      description: 'Propriedades rurais a até duas horas da capital.',
      cities: 'Minas Gerais',
    },
    joined: [],
  },
];

/**
 * What posts, comments and replies have in common. The author's agency isn't stated, because it is
 * derived from `by`.
 */
interface DemoComment {
  by: string;
  when: When;
  text: string;
}

/**
 * When the type of the stored post is chosen, `home` wins over `wish`, and `wish` over `picture`.
 * A post with none of them becomes a text post.
 */
export interface DemoPost extends DemoComment {
  /** The property of the author that the post shows, or the deal whose search profile it shows. */
  home?: string;
  /**
   * Key of a deal of the main agency, whichever agency the author belongs to. The post gets a copy
   * of the deal's first search profile, so the deal needs at least one.
   */
  wish?: string;
  /**
   * A further name also needs a drawing in the lookup of `drawn`.
   */
  picture?: 'pool' | 'tower';
  /**
   * Replies go one level deep. Each is stored with the id of the comment above it, and the type
   * gives it no replies of its own.
   */
  comments?: (DemoComment & { replies?: DemoComment[] })[];
  /** Other members haven't read it yet. */
  unseen?: boolean;
}

/** The posts of each network, and those of the agency's own feed. */
export const feedPlans: readonly { feed: string; posts: DemoPost[] }[] = [
  {
    feed: 'open',
    posts: [
      {
        by: diego,
        when: [-1, '19:05'],
        home: 'lourdes',
        text: 'Entrou ontem: reformado, dois por andar, a uma quadra da Praça da Assembleia. Comissão dividida meio a meio.',
        unseen: true,
      },
      {
        by: diego,
        when: [-1, '17:40'],
        text: 'Alguém tem cliente para sala comercial na Savassi? O proprietário aceita carência de dois meses.',
        unseen: true,
      },
      {
        by: bruno,
        when: [-2, '10:05'],
        wish: 'beatriz-perdizes',
        text: 'Minha cliente procura o primeiro apartamento, com FGTS na entrada.',
        comments: [
          {
            by: diego,
            when: [-2, '11:30'],
            text: 'Ela consideraria Belo Horizonte? Tenho um de três quartos no Sion.',
            replies: [
              { by: bruno, when: [-2, '11:52'], text: 'Por enquanto só Perdizes e Pompeia, mas aviso se mudar.' },
              { by: diego, when: [-2, '12:10'], text: 'Combinado!' },
              { by: thiago, when: [-2, '14:25'], text: 'Bruno, temos um na Rua Monte Alegre que serve.' },
            ],
          },
          { by: sofia, when: [-1, '09:15'], text: 'Vou olhar a carteira de Pompeia hoje.' },
        ],
      },
      {
        by: ana,
        when: [-5, '09:30'],
        home: 'perdizes',
        text: 'Três dormitórios perto da universidade, bom para famílias que vêm de fora. As chaves estão conosco.',
        comments: [
          {
            by: diego,
            when: [-5, '15:02'],
            text: 'Tenho um professor que se muda em março. Mandei a proposta de parceria.',
          },
        ],
      },
      {
        by: thiago,
        when: [-6, '17:20'],
        picture: 'pool',
        text: 'A área de lazer do lançamento ficou pronta. Parceiros podem trazer clientes no sábado, das 10h às 16h.',
      },
      {
        by: diego,
        when: [-9, '14:20'],
        home: 'belvedere',
        text: 'Cobertura com vista para a serra. O proprietário estuda permuta por imóvel em São Paulo.',
      },
      {
        by: thiago,
        when: [-13, '16:45'],
        text: 'Lembrete: a divisão das comissões vale também para locação. O modelo do termo de parceria está com a Ana.',
      },
      {
        by: ana,
        when: [-20, '11:10'],
        home: 'aspicuelta',
        text: 'Studio mobiliado na Vila Madalena, para alugar ou comprar.',
      },
      {
        by: diego,
        when: [-31, '10:00'],
        text: 'Fechamos juntos a venda da cobertura em Moema. Obrigado, Ana!',
        comments: [
          { by: ana, when: [-31, '10:21'], text: 'Que venham as próximas!' },
          { by: bruno, when: [-31, '13:40'], text: 'Parabéns aos dois.' },
        ],
      },
      {
        by: sofia,
        when: [-44, '15:15'],
        text: 'Quem indica um despachante em Belo Horizonte para averbar uma reforma?',
      },
      {
        by: ana,
        when: [-212, '09:00'],
        text: 'Bem-vinda, Vale Grande! Contem aqui o que procuram os seus clientes que se mudam para São Paulo.',
      },
    ],
  },
  {
    feed: 'agency',
    posts: [
      {
        by: ana,
        when: [-1, '08:30'],
        text: 'Reunião de metas na quinta, às 9h, na sede. Tragam os negócios parados há mais de 15 dias.',
        comments: [{ by: sofia, when: [-1, '08:47'], text: 'Levo os meus três.' }],
      },
      {
        by: thiago,
        when: [-4, '12:00'],
        home: 'aspicuelta',
        text: 'Baixou o condomínio. Vale ligar de novo para quem achou caro.',
      },
      {
        by: bruno,
        when: [-8, '18:20'],
        wish: 'tatiana-aspicuelta',
        text: 'Se aparecer algo parecido na Vila Madalena, me avisem antes de anunciar.',
      },
      {
        by: sofia,
        when: [-12, '15:40'],
        picture: 'tower',
        text: 'A fachada nova ficou assim. Já podem marcar visitas.',
      },
      { by: ana, when: [-27, '10:15'], text: 'O novo site está no ar. Confiram as fotos dos seus imóveis.' },
      {
        by: 'leticia-prado',
        when: [-36, '16:05'],
        text: 'A partir deste mês as vistorias de saída são agendadas pela agenda da locação.',
      },
    ],
  },
];

/**
 * The owner of the item isn't stated either: it is the agency to which the sender doesn't belong.
 */
interface DemoProposal {
  by: string;
  /**
   * A home has to belong to the other agency. A wish is looked up among the main agency's deals,
   * so it only fits a proposal that the partner sends.
   */
  on: { home: string } | { wish: string };
  when: When;
  message: string;
  /**
   * Without an answer the proposal stays pending. Otherwise `by` is someone from the agency that
   * owns the item, and `when` is later than the proposal itself.
   */
  answer?: { status: ProposalStatus; by: string; when: When };
}

/**
 * Some times match the feed: Diego's comment of five days ago at 15:02 says that he has sent his
 * proposal for 'perdizes', which is dated 15:00 that day. Keep such pairs in step when changing
 * either list.
 */
export const proposalPlans: readonly DemoProposal[] = [
  {
    by: diego,
    on: { home: 'moema' },
    when: [-110, '10:00'],
    message: 'Tenho um comprador que vem de Belo Horizonte.',
    answer: { status: 'accepted', by: ana, when: [-109, '09:00'] },
  },
  {
    by: diego,
    on: { home: 'sumare' },
    when: [-18, '16:30'],
    message: 'Minha cliente visitaria no sábado.',
    answer: { status: 'refused', by: ana, when: [-17, '11:00'] },
  },
  {
    by: diego,
    on: { home: 'perdizes' },
    when: [-5, '15:00'],
    message: 'Professor universitário, muda-se em março e paga à vista.',
  },
  {
    by: diego,
    on: { home: 'aspicuelta' },
    when: [-1, '17:55'],
    message: 'Investidora que procura studios para renda.',
  },
  {
    by: diego,
    on: { wish: 'beatriz-perdizes' },
    when: [-2, '11:35'],
    message: 'Posso oferecer dois imóveis que servem.',
  },
  {
    by: ana,
    on: { home: 'lourdes' },
    when: [-1, '19:30'],
    message: 'Um cliente nosso assume o escritório de BH em maio.',
  },
  {
    by: bruno,
    on: { home: 'belvedere' },
    when: [-8, '09:20'],
    message: 'O dono da casa no Sumaré aceita conversar sobre a permuta.',
    answer: { status: 'accepted', by: diego, when: [-8, '14:00'] },
  },
  {
    by: sofia,
    on: { home: 'funcionarios' },
    when: [-25, '13:10'],
    message: 'Família de quatro pessoas, visita neste mês.',
    answer: { status: 'refused', by: diego, when: [-24, '10:30'] },
  },
];

/**
 * The phone numbers have no country code, because writeContacts adds +55. The status describes the
 * sharing and is stored in the contact's `network` part. A `since` of 12 means twelve days ago, at
 * the fixed time that writeContacts sets.
 */
export const sharedContacts = [
  {
    firstname: 'Juliana',
    lastname: 'Rezende',
    phone: '(31) 99215-7740',
    email: 'juliana.rezende@correio.exemplo',
    status: 'active',
    since: 12,
  },
  {
    firstname: 'Marcelo',
    lastname: 'Furtado',
    phone: '(31) 98870-1193',
    email: 'marcelo.furtado@correio.exemplo',
    status: 'revoked',
    since: 75,
  },
] as const;
