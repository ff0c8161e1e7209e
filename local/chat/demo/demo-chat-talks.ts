/*
 * Holds the script of the demo chats between colleagues as plain data, without ids or absolute
 * dates. The writer of the demo chats turns each line into a message, and works out the room from
 * the senders and the unseen marks from the count at the end of a talk. One long talk is filled
 * with generated routine messages, so that it spans more than a page.
 */
import type { ChatMessage } from '#chat/chat-message';
import type { When } from '#local/mail/office-hours';

/** The attachment of a message: a property or person of the demo story, a request for a person, or a file. */
type Carried = { home: string } | { person: string } | { request: string } | Attached;
/**
 * Only the title is given here. The content of the file is made when the message is written, and a
 * document's title should end in .pdf, because that ending is cut off for the heading inside the
 * file.
 */
export type Attached = { document: string } | { picture: string };

/** `seen` is set when the room is written. */
export type Said = Omit<ChatMessage, 'seen'>;

/**
 * One message of a talk. Lines are resolved against the demo book only when they are written, so
 * they can name records that don't exist yet when this module loads.
 */
export interface ChatLine {
  /**
   * The uid of the sender. It becomes userFrom, and attached files are stored under it.
   */
  from: string;
  /**
   * Larger numbers lie further back: day 12 comes before day 10, and a bare 3.1 before 3.
   */
  when: When;
  /**
   * A single space if the attachment stands alone.
   */
  text: string;
  /**
   * The key decides the type of the message. A home, person or request is looked up by its name in
   * the demo book.
   */
  with?: Carried;
}

/**
 * The members aren't listed: they are the senders found in the lines. So exactly two people must
 * write in a talk, each at least once. A pair may have only one talk, because a second would get
 * the same room key and replace the room's document.
 */
export interface ChatTalk {
  /**
   * The oldest comes first. The last line becomes the preview of the room, and its sender is the
   * one whose messages are unseen.
   */
  lines: ChatLine[];
  /** How many of the last messages are unseen. */
  unseen?: number;
}

const [ana, bruno, leticia, rafael, sofia, thiago] = [
  'ana-martins',
  'bruno-nakamura',
  'leticia-prado',
  'rafael-antunes',
  'sofia-camargo',
  'thiago-barreto',
] as const;

/**
 * Each pair is a message from Rafael and Ana's answer to it.
 */
const ROUTINE = [
  ['Extrato de ontem conciliado, sem diferenças.', 'Ótimo, obrigada.'],
  ['Os boletos da semana já foram enviados.', 'Perfeito 👍'],
  ['Entrou um Pix sem identificação. Você sabe de quem é?', 'Deve ser a Luiza. Confirma com a Letícia?'],
  ['A nota da taxa de administração foi emitida.', 'Manda uma cópia para a contabilidade, por favor.'],
  ['Posso pagar o chaveiro hoje?', 'Pode, já conferi o serviço.'],
  ['O condomínio da sala da Paulista veio mais alto.', 'É o rateio do elevador. Fica com o proprietário.'],
  ['Fechei o caixa do dia.', 'Obrigada, Rafael. Bom descanso!'],
] as const;

/** Two months of messages: more than one page. */
const routine = Array.from({ length: 60 }, (_, i): ChatLine[] => {
  // The seven pairs repeat in turn, so day 8 starts again with the first. The remainder stays
  // within the list.
  const [said, answer] = ROUTINE[i % ROUTINE.length]!;
  // As 5 and 8 share no factor, eight days in a row get eight different hours from 10 to 17: 10,
  // 15, 12, 17, 14, 11, 16, 13. The minutes run from 10 to 29 for the message and from 32 to 56
  // for the answer, so the answer follows within the same hour. The days run from 61 down to 2,
  // which fits between the opening line on day 62 and the closing ones on day 1.
  const hour = 10 + ((i * 5) % 8);
  return [
    { from: rafael, when: [61 - i, `${hour}:${10 + (i % 20)}`], text: said },
    { from: ana, when: [61 - i, `${hour}:${32 + (i % 25)}`], text: answer },
  ];
}).flat();

