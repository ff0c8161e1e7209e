/*
 * Holds the catalogue of fields that texts may contain and puts values in their place. fieldsFor
 * turns the catalogue into the choices for one group of texts, while valuesFor adapts a set of
 * values to a group and fillText writes them into a text. Both rely on one distinction: a key that
 * is absent leaves its field visible, whereas an empty string lets the field disappear in some
 * places. valuesFor therefore only has an effect if its result is what fillText receives.
 */
import { plainToHtml } from '#core/markup/escape-html';
import { wordsOf } from '#core/markup/words-of';
import type { TextTemplateFieldGroups, TextTemplateGroup } from '#mail/text-template';

/** The fields of texts, without their braces, and the translation keys of their labels. */
const FIELDS = {
  buyers_or_customers: {
    'cliente.nome': 'name',
    'cliente.primeiro_nome': 'template_field_first_name',
    'cliente.email': 'template_field_email',
    'cliente.telefone': 'phone',
    'cliente.documento': 'document',
    'cliente.endereco': 'address',
  },
  property: {
    'imovel.codigo': 'code',
    'imovel.tipo': 'type',
    'imovel.endereco': 'address',
    'imovel.bairro': 'neighborhood',
    'imovel.cidade': 'city',
    'imovel.valor_venda': 'template_field_sale_value',
    'imovel.valor_aluguel': 'template_field_rental_value',
    'imovel.valores': 'value',
    'imovel.area': 'template_field_area',
    'imovel.quartos': 'template_field_bedrooms',
    'imovel.vagas': 'template_field_garages',
    'imoveis.lista': 'properties',
  },
  owners: {
    'proprietario.nome': 'name',
    'proprietario.email': 'template_field_email',
    'proprietario.telefone': 'phone',
    'proprietario.documento': 'document',
    'proprietario.endereco': 'address',
  },
  deal: {
    'negocio.titulo': 'template_field_title',
    'negocio.codigo': 'code',
    'negocio.valor': 'value',
    'negocio.proposta': 'proposal',
  },
  visit: {
    'visita.data': 'date',
    'visita.hora': 'template_field_time',
    'visita.endereco': 'address',
  },
  lease: {
    'locacao.codigo': 'code',
    'locacao.aluguel': 'template_field_rental_value',
    'locacao.pagamento': 'template_field_rent_terms',
    'locacao.atraso': 'template_field_late_terms',
    'locacao.novo_aluguel': 'template_field_new_rent',
    'locacao.reajuste': 'template_field_new_rent_from',
    'locacao.reajuste_anual': 'annual_readjustment',
    'locacao.indice': 'template_field_index',
    'locacao.vencimento': 'template_field_due_day',
    'locacao.inicio': 'start',
    'locacao.fim': 'end',
    'locacao.duracao': 'months',
    'locacao.prazo': 'duration',
    'locacao.partes': 'template_field_parties',
    'locacao.fiadores': 'guarantors',
    'locacao.garantia': 'guarantee_type',
  },
  signature_and_sale: {
    'contrato.codigo': 'code',
    'contrato.valor': 'value',
    'contrato.vencimento': 'template_field_due_day',
    'contrato.inicio': 'start',
  },
  invoice: {
    'fatura.valor': 'value',
    'fatura.vencimento': 'template_field_due_date',
    'fatura.endereco': 'template_field_link',
  },
  document: {
    'documento.nome': 'name',
  },
  real_estate: {
    'imobiliaria.nome': 'name',
    'imobiliaria.razao_social': 'template_field_company_name',
    'imobiliaria.documento': 'document',
    'imobiliaria.cnpj': 'cnpj',
    'imobiliaria.telefone': 'phone',
    'imobiliaria.email': 'template_field_email',
    'imobiliaria.endereco': 'address',
    'imobiliaria.site': 'template_field_site',
    hoje: 'today',
  },
  user: {
    'corretor.nome': 'name',
    'corretor.telefone': 'phone',
    'corretor.email': 'template_field_email',
    'corretor.creci': 'template_field_license',
  },
} as const;

export type ParameterGroup = keyof typeof FIELDS;
type ParameterOf<G extends ParameterGroup> = keyof (typeof FIELDS)[G];
/** "cliente.nome" */
type Parameter = { [G in ParameterGroup]: ParameterOf<G> }[ParameterGroup];
/**
 * Partial, because an absent key has a meaning of its own: there was no record to read. An empty
 * string says that the record exists but lacks the value.
 */
export type Values = Partial<Record<Parameter, string>>;

const EVERYWHERE: readonly ParameterGroup[] = ['real_estate', 'user'];
const MESSAGES: readonly ParameterGroup[] = [
  'buyers_or_customers',
  'property',
  'owners',
  'deal',
  'visit',
  'lease',
  'invoice',
  'document',
];

