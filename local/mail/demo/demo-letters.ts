/*
 * Supplies the Portuguese letters that fill the demo mailboxes, with a few lookups that put prices
 * from the list of homes into the text. A talk refers to its user, other party, deal and home by
 * key, and the writer in demo-mails.ts turns those keys into records. The lists are built once,
 * when the module loads, prices included. Finished conversations are spelled out line by line,
 * while the general exchanges are only a question and an answer, which the writer joins to deals
 * that have no letters here. The order of the lines is the order of the thread.
 */
import { homes } from '#local/demo/story';
import { reais } from '#local/settings/agency-money';
import type { When } from '../office-hours.ts';

/**
 * One message of a talk. With own it goes from the talk's user to the other party, without it the
 * other way round. The writer stores a copy for each side that has a uid, so a line between a user
 * and a contact gives one mail, and a line between two colleagues gives two. The fields seen and
 * failed reach only the sender's copy, and unread only the receiver's copy.
 */
export interface Line {
  /** Written by the agency's user. */
  own?: true;
  /**
   * Takes two forms, which momentOf turns into a date. In a pair the first number counts days back
   * and falls as the talk goes on, as in [6, '20:14'] followed by [5, '09:20']. A bare number
   * isn't on that scale: the answer to a message of [2, '15:00'] has 6.2. Don't turn one form into
   * the other by copying the number.
   */
  when: When;
  /** Each line is a paragraph. */
  text: string;
  /** Rows of a table below the text, the headings first. */
  table?: string[][];
  /**
   * File names only, since the writer makes up the contents. A name that ends in .pdf becomes a
   * short PDF with the name as its title, and any other name gets an SVG drawing, as 'Sala
   * pintada.svg' does. Files of one message need names of different lengths, because the storage
   * path is told apart by length: 'RG e CPF.pdf' has 12 characters and 'Comprovantes de renda.pdf'
   * has 25.
   */
  files?: string[];
  /**
   * Left out, the received copy counts as read. The copy in the sender's folder is stored as read
   * whatever stands here, so on an own line this matters only when the other party is a colleague
   * with a mailbox.
   */
  unread?: true;
  /** How many recipients have opened it. */
  seen?: number;
  /**
   * Becomes the status of the sent copy, which is 'sent' when this is left out. Each value is also
   * a key of the failures table in demo-mails.ts, where the error text comes from, so a new value
   * needs an entry there or its error stays empty. A failed message is still stored in the
   * sender's 'sent' folder.
   */
  failed?: 'failed_permanent' | 'failed_temporary';
}

/**
 * A conversation seen from one user's side. Keys stand in for records here, so the letters can be
 * written without knowing any database id. The writer takes out the user, the other party, the
 * deal, the home and the lines, and copies what remains, such as private and cc, to each message
 * of the talk.
 */
export interface Talk {
  /**
   * The uid of the mailbox's owner, which must belong to someone in demoPeople. The writer takes
   * the match for granted, and a talk with an unknown uid would fail at its first line, because
   * this user is either the sender or the receiver of every line.
   */
  user: string;
  /** A person of the story, a colleague's uid, or the name and address of a stranger. */
  with: string | [name: string, address: string];
  /**
   * Write it without "Re: ", which the writer puts before the subject of each message after the
   * first. The talk about the offer for Rua Cayowaá has four lines, so it gives one plain subject
   * and three with the prefix.
   */
  subject: string;
  /**
   * Key of a deal in the demo book. Its id goes on each message of the talk, and without a key the
   * id is null. Several talks may share a deal: 'andre-sumare' stands in a talk of Ana's and in
   * one of Thiago's.
   */
  deal?: string;
  /**
   * Key of a property in the demo book, stored as a list with that one id, or as an empty list
   * when it is left out. The prices in the text don't follow from this field; they come from the
   * key given to rent or sale, so change both together when a talk moves to another home.
   */
  home?: string;
  /**
   * Applies to the whole talk and to both copies of a message. In the talk about commissions,
   * Rafael's single line is stored in his 'sent' folder and in Ana's inbox, and both mails are
   * private.
   */
  private?: true;
  /**
   * Addresses that are only recorded on the messages. No mail is stored for them, even if one
   * belonged to a user, because the writer makes copies just for the sender and the receiver.
   */
  cc?: string[];
  /**
   * Where the received messages lie, which is 'INBOX' when this is left out. Own lines ignore it
   * and stay in 'sent'. In the archived talk about the deed, the two letters from Rogério are
   * archived and Ana's reply in between is not.
   */
  folder?: 'archived' | 'spam' | 'deleted';
  /**
   * The position in this list, not the time, decides which message opens the talk and which ones
   * are replies. Each message refers to all those before it, so keep the list in the order in
   * which the messages were written. An empty list stores nothing.
   */
  lines: Line[];
}