/** Chats between colleagues. */
export const talks: readonly ChatTalk[] = [
  {
    unseen: 2,
    lines: [
      { from: bruno, when: [12, '09:14'], text: 'Bom dia, Ana! Peguei a Beatriz como cliente, primeira compra.' },
      { from: ana, when: [12, '09:20'], text: 'Boa! Mostra Perdizes, combina com o que ela pediu.' },
      { from: ana, when: [12, '09:21'], text: ' ', with: { home: 'perdizes' } },
      { from: bruno, when: [10, '18:02'], text: 'Ela adorou. Quer voltar com os pais.' },
      { from: ana, when: [10, '18:05'], text: 'Sabia 😄' },
      {
        from: ana,
        when: [3, '17:22'],
        text: 'A casa da Cayowaá está reservada para o André. Você pode pegar a chave reserva com o vigia?',
      },
      { from: bruno, when: [3, '17:40'], text: 'Pego amanhã cedo.' },
      {
        from: bruno,
        when: [2, '08:35'],
        text: 'Chave na mão. Aproveitei e tirei uma foto da sala com a luz da manhã.',
        with: { picture: 'Sala da Cayowaá.svg' },
      },
      { from: ana, when: [2, '08:41'], text: 'Ficou linda! Vai para o anúncio dos próximos.' },
      { from: bruno, when: 3.1, text: 'Ana, o Otávio aceita 950 à vista em Perdizes. Conto isso para a Beatriz?' },
      { from: bruno, when: 3, text: 'Ela vai financiar uma parte, mas o pai talvez ajude.' },
    ],
  },
  {
    unseen: 1,
    lines: [
      { from: leticia, when: [9, '10:44'], text: 'Ana, a Luiza da Itapeva atrasou. Posso dar uma semana?' },
      { from: ana, when: [9, '11:02'], text: 'Pode. É a primeira vez, né?' },
      { from: leticia, when: [9, '11:03'], text: 'É, sim. Trocou de emprego.' },
      {
        from: ana,
        when: [2, '14:20'],
        text: 'Chegou o orçamento da pintura da Capote Valente. Você aprova?',
        with: { document: 'Orçamento 2217.pdf' },
      },
      { from: leticia, when: [2, '14:32'], text: 'Está dentro do combinado com a Helena. Aprovado!' },
      { from: leticia, when: 5, text: 'O Rogério quer negociar o reajuste. Você conversa com ele ou converso eu?' },
    ],
  },
  {
    lines: [
      { from: thiago, when: [6, '15:10'], text: 'Consegue passar os números de vendas do mês até sexta?' },
      { from: ana, when: [6, '15:31'], text: 'Consigo. Mando depois do almoço.' },
      { from: ana, when: [5, '13:48'], text: 'Segue.', with: { document: 'Vendas do mês.pdf' } },
      { from: thiago, when: [5, '13:59'], text: 'Perfeito, obrigado!' },
    ],
  },
  {
    lines: [
      { from: ana, when: [62, '09:00'], text: 'Rafael, vamos tratar do caixa por aqui, que fica tudo registrado.' },
      ...routine,
      { from: rafael, when: [1, '16:25'], text: 'Ana, preciso da sua aprovação para os repasses de amanhã.' },
      { from: ana, when: [1, '16:40'], text: 'Aprovados. Obrigada por avisar.' },
    ],
  },
  {
    unseen: 1,
    lines: [
      {
        from: leticia,
        when: [8, '15:02'],
        text: 'Bruno, a dona Regina ligou preocupada com a fiança. Pode responder para ela?',
      },
      { from: bruno, when: [8, '15:12'], text: 'Acabei de escrever. Ficou tranquila.' },
      { from: leticia, when: 2.2, text: 'A Tatiana já mandou o último comprovante? O contrato do studio está pronto.' },
    ],
  },
  {
    unseen: 1,
    lines: [
      {
        from: sofia,
        when: [1, '10:08'],
        text: 'Oi, Bruno! Entrou uma moça procurando dois quartos em Pinheiros, mas estou sem tempo nesta semana. Quer ficar com ela?',
      },
      { from: sofia, when: [1, '10:09'], text: ' ', with: { person: 'camila' } },
      { from: bruno, when: [1, '10:30'], text: 'Quero, sim! Te devo um café.' },
      { from: sofia, when: 1.5, text: 'Dois 😄 Ela tem um gato, lembra de ver o condomínio.' },
    ],
  },
  {
    unseen: 1,
    lines: [
      { from: ana, when: [7, '11:15'], text: 'Sofia, como foi o plantão?' },
      { from: sofia, when: [7, '11:31'], text: 'Movimentado! Duas visitas marcadas.' },
      {
        from: sofia,
        when: 6,
        text: 'A Helena ligou querendo avaliar outro imóvel. Posso atender junto com você?',
        with: { request: 'helena' },
      },
    ],
  },
  {
    lines: [
      { from: thiago, when: [4, '09:00'], text: 'Time, sábado o plantão é da Sofia e do Bruno.' },
      { from: bruno, when: [4, '09:06'], text: 'Anotado. Tenho visita em Perdizes às 11h.' },
    ],
  },
];
