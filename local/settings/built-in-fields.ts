/*
 * Builds the definitions of the fields that records have, both built in and custom ones for the
 * demo's agencies. Fields are written as short entries of identifier, name and input; group turns
 * a list of them into full definitions with positions, and configuration fills in the input
 * settings that an entry leaves out. The lists are built once, when the module loads, and share
 * the entries that several kinds of records have in common.
 */
import type { CustomField, FieldConfiguration, FieldType } from '#core/fields/custom-field';
import type { FieldKind } from './custom-fields.ts';

/**
 * The tab is the kind of record that the field belongs to. The property beside exists only on
 * fields whose entry starts with "+".
 */
type Definition = CustomField & { tab: FieldKind; beside?: boolean };
/**
 * The position belongs to the group as a whole and is copied to each of its fields, apart from the
 * field's own position within the group.
 */
type Group = [key: string, position: number];

/**
 * Holds only what differs from a plain text input. Whatever is missing gets its default in
 * configuration.
 */
interface Way {
  type?: FieldType;
  typevalue?: string;
  mask?: string;
  multiple?: boolean;
  values?: string[];
  showingroup?: boolean;
}

/**
 * Empty on purpose: the defaults give an 'Input' of 'string' without a mask, options or
 * validation.
 */
const text: Way = {};
const date: Way = { type: 'Date', typevalue: 'date', mask: 'date' };
/**
 * Although its typevalue is 'float', this doesn't count as a number in configuration, because its
 * type isn't 'Input'. It gets neither the empty option nor the number pattern.
 */
const money: Way = { type: 'Currency', typevalue: 'float', mask: 'currency' };
/**
 * Changes only showingroup. The field is still defined and active, and is otherwise a plain text
 * input.
 */
const hidden: Way = { showingroup: false };
const oneOf = (...values: string[]): Way => ({ type: 'Select', values });
/**
 * Unlike oneOf, this sets multiple, so that a field can hold several of the options.
 */
const manyOf = (...values: string[]): Way => ({ type: 'Checkbox', multiple: true, values });

/** The settings form expects numbers and dates to have one empty option. */
function configuration({
  type = 'Input',
  typevalue = 'string',
  mask = '',
  multiple = false,
  values = [],
  showingroup = true,
}: Way): FieldConfiguration {
  // Both conditions are needed. { typevalue: 'long' } keeps the default type 'Input' and counts as
  // a number, while money has the type 'Currency' and doesn't.
  const number = type === 'Input' && ['long', 'float'].includes(typevalue);
  // For numbers and dates, values given in the entry are replaced by the one empty option. A
  // 'long' input gets [''] and the pattern, a date gets [''] without a pattern, and a select keeps
  // its own options.
  return {
    type,
    typevalue,
    mask,
    multiple,
    values: number || type === 'Date' ? [''] : values,
    validate: number ? '[\\.0-9_-]*' : '',
    showingroup,
  };
}

/** A field's identifier, its name and its input. "+" places it in the same row as the previous field. */
type Entry = [id: string, name: string, way: Way];

/**
 * Custom fields pass false for builtIn, which ends up in default. Where they join a group that has
 * built-in fields, first must be higher than the last built-in position: the personal group uses 1
 * to 8, so its custom fields start at 20. In groups without built-in fields they can start at 1.
 */
function group(
  tab: FieldKind,
  [group_name, group_position]: Group,
  entries: Entry[],
  builtIn = true,
  first = 1,
): Definition[] {
  // Positions follow the order of the entries, so inserting one moves all that come after it. In
  // the personal group, '+rg' is the third entry: it becomes field_id 'rg' at position 3 with
  // beside set to true. Without the "+", the property beside is left out, not set to false.
  return entries.map(([id, name, way], i) => ({
    tab,
    field_id: id.replace('+', ''),
    name,
    active: true,
    required: false,
    default: builtIn,
    show_on_website: false,
    position: first + i,
    group_name,
    group_position,
    configuration: configuration(way),
    ...(id.startsWith('+') && { beside: true }),
  }));
}