/**
 * Names and uids are paired by position, so add or remove them in both lists at the same place.
 * The const assertion keeps each uid as its literal type instead of a plain string. The same uids
 * serve as a talk's user and as its other party when colleagues write to each other.
 */
const [ana, bruno, leticia, rafael, thiago] = [
  'ana-martins',
  'bruno-nakamura',
  'leticia-prado',
  'rafael-antunes',
  'thiago-barreto',
] as const;
/**
 * Finds a home of the story by its key, and takes the first one if a key occurs twice. The key has
 * to exist: the letters call this while the module loads, so reading a price of an unknown home
 * would stop the import and not just spoil one letter.
 */
const home = (key: string): (typeof homes)[number] => homes.find((one) => one.key === key)!;
/**
 * Monthly rent as text for a letter, taken from the home so that the letter and the property name
 * the same amount. A home without a rent gives the text for 0, not an error, so use it only with
 * homes that have one.
 */
const rent = (key: string): string => reais(home(key).rent ?? 0);
/**
 * The asking price, by the same rule as rent: a home without a sale price would be quoted at 0.
 * Amounts typed straight into a letter, such as the offer of R$ 2.280.000,00, don't follow a
 * change of the home's price.
 */
const sale = (key: string): string => reais(home(key).sale ?? 0);

