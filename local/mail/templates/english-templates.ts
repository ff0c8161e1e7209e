/*
 * Holds the English title and body for each key of `defaultTemplates`, built with the same helpers
 * so that both languages share their markup. The group, `send_email` and `ofHomes` aren't repeated
 * here; they come from the Portuguese entry with the same key. Because the record is typed by
 * `string`, the compiler doesn't notice a template that was added there and forgotten here:
 * looking it up would give `undefined`. The fields keep their Portuguese names, as in
 * `{{cliente.primeiro_nome}}`, and only the text around them is translated.
 */
import { agreementTemplates } from './agreement-templates.ts';
import { clauses, type DefaultTemplate, lines, plain } from './default-templates.ts';

/**
 * Keeps the eight clauses of the Portuguese contract in the same order, so that clause 6 is the
 * guarantee in both. A change to what the parties owe has to be made in both functions. Here
 * `kind` opens the heading and needs its capital: 'Residential' gives `<h2>Residential lease
 * agreement</h2>`.
 */
function agreement(kind: string, use: string, guarantee: [string, string]): string {
  // Each sentence has to read well with every phrase its field can hold. `{{locacao.pagamento}}`
  // has one wording for monthly rent, with the due day and the readjustment, and another for a
  // holiday stay, which has a single price. `{{locacao.atraso}}` lists the fine, the interest or
  // both, or says that neither is charged. That is why the text around these fields is short and
  // names no amount, day or percentage.
  return (
    `<h2>${kind} lease agreement</h2>` +
    lines(
      '{{locacao.partes}}',
      'Property: {{imovel.tipo}} at {{imovel.endereco}}, {{imovel.bairro}}, {{imovel.cidade}}.',
    ) +
    clauses(
      ['Term', 'The lease runs {{locacao.prazo}}.'],
      ['Rent', 'The rent is {{locacao.pagamento}}.'],
      [
        'Charges',
        'The tenant also pays the utilities, the condominium fee and the property tax (IPTU), unless the price includes them.',
      ],
      ['Late payment', 'Late payments are charged {{locacao.atraso}}.'],
      ['Use', use],
      guarantee,
      [
        'Inspection',
        'The inspection report is part of this agreement. On moving out, the property is returned as described there, apart from normal wear.',
      ],
      ['Jurisdiction', 'The parties choose the courts of {{imovel.cidade}}.'],
    ) +
    lines(
      '{{imovel.cidade}}, {{hoje}}.',
      '{{imobiliaria.razao_social}}, {{imobiliaria.documento}}, manages this lease.',
    )
  );
}

/**
 * Clause 5 of both residential contracts. It sets the same limits as the Portuguese `HOME`: the
 * tenant's family may live there, and subletting or lending takes a written agreement. It is a
 * complete text with its own full stops, since `clauses` adds only the number and the title.
 */
const HOME =
  "The property serves only as a home for the tenant and the tenant's family. Subletting or lending it takes a written agreement.";
/**
 * Clause 5 of the commercial contract. Like the Portuguese `SHOP`, it leaves the licenses to the
 * tenant.
 */
const SHOP = "The property serves only the tenant's business, whose licenses are the tenant's responsibility.";
/**
 * The field brings its own preposition, so none stands before it. For a bail with a value the
 * phrase includes the amount; for a bail without one, and for other kinds of guarantee, it is only
 * the name. The contracts that use this clause therefore need no variant for each kind.
 */
const AS_AGREED: [string, string] = ['Guarantee', 'The lease is made {{locacao.garantia}}.'];
/**
 * Only the residential contract with a guarantor has this clause. It makes the guarantor a
 * signatory who answers for the obligations until the keys are back, which `AS_AGREED` doesn't
 * say, so the two can't be swapped without changing who is bound.
 */
const GUARANTOR: [string, string] = [
  'Guarantee',
  'The lease is guaranteed by {{locacao.fiadores}}. Whoever guarantees it signs this agreement and answers for all obligations until the keys are returned.',
];