/**
 * Positions aren't unique: the contact group and the social networks are both 1 on the same tabs.
 * Personal and company data are both 2, but for different kinds of records.
 */
const CONTACT: Group = ['group_contact', 1];
const SOCIAL: Group = ['social_network', 1];
const PERSONAL: Group = ['group_personal', 2];
const COMPANY: Group = ['group_company_data', 2];
const ADDRESS: Group = ['group_address', 3];
const COSTS: Group = ['additional_values', 2];
const GUARANTEE: Group = ['guarantee', 3];
const OTHER_OF_PROPERTIES: Group = ['other_information', 4];
const MARKS: Group = ['Outros', 5];
/**
 * Has the same key as the group for properties, but another position. Only the tab tells the two
 * apart.
 */
const OTHER_OF_DEALS: Group = ['other_information', 1];

/**
 * Used for persons and for organizations, so a change here affects both. The same holds for the
 * social networks and the address below.
 */
const reached: Entry[] = [
  ['phone', 'phone', { type: 'phone', multiple: true }],
  ['email', 'email', { type: 'email', multiple: true }],
  ['site', 'site', text],
  ['property_code', 'property_code', hidden],
];
const social: Entry[] = [['social_network', 'social_network', { type: 'social_network', multiple: true }]];
/**
 * Identifier and name can differ: 'zipcode' is named 'zip_code', and 'address_complement' is named
 * 'complement'. The "+" puts the neighborhood beside the zip code, the complement beside the
 * address and the state beside the city, so the order matters.
 */
const address: Entry[] = [
  ['zipcode', 'zip_code', text],
  ['+neighborhood', 'neighborhood', text],
  ['address', 'address', text],
  ['+address_complement', 'complement', text],
  ['city', 'city', text],
  ['+state', 'state', text],
  ['country', 'country', text],
];
/**
 * The identifier also serves as name and typevalue: 'exclusivity' gives an 'Input' with the
 * typevalue 'exclusivity', which isn't a number and so gets no pattern. This is passed directly to
 * map, so a second parameter would receive the index.
 */
const mark = (id: string): Entry => [id, id, { typevalue: id, showingroup: false }];

/** The fields that all agencies' records have. */
export const builtInFields: readonly Definition[] = [
  ...group('persons_and_leads', CONTACT, reached),
  ...group('persons_and_leads', SOCIAL, social),
  ...group('persons_and_leads', PERSONAL, [
    // The form shows the gender in a separate block.
    ['gender', 'gender', { ...oneOf('Feminino', 'Masculino', 'Outro'), showingroup: false }],
    ['cpf', 'CPF', { type: 'Cpf' }],
    ['+rg', 'RG', text],
    ['birthday', 'birthday', date],
    ['+marital_status', 'marital_status', text],
    ['profession', 'profession', text],
    ['+nationality', 'nationality', text],
    ['monthly_income', 'monthly_income', money],
  ]),
  ...group('persons_and_leads', ADDRESS, address),

  ...group('organizations', CONTACT, reached),
  ...group('organizations', SOCIAL, social),
  ...group('organizations', COMPANY, [
    ['trading_name', 'trading_name', { typevalue: 'tradingname', showingroup: false }],
    ['cnpj', 'CNPJ', { type: 'CNPJ' }],
    ['state_registration', 'state_registration', text],
    ['+municipal_registration', 'municipal_registration', text],
  ]),
  ...group('organizations', ADDRESS, address),

  ...group('properties', COSTS, [
    ['condominium', 'condominium', money],
    ['iptu', 'iptu', money],
    ['water', 'water', money],
    ['gas', 'gas', money],
    ['light', 'light', money],
    ['value_to_fire_insurance', 'value_to_fire_insurance', money],
  ]),
  ...group(
    'properties',
    GUARANTEE,
    ['guarantor', 'bail', 'surety_bond', 'bond_application', 'credpago'].map((id) => [id, id, hidden]),
  ),
  ...group('properties', MARKS, ['high_standard', 'with_plaque', 'exclusivity'].map(mark)),
];