/** Conversations with the people of the story. */
export const talks: readonly Talk[] = [
  {
    user: ana,
    with: 'andre',
    subject: 'Proposta pela casa da Rua Cayowaá',
    deal: 'andre-sumare',
    home: 'sumare',
    lines: [
      {
        when: [6, '20:14'],
        text: 'Boa noite, Ana.\nConversamos em casa e queremos fazer uma proposta: R$ 2.280.000,00, com 40% de entrada e o resto financiado.\nO que você acha?',
      },
      {
        own: true,
        when: [5, '09:20'],
        seen: 3,
        text: `André, bom dia!\nÉ uma boa proposta. A casa está anunciada por ${sale('sumare')}, e a Ipê Amarelo já recusou duas menores. Vou apresentar hoje.`,
      },
      {
        own: true,
        when: [3, '16:45'],
        seen: 2,
        files: ['Carta de reserva.pdf'],
        text: 'A proprietária aceita conversar sobre esse valor e reservou a casa até a resposta do banco. A carta de reserva está em anexo.',
      },
      {
        when: 2.4,
        unread: true,
        text: 'Ana, o banco aprovou o crédito!\nFalta só a avaliação do imóvel, que eles querem fazer nesta semana. Você consegue abrir a casa na quinta de manhã?',
      },
    ],
  },
  {
    user: ana,
    with: 'ipe',
    subject: 'Casa da Rua Cayowaá: proposta recebida',
    home: 'sumare',
    lines: [
      {
        own: true,
        when: [5, '10:05'],
        seen: 4,
        text: 'Bom dia.\nRecebemos uma proposta de R$ 2.280.000,00, com 40% de entrada. O comprador tem o crédito pré-aprovado.',
      },
      {
        when: [4, '17:32'],
        text: 'Boa tarde, Ana.\nPodemos seguir com esse valor se a escritura sair em até 60 dias. Reserve a casa, por favor.',
      },
    ],
  },
  {
    user: ana,
    with: 'sabor',
    subject: 'Renovação da loja e mesas na calçada',
    home: 'vila-madalena',
    lines: [
      {
        when: [12, '11:02'],
        text: 'Olá, Ana!\nO movimento cresceu e queremos ficar por mais cinco anos. Também gostaríamos de pôr quatro mesas na calçada. A proprietária autoriza?',
      },
      {
        own: true,
        when: [11, '09:40'],
        seen: 1,
        text: `Que boa notícia!\nVou falar com a Ipê Amarelo. Hoje o aluguel é de ${rent('vila-madalena')}; eles devem pedir a correção pelo índice. Para as mesas, a prefeitura exige o termo de permissão de uso.`,
      },
      {
        when: 5.5,
        unread: true,
        files: ['Croqui das mesas.pdf'],
        text: 'Já demos entrada no termo. Segue o croqui que a prefeitura pediu.\nVocê já tem resposta sobre a renovação?',
      },
    ],
  },
  {
    user: ana,
    with: 'helena',
    subject: 'Procuro dois studios para alugar',
    lines: [
      {
        when: [9, '15:20'],
        text: 'Ana, querida, boa tarde.\nO dinheiro da cobertura está parado. Quero comprar mais dois studios como o da Aspicuelta. Prefiro perto do metrô, até 480 mil cada.',
      },
      {
        own: true,
        when: [8, '10:12'],
        seen: 2,
        text: 'Helena, boa ideia: os studios da região alugam em menos de um mês.\nSeparo três opções até sexta e passo o rendimento de cada uma.',
      },
      { when: 20, unread: true, text: 'Obrigada! Posso visitar na semana que vem, de preferência à tarde.' },
    ],
  },
  {
    user: ana,
    with: 'rogerio',
    subject: 'Escritura da cobertura',
    deal: 'rogerio-moema',
    home: 'moema',
    folder: 'archived',
    lines: [
      {
        when: [74, '09:15'],
        text: 'Ana, o cartório confirmou a assinatura para quinta, às 10h. Preciso levar algo além do RG e do comprovante?',
      },
      {
        own: true,
        when: [74, '09:50'],
        seen: 1,
        files: ['Minuta da escritura.pdf'],
        text: 'Só isso. A minuta final está em anexo; leia o item 4 com calma, é o da vaga extra.',
      },
      { when: [72, '12:40'], text: 'Assinado! Muito obrigado por tudo. A vista compensou cada visita.' },
    ],
  },
  {
    user: ana,
    with: 'chaves',
    subject: 'Orçamento: pintura do apartamento da Rua Capote Valente',
    home: 'pinheiros',
    lines: [
      {
        when: [2, '14:08'],
        files: ['Orçamento 2217.pdf'],
        text: 'Boa tarde!\nA pintura da sala e do corredor fica em R$ 1.480,00, com material. Terminamos em dois dias.',
      },
    ],
  },
  {
    user: ana,
    with: thiago,
    subject: 'Plantão de sábado',
    lines: [
      { when: [1, '17:55'], text: 'Ana, a Sofia pediu para trocar o plantão deste sábado comigo. Tudo bem para você?' },
      {
        own: true,
        when: [1, '18:20'],
        seen: 1,
        text: 'Tudo bem. Só avise o Bruno, que tem visita em Perdizes às 11h.',
      },
    ],
  },
  {
    user: ana,
    with: rafael,
    subject: 'Comissões do mês',
    private: true,
    lines: [
      {
        when: 7,
        unread: true,
        text: 'Ana, o relatório de comissões está pronto. São duas a pagar nos próximos dias, R$ 87.400,00 ao todo. Posso programar os pagamentos?',
      },
    ],
  },
  {
    user: ana,
    with: ['Renata Lobo', 'renata.lobo@vizinhanca.exemplo'],
    subject: 'Quanto vale o meu apartamento?',
    lines: [
      {
        when: 26,
        unread: true,
        text: 'Olá! Vi a placa de vocês na Rua Monte Alegre. Tenho um apartamento de dois dormitórios na mesma rua, no número 870, e penso em vender. Vocês fazem a avaliação?',
      },
    ],
  },
  {
    user: ana,
    with: ['Prêmio Corretor', 'resultado@sorteio-premiado.exemplo'],
    subject: 'Você ganhou! Confirme os seus dados',
    folder: 'spam',
    lines: [
      {
        when: [4, '03:12'],
        unread: true,
        text: 'Parabéns! O seu endereço foi sorteado. Responda com o CPF e a senha do banco para receber o prêmio.',
      },
    ],
  },
  {
    user: ana,
    with: ['Portal de Anúncios', 'novidades@portal.exemplo'],
    subject: 'Semana de destaques com 30% de desconto',
    folder: 'deleted',
    lines: [
      { when: [3, '08:00'], text: 'Os seus anúncios podem aparecer primeiro nesta semana. A oferta vale até domingo.' },
    ],
  },

  {
    user: bruno,
    with: 'beatriz',
    subject: 'Segunda visita em Perdizes',
    deal: 'beatriz-perdizes',
    home: 'perdizes',
    lines: [
      {
        own: true,
        when: [10, '18:10'],
        seen: 2,
        text: `Beatriz, obrigado pela visita de hoje!\nO apartamento está por ${sale('perdizes')}, mais ${reais(home('perdizes').condominium)} de condomínio. O FGTS pode entrar no pagamento; explico com calma quando você quiser.`,
      },
      {
        when: [2, '21:37'],
        text: 'Oi, Bruno! Adorei o apartamento. Meus pais chegam na sexta e querem conhecer. Meu pai é engenheiro e vai olhar as instalações, tá?',
      },
      {
        own: true,
        when: [1, '09:05'],
        seen: 1,
        text: 'Claro, ele é muito bem-vindo. Sábado às 11h fica bom? Levo a planta e o último laudo elétrico.',
      },
      { when: 1.2, unread: true, text: 'Sábado às 11h está ótimo. Até lá!' },
    ],
  },
  {
    user: bruno,
    with: 'tatiana',
    subject: 'Documentos para o studio da Rua Aspicuelta',
    deal: 'tatiana-aspicuelta',
    home: 'aspicuelta',
    lines: [
      {
        own: true,
        when: [7, '11:30'],
        seen: 3,
        text: `Tatiana, bom dia!\nA proprietária aceita o aluguel de ${rent('aspicuelta')}. Para o contrato preciso de RG, CPF e dos três últimos comprovantes de renda.`,
      },
      {
        when: [5, '08:48'],
        files: ['RG e CPF.pdf', 'Comprovantes de renda.pdf'],
        text: 'Bom dia, Bruno! Seguem os documentos. O comprovante deste mês só sai na sexta.',
      },
      {
        own: true,
        when: [4, '10:15'],
        seen: 1,
        text: 'Recebi, obrigado. Assim que o último chegar, mando o contrato para assinar.',
      },
    ],
  },
  {
    user: bruno,
    with: 'paulo',
    subject: 'Studio na Vila Madalena: ainda disponível?',
    deal: 'paulo-aspicuelta',
    home: 'aspicuelta',
    lines: [
      {
        when: [2, '12:20'],
        text: 'Olá! Vi o studio mobiliado no site. Moro em Campinas e começo a trabalhar em São Paulo no mês que vem. Ainda está disponível?',
      },
      {
        own: true,
        when: [2, '12:41'],
        seen: 2,
        text: 'Olá, Paulo! Está, sim, mas há outra pessoa interessada. Você consegue vir nesta semana? Também posso mostrar por vídeo.',
      },
      { when: [1, '19:02'], text: 'Consigo na quinta, depois das 14h. Pode ser?' },
    ],
  },
  {
    user: bruno,
    with: 'camila',
    subject: 'Apartamento de dois quartos em Pinheiros',
    lines: [
      {
        when: 4.1,
        unread: true,
        text: 'Boa tarde! Procuro dois quartos em Pinheiros, até R$ 5.000,00 com o condomínio. Tenho um gato. Vocês têm algo assim?',
      },
    ],
  },
  {
    user: bruno,
    with: 'otavio',
    subject: 'Valor do apartamento de Perdizes',
    home: 'perdizes',
    lines: [
      {
        when: [40, '16:30'],
        text: 'Bruno, se aparecer alguém com o dinheiro à vista, fecho por R$ 950 mil. Mas não anuncie esse valor.',
      },
      { own: true, when: [40, '17:02'], seen: 1, text: 'Combinado, Otávio. O anúncio continua como está.' },
    ],
  },
  {
    user: bruno,
    with: 'regina',
    subject: 'Dúvida sobre a fiança da minha filha',
    home: 'bela-vista',
    lines: [
      {
        when: [8, '13:55'],
        text: 'Boa tarde. Sou fiadora da Luiza no apartamento da Rua Itapeva. Recebi um aviso de atraso. Preciso fazer alguma coisa?',
      },
      {
        own: true,
        when: [8, '15:10'],
        seen: 2,
        text: 'Boa tarde, dona Regina. Por enquanto, não. A Luiza já combinou a data do pagamento com a Letícia, da locação.',
      },
    ],
  },
  {
    user: bruno,
    with: 'marina',
    subject: 'Fotos novas do apartamento',
    home: 'perdizes',
    lines: [
      {
        own: true,
        when: [14, '10:20'],
        seen: 0,
        failed: 'failed_temporary',
        text: 'Marina, bom dia! O fotógrafo pode ir na quarta de manhã. Alguém consegue abrir as cortinas antes?',
      },
    ],
  },
  {
    user: bruno,
    with: ana,
    subject: 'Casa da Rua Cayowaá: chave reserva',
    lines: [
      {
        own: true,
        when: [3, '17:20'],
        seen: 1,
        text: 'Ana, a chave reserva da casa ficou com o vigia. Busco amanhã cedo.',
      },
      { when: [3, '17:48'], text: 'Perfeito. O avaliador do banco deve ir nesta semana.' },
    ],
  },
  {
    user: bruno,
    with: ['Gustavo Peres', 'gustavo@antigo.invalid'],
    subject: 'Novidades em Pinheiros',
    lines: [
      {
        own: true,
        when: [6, '09:12'],
        failed: 'failed_permanent',
        text: 'Gustavo, chegaram dois apartamentos como o que você procurava no ano passado. Ainda tem interesse?',
      },
    ],
  },
  {
    user: bruno,
    with: ['Crédito Rápido', 'oferta@credito-facil.exemplo'],
    subject: 'Empréstimo aprovado sem consulta',
    folder: 'spam',
    lines: [
      {
        when: [5, '02:40'],
        unread: true,
        text: 'O seu crédito de R$ 80.000,00 já foi liberado. Clique e receba hoje.',
      },
    ],
  },

  {
    user: leticia,
    with: 'luiza',
    subject: 'Aluguel em atraso',
    home: 'bela-vista',
    lines: [
      {
        own: true,
        when: [9, '10:30'],
        seen: 2,
        text: `Luiza, bom dia.\nO boleto de ${rent('bela-vista')} do apartamento da Rua Itapeva ainda está em aberto. Aconteceu alguma coisa?`,
      },
      {
        when: [8, '12:18'],
        text: 'Oi, Letícia, desculpe! Troquei de emprego e o salário novo só cai na sexta. Posso pagar nesse dia?',
      },
      {
        own: true,
        when: [8, '13:40'],
        seen: 1,
        files: ['Segunda via do boleto.pdf'],
        text: 'Pode, sim. A segunda via já vem com a nova data.',
      },
    ],
  },
  {
    user: leticia,
    with: 'caio',
    subject: 'Posso pintar a sala?',
    home: 'pinheiros',
    lines: [
      { when: [34, '22:05'], text: 'Oi, Letícia! Queria pintar uma parede da sala de verde. Precisa de autorização?' },
      {
        own: true,
        when: [33, '11:25'],
        seen: 2,
        text: 'Oi, Caio! A Helena concorda, desde que a parede volte ao branco na saída. Guarde este e-mail como autorização.',
      },
      {
        when: 3.3,
        unread: true,
        files: ['Sala pintada.svg'],
        text: 'Ficou assim! Obrigado de novo.\nAproveitando: o interfone parou de funcionar. É com vocês ou com o condomínio?',
      },
    ],
  },
  {
    user: leticia,
    with: 'helena',
    subject: 'Repasse do aluguel de Pinheiros',
    home: 'pinheiros',
    lines: [
      {
        when: [22, '09:48'],
        text: 'Letícia, bom dia. Quero receber todos os repasses na mesma conta a partir deste mês. É possível?',
      },
      {
        own: true,
        when: [21, '10:02'],
        seen: 1,
        text: 'Bom dia, dona Helena! Já mudei no cadastro. O próximo repasse cai na conta principal.',
      },
    ],
  },
  {
    user: leticia,
    with: 'rogerio',
    subject: 'Reajuste do aluguel',
    home: 'paulista',
    lines: [
      {
        own: true,
        when: [2, '15:00'],
        seen: 1,
        text: `Rogério, boa tarde.\nO aluguel de ${rent('paulista')} será reajustado em 30 dias, como prevê o contrato. Mando o cálculo assim que o índice sair.`,
      },
      {
        when: 6.2,
        unread: true,
        text: 'Letícia, entendi. Como sou inquilino há dois anos e pago em dia, dá para negociar a metade do índice?',
      },
    ],
  },
  {
    user: leticia,
    with: 'chaves',
    subject: 'Vazamento consertado',
    home: 'pinheiros',
    folder: 'archived',
    lines: [
      {
        when: [60, '17:12'],
        files: ['Garantia do serviço.pdf'],
        text: 'Serviço terminado: trocamos o sifão e refizemos o rejunte da suíte. A garantia é de um ano.',
      },
    ],
  },
  {
    user: rafael,
    with: 'ipe',
    subject: 'Informe de rendimentos',
    lines: [
      {
        when: [5, '10:40'],
        text: 'Bom dia. O nosso contador pede o informe dos aluguéis da Alameda Santos e da Rua Harmonia. Vocês podem mandar?',
      },
      {
        own: true,
        when: [4, '11:15'],
        seen: 2,
        files: ['Informe de rendimentos.pdf'],
        text: 'Bom dia! Segue o informe com os dois imóveis.',
      },
    ],
  },
  {
    user: rafael,
    with: 'otavio',
    subject: 'Depósito menor neste mês',
    lines: [
      {
        when: 8.4,
        unread: true,
        text: 'Boa tarde. O repasse do apartamento da Bela Vista ainda não caiu. Houve algum problema com a inquilina?',
      },
    ],
  },
  {
    user: thiago,
    with: 'andre',
    subject: 'Matrícula atualizada',
    deal: 'andre-sumare',
    home: 'sumare',
    lines: [
      {
        own: true,
        when: [2, '11:50'],
        seen: 1,
        files: ['Matrícula do imóvel.pdf'],
        text: 'André, bom dia! A Ana me pediu para acompanhar a documentação. A matrícula está atualizada e sem ônus.',
      },
    ],
  },
  {
    user: ana,
    with: ['Construtora Horizonte', 'vendas@horizonte.exemplo'],
    subject: 'Tabela do Residencial Mirante',
    cc: ['plantao@horizonte.exemplo', 'diretoria@horizonte.exemplo'],
    lines: [
      {
        when: [2, '15:30'],
        text: 'Boa tarde, Ana!\nSegue a tabela deste mês. O plantão e a diretoria estão em cópia.',
        table: [
          ['Unidade', 'Área', 'Quartos', 'Vagas', 'Entrada', '36 mensais', '3 anuais', 'Chaves', 'Total'],
          ['101', '68 m²', '2', '1', reais(60_000), reais(2500), reais(20_000), reais(290_000), reais(500_000)],
          ['504', '92 m²', '3', '2', reais(90_000), reais(3500), reais(30_000), reais(414_000), reais(720_000)],
        ],
        files: ['Tabela Mirante.pdf'],
      },
    ],
  },
];

