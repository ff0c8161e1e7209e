/*
 * Builds the product's templates in Portuguese, once, when the module loads. Small helpers turn
 * short texts into HTML paragraphs, numbered clauses or plain text, and `defaultTemplates`
 * collects the results with the settings of each template. Fields such as `{{cliente.nome}}` sit
 * in ordinary quoted strings, so they stay in the bodies as text to be filled later. The English
 * texts import the same helpers and pair up by `key`, so a change to the markup here changes both
 * languages.
 */
import type { TextTemplateGroup } from '#mail/text-template';
import { agreementTemplates } from './agreement-templates.ts';

/**
 * Settings that don't depend on the language, such as the group and `send_email`, are given only
 * in `defaultTemplates`. The English texts pick just `title` and `body` from this type.
 */
export interface DefaultTemplate {
  /**
   * Joins a template to its English text, so a rename has to happen in both places. The lease
   * agreements take theirs from `agreementTemplates`, the others write it out, as in
   * 'visita-confirmada'.
   */
  key: string;
  /**
   * Goes with the format of the body: the 'whatsapp' templates are built with `plain`, the 'ai'
   * ones are bare instructions, and the other groups hold HTML.
   */
  group_name: TextTemplateGroup;
  title: string;
  /**
   * May hold fields in double braces. One written inside a template literal needs no escape, since
   * only `${` starts an interpolation.
   */
  body: string;
  /**
   * Set on the 'system' templates and left out elsewhere, so a reader of this list meets
   * `undefined` rather than `false`.
   */
  send_email?: boolean;
  /** Only for agencies that have properties. */
  ofHomes?: true;
}

/**
 * Gives one paragraph per text with nothing between them: `lines('a', 'b')` is `<p>a</p><p>b</p>`.
 * The texts go in unescaped, which is what lets `{{corretor.nome}}<br>{{corretor.telefone}}` break
 * its line, so a literal `<` or `&` has to be written as an entity.
 */
export const lines = (...texts: string[]): string => texts.map((text) => `<p>${text}</p>`).join('');
/**
 * Leaves a blank line between texts and adds no tags, for messages where HTML would show up as
 * typed. Asterisks, as in `*Endereço:*`, are WhatsApp's own mark for bold.
 */
export const plain = (...texts: string[]): string => texts.join('\n\n');

/**
 * Numbers come from the position, so the first pair in a contract gives `<p><b>1. Prazo.</b> A
 * locação é feita…</p>`. Adding or moving a clause renumbers those after it, so no text should
 * refer to a clause by number. The full stop after the title is added here; titles are passed
 * without one.
 */
export const clauses = (...texts: [title: string, text: string][]): string =>
  texts.map(([title, text], i) => `<p><b>${i + 1}. ${title}.</b> ${text}</p>`).join('');

/**
 * The three contracts differ only in these arguments. `kind` ends the heading, so it is in lower
 * case. `use` is only the text of clause 5, whose title is fixed, while `guarantee` brings both
 * title and text for clause 6.
 */
function agreement(kind: string, use: string, guarantee: [string, string]): string {
  // The sentences are cut to fit field values that are whole phrases with their own preposition.
  // With a term of "por 3 anos, de 01/03/2026 a 28/02/2029", the first clause reads "A locação é
  // feita por 3 anos, de 01/03/2026 a 28/02/2029." A preposition written before the field would
  // appear twice.
  return (
    `<h2>Contrato de locação ${kind}</h2>` +
    lines(
      '{{locacao.partes}}',
      'Imóvel: {{imovel.tipo}} em {{imovel.endereco}}, {{imovel.bairro}}, {{imovel.cidade}}.',
    ) +
    clauses(
      ['Prazo', 'A locação é feita {{locacao.prazo}}.'],
      ['Aluguel', 'O aluguel é {{locacao.pagamento}}.'],
      // By law, landlords pay the IPTU unless the contract says otherwise.
      ['Encargos', 'Quem aluga o imóvel paga também o consumo, o condomínio e o IPTU, salvo o que o preço já inclui.'],
      ['Atraso', 'Pagamentos em atraso são cobrados {{locacao.atraso}}.'],
      ['Uso', use],
      guarantee,
      [
        'Vistoria',
        'O laudo de vistoria faz parte deste contrato. Na saída, o imóvel volta ao estado descrito nele, salvo o desgaste do uso.',
      ],
      ['Foro', 'As partes elegem o foro de {{imovel.cidade}}.'],
    ) +
    lines(
      '{{imovel.cidade}}, {{hoje}}.',
      '{{imobiliaria.razao_social}}, {{imobiliaria.documento}}, administra esta locação.',
    )
  );
}

/**
 * The text of clause 5 in both residential contracts, with and without a guarantor. It has to be
 * set before `defaultTemplates`, which reads it while the module loads.
 */