/** The fields that are offered for the texts of each group, the most relevant first. */
const OFFERED: Record<TextTemplateGroup, readonly ParameterGroup[]> = {
  system: [...MESSAGES, 'signature_and_sale', ...EVERYWHERE],
  emails: [...MESSAGES, ...EVERYWHERE],
  whatsapp: [...MESSAGES, ...EVERYWHERE],
  ai: ['property'],
  contact: ['buyers_or_customers', ...EVERYWHERE],
  deal: ['deal', 'buyers_or_customers', 'property', 'visit', ...EVERYWHERE],
  property: ['property', 'owners', ...EVERYWHERE],
  lease: ['lease', 'buyers_or_customers', 'property', 'owners', ...EVERYWHERE],
  contract: ['signature_and_sale', 'buyers_or_customers', ...EVERYWHERE],
  invoice: ['invoice', 'lease', 'buyers_or_customers', 'property', ...EVERYWHERE],
  digital_real_estate: ['lease', 'buyers_or_customers', 'property', 'owners', 'document', ...EVERYWHERE],
};

export function fieldsFor(group: TextTemplateGroup): TextTemplateFieldGroups {
  // The braces are added here, so 'cliente.nome' is offered as "{{cliente.nome}}", the form that
  // FIELD matches. The name stays a translation key.
  const toFields = (key: ParameterGroup): TextTemplateFieldGroups[string] =>
    Object.entries(FIELDS[key]).map(([parameter, name]) => ({ name, text_template_parameter: `{{${parameter}}}` }));
  // Object.fromEntries keeps the order of insertion, so the groups come out in the order of
  // OFFERED.
  return Object.fromEntries(OFFERED[group].map((key) => [key, toFields(key)]));
}

const SIGNED: readonly TextTemplateGroup[] = [
  'contact',
  'deal',
  'property',
  'lease',
  'contract',
  'digital_real_estate',
];

/** Drops empty values if the text will be signed, so that their fields stay visible. Other texts omit the fields. */
export function valuesFor(group: TextTemplateGroup, values: Values): Values {
  // Without its key, an empty value looks to fillText like a missing record, and the field stays
  // in the text to be completed by hand.
  if (SIGNED.includes(group)) return Object.fromEntries(Object.entries(values).filter(([, value]) => value));
  const { 'imovel.endereco': address, 'imovel.bairro': neighborhood, 'imovel.cidade': city } = values;
  // Only an address that is empty gets the substitute, such as "Pinheiros, São Paulo". An
  // undefined one means that there is no property, and its field has to stay. The values passed in
  // are copied, not changed.
  return address === '' ? { ...values, 'imovel.endereco': [neighborhood, city].filter(Boolean).join(', ') } : values;
}

/** A field of a template, such as "{{proprietario.nome}}". */
const FIELD = /\{\{([^{}<>\n]+)\}\}/g;
/** Marks a field whose record has an empty value. */
const BLANK = '\uE000';
/**
 * Takes the comma along with the blank field, whichever side it is on. With an empty neighborhood,
 * "{{imovel.bairro}}, {{imovel.cidade}}" becomes "São Paulo"; with an empty city it becomes
 * "Pinheiros".
 */
const BLANK_IN_LIST = /\uE000\{\{[^}]*\}\}, |, \uE000\{\{[^}]*\}\}/g;
/**
 * The end of the line is only looked at, not consumed, because it is also the start of the next
 * line. Otherwise the second of two blank lines in a row would not match.
 */
const BLANK_LINE = /(^|\n|<br>|<p>)\uE000\{\{[^}]*\}\}(?=$|\n|<br>|<\/p>)/g;

/**
 * Replaces the fields with their values. Fields without a record stay, so that the sender sees what is missing. Fields
 * with an empty value are removed on a line of their own and in lists such as "Pinheiros, São Paulo".
 */
export function fillText(text: string, values: Values, markup: boolean): string {
  const known: Record<string, string> = values;
  const fill = (field: string, inner: string): string => {
    const name = wordsOf(inner);
    // hasOwn keeps a field such as "{{toString}}" from finding a member that the object inherits.
    const value = Object.hasOwn(known, name) ? known[name] : undefined;
    if (!value) return value === undefined ? field : BLANK + field;
    return markup ? plainToHtml(value) : value;
  };
  // Lists go first: if both fields of "{{imovel.bairro}}, {{imovel.cidade}}" are blank, one
  // remains alone and the line pattern can remove it. Blank fields inside a sentence match neither
  // pattern, lose their mark and stay visible. The replacer runs once over the text, so a value
  // that itself contains a field, such as "{{CPF de Bia Sá}}", is kept as it is.
  return text.replace(FIELD, fill).replace(BLANK_IN_LIST, '').replace(BLANK_LINE, '$1').replaceAll(BLANK, '');
}