/** Conversations for deals that aren't part of the story. */
export const exchanges: readonly { subject: string; own: string; answer: string }[] = [
  {
    subject: 'Imóveis com o seu perfil',
    own: 'Separei algumas opções com o que você pediu. Quer visitar alguma nesta semana?',
    answer: 'Gostei da segunda. Consigo visitar na terça, depois das 17h.',
  },
  {
    subject: 'Sobre a visita',
    own: 'Obrigado pela visita! O que você achou do imóvel? Se não for este, me conte o que faltou.',
    answer: 'Gostei da localização, mas a cozinha é pequena. Tem algo com a mesma metragem e mais luz?',
  },
  {
    subject: 'Próximos passos da proposta',
    own: 'A proposta foi apresentada ao proprietário. Enquanto ele responde, vamos adiantando os documentos?',
    answer: 'Vamos, sim. Quais são os documentos? E por quanto tempo vale a proposta?',
  },
  {
    subject: 'Custos da compra',
    own: 'Fiz as contas que você pediu: ITBI, escritura e registro somam perto de 5% do valor do imóvel.',
    answer: 'Obrigado! Não sabia do registro. Dá para incluir no financiamento?',
  },
  {
    subject: 'Condomínio e IPTU',
    own: 'Confirmei com a administradora: o condomínio inclui água e gás, e o IPTU está em dia.',
    answer: 'Ótimo, era o que faltava para decidir. Falo com a família e respondo até amanhã.',
  },
];

/** Conversations of the second agency. */
export const customerTalks: readonly Talk[] = [
  {
    user: ana,
    with: 'gonzaga',
    subject: 'Renovação do contrato de administração',
    lines: [
      {
        when: [3, '10:20'],
        text: 'Bom dia, Ana.\nO conselho aprovou a renovação por mais dois anos. Podem mandar a minuta?',
      },
      {
        own: true,
        when: [2, '09:30'],
        seen: 1,
        text: 'Bom dia! Fico feliz. A minuta segue até sexta, com o mesmo valor mensal.',
      },
    ],
  },
  {
    user: ana,
    with: 'embare',
    subject: 'Troca do porteiro da noite',
    lines: [
      {
        when: 5.2,
        unread: true,
        text: 'Boa tarde. Os moradores pedem de volta o porteiro anterior. É possível a partir do mês que vem?',
      },
    ],
  },
];