/** Custom fields of the demo's estate agencies. */
export const agentFields: readonly Definition[] = [
  ...group(
    'persons_and_leads',
    CONTACT,
    [['melhor_horario', 'Melhor horário para contato', oneOf('Manhã', 'Tarde', 'Noite')]],
    false,
    10,
  ),
  ...group(
    'persons_and_leads',
    PERSONAL,
    [
      ['interesses', 'Interesses', manyOf('Comprar', 'Alugar', 'Investir', 'Vender')],
      ['tem_pets', 'Tem animais de estimação', oneOf('Sim', 'Não')],
      ['renda_familiar', 'Renda familiar', money],
      ['cliente_desde', 'Cliente desde', date],
      ['numero_filhos', 'Número de filhos', { typevalue: 'long' }],
    ],
    false,
    20,
  ),
  ...group(
    'organizations',
    COMPANY,
    [
      ['ramo', 'Ramo de atividade', text],
      ['faturamento_anual', 'Faturamento anual', money],
      ['numero_funcionarios', 'Número de funcionários', { typevalue: 'long' }],
    ],
    false,
    20,
  ),
  ...group('properties', COSTS, [['taxa_extra', 'Taxa extra do condomínio', money]], false, 20),
  ...group(
    'properties',
    OTHER_OF_PROPERTIES,
    [
      ['chaves', 'Onde estão as chaves', oneOf('Na imobiliária', 'Na portaria', 'Com o proprietário')],
      ['matricula', 'Matrícula do imóvel', text],
      ['aceita', 'Aceita como pagamento', manyOf('Financiamento', 'FGTS', 'Permuta', 'Carta de crédito')],
      ['valor_avaliacao', 'Valor da avaliação', money],
      ['vistoria', 'Última vistoria', date],
      ['andar', 'Andar', { typevalue: 'long' }],
      ['pe_direito', 'Pé-direito (m)', { typevalue: 'float' }],
    ],
    false,
  ),
  ...group(
    'deals_and_cards',
    OTHER_OF_DEALS,
    [
      ['forma_pagamento', 'Forma de pagamento', oneOf('À vista', 'Financiamento bancário', 'Consórcio', 'Permuta')],
      [
        'documentos',
        'Documentos recebidos',
        manyOf('RG e CPF', 'Comprovante de renda', 'Comprovante de endereço', 'Certidão de casamento'),
      ],
      ['entrada', 'Valor do sinal', money],
      ['prazo_mudanca', 'Prazo para a mudança', date],
      ['parcelas', 'Número de parcelas', { typevalue: 'long' }],
      ['desconto_pedido', 'Desconto pedido (%)', { typevalue: 'float' }],
      ['motivo', 'Motivo da mudança', text],
    ],
    false,
  ),
];

/** Custom fields of the demo's agency for condominiums. */
export const serviceFields: readonly Definition[] = [
  ...group(
    'persons_and_leads',
    PERSONAL,
    [['funcao_condominio', 'Função no condomínio', oneOf('Síndico', 'Subsíndico', 'Conselheiro', 'Morador')]],
    false,
    20,
  ),
  ...group(
    'organizations',
    COMPANY,
    [
      ['unidades', 'Número de unidades', { typevalue: 'long' }],
      ['fim_mandato', 'Fim do mandato do síndico', date],
    ],
    false,
    20,
  ),
  ...group(
    'deals_and_cards',
    OTHER_OF_DEALS,
    [
      ['servicos', 'Serviços pedidos', manyOf('Administração', 'Portaria', 'Limpeza', 'Manutenção')],
      ['administradora_atual', 'Administradora atual', text],
    ],
    false,
  ),
];
