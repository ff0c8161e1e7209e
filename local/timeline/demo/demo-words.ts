/** Notes of brokers about customers. */
export const notes: readonly string[] = [
  'Prefere andar alto e sol da manhã.',
  'Só pode visitar depois das 18h ou aos sábados.',
  'O banco já aprovou o crédito. Falta vender o carro para a entrada.',
  'Gostou do bairro, achou a cozinha pequena.<br>Mostrar opções com varanda.',
  'Tem dois cachorros: confirmar as regras do condomínio antes de marcar a visita.',
  'Pediu para ligar na semana que vem. Está viajando.',
  'Quer uma vaga a mais. Aceita pagar um pouco acima do que disse.',
  'Compara com um apartamento direto com o proprietário. Mandar o custo total por mês.',
  'Decide com a mãe, que mora no interior. Fazer uma visita por vídeo.',
  'Ficou com dúvidas sobre o IPTU. Enviei o carnê.',
  'Aceita fiador ou seguro-fiança.',
];

/** WhatsApp messages. "{name}" is the recipient. */
export const messages: readonly string[] = [
  'Olá, {name}! Separei três imóveis com o que você pediu. Posso mandar as fotos?',
  'Bom dia, {name}! Tudo certo para a visita de amanhã?',
  '{name}, o proprietário aceitou conversar sobre o valor. Me liga quando puder?',
  'Oi, {name}! Chegou um imóvel novo na região que você procura.',
  'Boa tarde, {name}. Segue a lista de documentos para a proposta: RG, CPF e os três últimos holerites.',
  '{name}, obrigado pela visita de hoje! O que achou?',
];

/** Messages of leads on the agency's site. */
export const leadMessages: readonly string[] = [
  'Olá, tenho interesse neste imóvel. Ainda está disponível?',
  'Gostaria de agendar uma visita no sábado de manhã.',
  'Aceita animais de estimação? E qual é o valor do condomínio?',
  'Podem me mandar mais fotos da cozinha e da vista?',
  'Tem vaga de garagem? Trabalho perto e quero me mudar no mês que vem.',
];

/**
 * Ties a note to one record, one author and one age, unlike the bare strings in `notes`. Notes
 * about the same contact can thus tell a short story: 'andre' has one from 19 days ago and one
 * from 3 days ago, both with the deal 'andre-sumare'.
 */
interface StoryNote {
  /**
   * The kind tells where the key belongs: 'andre' is a contact, 'sumare' a property. The key is a
   * plain string to the compiler, so a misspelled one passes the type check.
   */
  about: [kind: 'contact' | 'property', key: string];
  by: string;
  /** Days ago. */
  days: number;
  text: string;
  /**
   * The deal's key joins the keys of the contact and the property, as in 'tatiana-aspicuelta' and
   * 'paulo-aspicuelta', two deals about one property. Left out if the note isn't about a deal.
   */
  deal?: string;
}

/**
 * These uids also appear as literals elsewhere, for example 'ana-martins' and 'bruno-nakamura' in
 * restoring.test.ts, so a change here has to be made there too.
 */
const ana = 'ana-martins';
const bruno = 'bruno-nakamura';
const leticia = 'leticia-prado';

/**
 * Grouped by record, with the oldest note of a record first, so `days` falls within a group: 96,
 * then 21 for 'helena'. Ages are relative, so the notes don't grow old with the calendar.
 */
export const storyNotes: readonly StoryNote[] = [
  {
    about: ['contact', 'andre'],
    by: ana,
    days: 19,
    text: 'Vieram com os dois filhos. O quintal decidiu a visita.',
    deal: 'andre-sumare',
  },
  {
    about: ['contact', 'andre'],
    by: ana,
    days: 3,
    text: 'Reserva feita até a resposta do banco.<br>@user:thiago-barreto, acompanha a matrícula comigo?',
    deal: 'andre-sumare',
  },
  {
    about: ['contact', 'beatriz'],
    by: bruno,
    days: 10,
    text: 'Primeira compra. Explicar o FGTS com calma.',
    deal: 'beatriz-perdizes',
  },
  {
    about: ['contact', 'beatriz'],
    by: bruno,
    days: 2,
    text: 'Quer voltar com os pais. O pai é engenheiro e vai olhar as instalações.',
    deal: 'beatriz-perdizes',
  },
  {
    about: ['contact', 'tatiana'],
    by: bruno,
    days: 28,
    text: 'Achou Perdizes longe do trabalho. Agora procura um studio na Vila Madalena.',
    deal: 'tatiana-aspicuelta',
  },
  {
    about: ['contact', 'tatiana'],
    by: bruno,
    days: 4,
    text: 'Falta o comprovante de renda do último mês.',
    deal: 'tatiana-aspicuelta',
  },
  {
    about: ['contact', 'paulo'],
    by: bruno,
    days: 1,
    text: 'Respondeu rápido. Mora em Campinas e só vem na quinta-feira.',
    deal: 'paulo-aspicuelta',
  },
  {
    about: ['contact', 'helena'],
    by: ana,
    days: 96,
    text: 'Vendeu a cobertura e quer investir em dois studios para alugar.',
  },
  {
    about: ['contact', 'helena'],
    by: leticia,
    days: 21,
    text: 'Prefere receber os repasses numa conta só.<br>@user:rafael-antunes, já mudei no cadastro.',
  },
  {
    about: ['contact', 'otavio'],
    by: bruno,
    days: 40,
    text: 'Aceita baixar o apartamento de Perdizes até R$ 950 mil, se for à vista.',
  },
  { about: ['contact', 'ipe'], by: ana, days: 15, text: 'Falar sempre com o Rogério, que decide pela empresa.' },
  {
    about: ['contact', 'luiza'],
    by: leticia,
    days: 8,
    text: 'Trocou de emprego e pediu para pagar o boleto atrasado na sexta-feira.',
  },
  {
    about: ['contact', 'caio'],
    by: leticia,
    days: 33,
    text: 'Pergunta se pode pintar a sala. A proprietária concorda, se voltar ao branco na saída.',
  },
  {
    about: ['contact', 'sabor'],
    by: ana,
    days: 12,
    text: 'Querem renovar por mais cinco anos e pôr mesas na calçada.',
  },
  {
    about: ['property', 'sumare'],
    by: ana,
    days: 25,
    text: 'O valor baixou para R$ 2.350.000 depois de três visitas sem proposta.',
  },
  { about: ['property', 'perdizes'], by: bruno, days: 17, text: 'As chaves estão na portaria, com o seu Antônio.' },
  { about: ['property', 'aspicuelta'], by: bruno, days: 6, text: 'Trocar as fotos: as da varanda ficaram escuras.' },
  {
    about: ['property', 'pinheiros'],
    by: leticia,
    days: 60,
    text: 'Vazamento no banheiro da suíte consertado. A garantia do serviço é de um ano.',
  },
];