/** The default templates in English, by key. */
export const englishTemplates: Record<string, Pick<DefaultTemplate, 'title' | 'body'>> = {
  'visita-confirmada': {
    title: 'Your visit is booked',
    body: lines(
      'Hello, {{cliente.primeiro_nome}}!',
      'We look forward to seeing you on {{visita.data}} at {{visita.hora}}: {{visita.endereco}}.',
      '{{imobiliaria.nome}}<br>{{imobiliaria.telefone}}',
    ),
  },
  'fatura-disponivel': {
    title: 'Your invoice is ready',
    body: lines(
      'Hello, {{cliente.primeiro_nome}}!',
      'The invoice of {{fatura.valor}} is due on {{fatura.vencimento}}. You can pay it here: {{fatura.endereco}}',
      '{{imobiliaria.nome}}',
    ),
  },
  'fatura-em-atraso': {
    title: "We haven't received your payment yet",
    body: lines(
      'Hello, {{cliente.primeiro_nome}}!',
      'The invoice of {{fatura.valor}} was due on {{fatura.vencimento}}. If you have paid already, please ignore this message.',
      'Any questions? Call {{imobiliaria.telefone}}.',
    ),
  },
  'apresentacao-imovel': {
    title: 'A property for you',
    body: lines(
      'Hello, {{cliente.primeiro_nome}}!',
      'I found a property with what you are looking for: {{imovel.tipo}} in {{imovel.bairro}}, {{imovel.cidade}}.',
      'Would you like to visit it this week? Reply with the day and time that suit you best.',
      '{{corretor.nome}}<br>{{corretor.telefone}}',
    ),
  },
  'retorno-visita': {
    title: 'What did you think of the visit?',
    body: lines(
      'Hello, {{cliente.primeiro_nome}}!',
      "Thank you for today's visit. Is the property what you are looking for?",
      'If not, tell me what was missing, so that I can pick better options.',
      '{{corretor.nome}}',
    ),
  },
  'documentos-proposta': {
    title: 'Documents for your proposal',
    body:
      lines('Hello, {{cliente.primeiro_nome}}!', 'To go on with the proposal, I need:') +
      '<ul><li>An identity document</li><li>Proof of address</li><li>Your last three proofs of income</li></ul>' +
      lines('You can reply to this e-mail with the files.', '{{corretor.nome}}'),
  },
  'whatsapp-visita': {
    title: 'Visit reminder',
    body: plain(
      'Hello, {{cliente.primeiro_nome}}! Are we still on for our visit on {{visita.data}} at {{visita.hora}}?',
      '*Address:* {{visita.endereco}}',
    ),
  },
  'whatsapp-imoveis': {
    title: 'Selected properties',
    body: plain(
      'Hello, {{cliente.primeiro_nome}}! I picked these properties for you:',
      '{{imoveis.lista}}',
      'Which one would you like to visit?',
    ),
  },
  'whatsapp-documento-solicitado': {
    title: 'Document requested',
    body: plain(
      'Hello, {{cliente.primeiro_nome}}! I need a document from you: *{{documento.nome}}*.',
      'You can send me a photo or the file right here.',
    ),
  },
  'whatsapp-locacao-online': {
    title: 'Property released for online rental',
    body: plain(
      'Hello, {{cliente.primeiro_nome}}! You can now rent the property in *{{imovel.bairro}}* online.',
      'Rent: {{imovel.valor_aluguel}} a month.',
    ),
  },
  'ia-descricao': {
    title: 'Full description',
    body: 'Describe the property in three short paragraphs: what you see on entering, the bedrooms, and what is nearby. Write in plain English, without exaggeration or exclamation marks.',
  },
  'ia-titulo-site': {
    title: 'Title for the site',
    body: 'Write a title of up to 60 letters with the kind of property, its bedrooms and the neighborhood.',
  },
  'ia-descricao-site': {
    title: 'Summary for search engines',
    body: 'Sum up the property in up to 130 letters for people who search the web. Name the neighborhood and its best point.',
  },
  'contato-aniversario': {
    title: 'Happy birthday',
    body: lines(
      'Happy birthday, {{cliente.primeiro_nome}}!',
      'Everybody at {{imobiliaria.nome}} wishes you a wonderful year.',
    ),
  },
  'negocio-proposta-aceita': {
    title: 'Your proposal was accepted',
    body: lines(
      'Hello, {{cliente.primeiro_nome}}!',
      'Good news: the proposal of {{negocio.proposta}} was accepted. The next step is to reserve the property while we prepare the contract.',
      '{{corretor.nome}}',
    ),
  },
  'imovel-atualizacao-proprietario': {
    title: 'How is your property?',
    body: lines(
      'Hello, {{proprietario.nome}}!',
      'Your property at {{imovel.endereco}} is still advertised for {{imovel.valores}}. Has anything changed?',
      '{{corretor.nome}}',
    ),
  },
  'locacao-boas-vindas': {
    title: 'Welcome to your new address',
    body: lines(
      'Hello, {{cliente.primeiro_nome}}!',
      'Your lease {{locacao.codigo}} began on {{locacao.inicio}}. The rent of {{locacao.aluguel}} is due on the {{locacao.vencimento}} of each month.',
      'For repairs, call {{imobiliaria.telefone}}.',
    ),
  },
  'locacao-reajuste': {
    title: 'Rent readjustment',
    body: lines(
      'Hello, {{cliente.primeiro_nome}}!',
      'From {{locacao.reajuste}} on, the rent of {{imovel.endereco}} is {{locacao.novo_aluguel}}, as the contract provides.',
      '{{imobiliaria.nome}}',
    ),
  },
  'contrato-renovacao': {
    title: 'Contract renewal',
    body: lines(
      'Hello, {{cliente.nome}}!',
      'The contract {{contrato.codigo}}, of {{contrato.valor}}, is near its end. Can we talk about renewing it?',
      '{{imobiliaria.nome}}',
    ),
  },
  'fatura-instrucoes': {
    title: 'Bank slip instructions',
    body: lines(
      'After {{fatura.vencimento}}, charge the fine and interest of the contract.',
      'Any questions? Talk to {{imobiliaria.nome}}: {{imobiliaria.telefone}}.',
    ),
  },
  [agreementTemplates.residential]: {
    title: 'Residential lease agreement',
    body: agreement('Residential', HOME, AS_AGREED),
  },
  [agreementTemplates.residential_guarantor]: {
    title: 'Residential lease agreement with guarantor',
    body: agreement('Residential', HOME, GUARANTOR),
  },
  [agreementTemplates.commercial]: {
    title: 'Commercial lease agreement',
    body: agreement('Commercial', SHOP, AS_AGREED),
  },
};