const HOME =
  'O imóvel serve apenas de moradia a quem o aluga e à sua família. Sublocar ou emprestar depende de acordo por escrito.';
/**
 * Takes the place of `HOME` in the commercial contract, and says nothing about subletting.
 */
const SHOP = 'O imóvel serve apenas à atividade comercial de quem o aluga, que responde pelas licenças dela.';
/**
 * The field becomes the guarantee of the lease, as in "A locação é feita com caução de R$
 * 9.000,00." A lease without a guarantee type also gets a phrase, so the sentence still ends well.
 * The tuple type is needed: a plain array literal would be inferred as `string[]`, which
 * `agreement` doesn't accept.
 */
const AS_AGREED: [string, string] = ['Garantia', 'A locação é feita {{locacao.garantia}}.'];
/**
 * Names the guarantors in place of `{{locacao.garantia}}`, so this contract doesn't follow the
 * guarantee type recorded in the lease. Only the residential contract with a guarantor uses it.
 */
const GUARANTOR: [string, string] = [
  'Garantia',
  'A fiança é prestada por {{locacao.fiadores}}. Quem a presta assina este contrato e responde por todas as obrigações até a entrega das chaves.',
];

/** The product's templates. Agencies can change them, and restore these defaults. */
export const defaultTemplates: readonly DefaultTemplate[] = [
  {
    key: 'visita-confirmada',
    ofHomes: true,
    group_name: 'system',
    title: 'Sua visita está marcada',
    body: lines(
      'Olá, {{cliente.primeiro_nome}}!',
      'Esperamos você em {{visita.data}}, às {{visita.hora}}: {{visita.endereco}}.',
      '{{imobiliaria.nome}}<br>{{imobiliaria.telefone}}',
    ),
    send_email: true,
  },
  {
    key: 'fatura-disponivel',
    group_name: 'system',
    title: 'Sua fatura está disponível',
    body: lines(
      'Olá, {{cliente.primeiro_nome}}!',
      'A fatura de {{fatura.valor}} vence em {{fatura.vencimento}}. Você pode pagar por aqui: {{fatura.endereco}}',
      '{{imobiliaria.nome}}',
    ),
    send_email: true,
  },
  {
    key: 'fatura-em-atraso',
    group_name: 'system',
    title: 'Ainda não recebemos o seu pagamento',
    body: lines(
      'Olá, {{cliente.primeiro_nome}}!',
      'A fatura de {{fatura.valor}} venceu em {{fatura.vencimento}}. Se você já pagou, desconsidere este aviso.',
      'Ficou com dúvidas? Ligue para {{imobiliaria.telefone}}.',
    ),
    send_email: true,
  },
  {
    key: 'apresentacao-imovel',
    ofHomes: true,
    group_name: 'emails',
    title: 'Um imóvel para você',
    body: lines(
      'Olá, {{cliente.primeiro_nome}}!',
      'Encontrei um imóvel com o que você procura: {{imovel.tipo}} em {{imovel.bairro}}, {{imovel.cidade}}.',
      'Quer visitar nesta semana? Responda com o melhor dia e horário.',
      '{{corretor.nome}}<br>{{corretor.telefone}}',
    ),
  },
  {
    key: 'retorno-visita',
    ofHomes: true,
    group_name: 'emails',
    title: 'O que você achou da visita?',
    body: lines(
      'Olá, {{cliente.primeiro_nome}}!',
      'Obrigado pela visita de hoje. O imóvel combina com o que você procura?',
      'Se não for este, conte o que faltou: assim eu separo opções melhores.',
      '{{corretor.nome}}',
    ),
  },
  {
    key: 'documentos-proposta',
    group_name: 'emails',
    title: 'Documentos para a sua proposta',
    body:
      lines('Olá, {{cliente.primeiro_nome}}!', 'Para seguir com a proposta, preciso de:') +
      '<ul><li>RG e CPF</li><li>Comprovante de endereço</li><li>Três últimos comprovantes de renda</li></ul>' +
      lines('Pode responder a este e-mail com os arquivos.', '{{corretor.nome}}'),
  },
  {
    key: 'whatsapp-visita',
    ofHomes: true,
    group_name: 'whatsapp',
    title: 'Lembrete de visita',
    body: plain(
      'Olá, {{cliente.primeiro_nome}}! Tudo certo para a nossa visita em {{visita.data}}, às {{visita.hora}}?',
      '*Endereço:* {{visita.endereco}}',
    ),
  },
  {
    key: 'whatsapp-imoveis',
    ofHomes: true,
    group_name: 'whatsapp',
    title: 'Imóveis selecionados',
    body: plain(
      'Olá, {{cliente.primeiro_nome}}! Separei estes imóveis para você:',
      '{{imoveis.lista}}',
      'Qual deles você gostaria de visitar?',
    ),
  },
  {
    key: 'whatsapp-documento-solicitado',
    group_name: 'whatsapp',
    title: 'Documento solicitado',
    body: plain(
      'Olá, {{cliente.primeiro_nome}}! Preciso de um documento seu: *{{documento.nome}}*.',
      'Pode me mandar uma foto ou o arquivo por aqui.',
    ),
  },
  {
    key: 'whatsapp-locacao-online',
    ofHomes: true,
    group_name: 'whatsapp',
    title: 'Imóvel liberado para locação online',
    body: plain(
      'Olá, {{cliente.primeiro_nome}}! O imóvel em *{{imovel.bairro}}* está liberado para você alugar pela internet.',
      'Valor: {{imovel.valor_aluguel}} por mês.',
    ),
  },
  {
    key: 'ia-descricao',
    group_name: 'ai',
    title: 'Descrição completa',
    body: 'Descreva o imóvel em três parágrafos curtos: o que se vê ao entrar, os quartos, e o que há por perto. Escreva em português simples, sem exageros e sem pontos de exclamação.',
  },
  {
    key: 'ia-titulo-site',
    group_name: 'ai',
    title: 'Título para o site',
    body: 'Escreva um título de até 60 letras com o tipo do imóvel, os quartos e o bairro.',
  },
  {
    key: 'ia-descricao-site',
    group_name: 'ai',
    title: 'Resumo para buscadores',
    body: 'Resuma o imóvel em até 130 letras para quem procura na internet. Diga o bairro e o maior atrativo.',
  },
  {
    key: 'contato-aniversario',
    group_name: 'contact',
    title: 'Feliz aniversário',
    body: lines(
      'Feliz aniversário, {{cliente.primeiro_nome}}!',
      'Toda a equipe da {{imobiliaria.nome}} deseja um ótimo ano para você.',
    ),
  },
  {
    key: 'negocio-proposta-aceita',
    ofHomes: true,
    group_name: 'deal',
    title: 'Sua proposta foi aceita',
    body: lines(
      'Olá, {{cliente.primeiro_nome}}!',
      'Boa notícia: a proposta de {{negocio.proposta}} foi aceita. O próximo passo é reservar o imóvel enquanto preparamos o contrato.',
      '{{corretor.nome}}',
    ),
  },
  {
    key: 'imovel-atualizacao-proprietario',
    group_name: 'property',
    title: 'Como está o seu imóvel?',
    body: lines(
      'Olá, {{proprietario.nome}}!',
      'O seu imóvel em {{imovel.endereco}} continua anunciado por {{imovel.valores}}. Houve alguma mudança?',
      '{{corretor.nome}}',
    ),
  },
  {
    key: 'locacao-boas-vindas',
    group_name: 'lease',
    title: 'Boas-vindas ao novo endereço',
    body: lines(
      'Olá, {{cliente.primeiro_nome}}!',
      'A sua locação {{locacao.codigo}} começou em {{locacao.inicio}}. O aluguel de {{locacao.aluguel}} vence no dia {{locacao.vencimento}} de cada mês.',
      'Para consertos, fale com {{imobiliaria.telefone}}.',
    ),
  },
  {
    key: 'locacao-reajuste',
    group_name: 'lease',
    title: 'Reajuste do aluguel',
    body: lines(
      'Olá, {{cliente.primeiro_nome}}!',
      'A partir de {{locacao.reajuste}}, o aluguel de {{imovel.endereco}} passa a {{locacao.novo_aluguel}}, como prevê o contrato.',
      '{{imobiliaria.nome}}',
    ),
  },
  {
    key: 'contrato-renovacao',
    group_name: 'contract',
    title: 'Renovação do contrato',
    body: lines(
      'Olá, {{cliente.nome}}!',
      'O contrato {{contrato.codigo}}, de {{contrato.valor}}, está perto do fim. Podemos conversar sobre a renovação?',
      '{{imobiliaria.nome}}',
    ),
  },
  {
    key: 'fatura-instrucoes',
    group_name: 'invoice',
    title: 'Instruções do boleto',
    body: lines(
      'Após {{fatura.vencimento}}, cobrar multa e juros conforme o contrato.',
      'Em caso de dúvida, fale com {{imobiliaria.nome}}: {{imobiliaria.telefone}}.',
    ),
  },
  {
    key: agreementTemplates.residential,
    group_name: 'digital_real_estate',
    title: 'Contrato de locação residencial',
    body: agreement('residencial', HOME, AS_AGREED),
  },
  {
    key: agreementTemplates.residential_guarantor,
    group_name: 'digital_real_estate',
    title: 'Contrato de locação residencial com fiador',
    body: agreement('residencial', HOME, GUARANTOR),
  },
  {
    key: agreementTemplates.commercial,
    group_name: 'digital_real_estate',
    title: 'Contrato de locação comercial',
    body: agreement('comercial', SHOP, AS_AGREED),
  },
];
