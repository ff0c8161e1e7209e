/*
 * Collects the values for the fields of a template from the records linked to a message or
 * document. fillingOf first settles which lease or contract, deal, property, customer and owner
 * are meant, since each choice narrows the next, and then lets the smaller functions turn these
 * records into text. Contacts, deals and documents are checked against the user's rights before
 * their data is used. A group of values is left out when its record isn't found, so that its
 * fields stay visible, while a record with a gap yields an empty string.
 */
import type { UserProfile } from '#core/user/user-profile';
import { writeTaxNumber } from '#core/validation/tax-number';
import type { StoredItem } from '#local/calendar/calendar-records';
import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { findDeal } from '#local/deals/deal-codes';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { seesDeal } from '#local/deals/deal-access';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { pipelineGroups } from '#local/deals/pipelines/pipeline-records';
import { documentRecords } from '#local/documents/document-records';
import { levelOnDocument } from '#local/documents/document-rights';
import type { StoredProperty } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyMoney, type Money } from '#local/settings/agency-money';
import { agencyParameters, registrationOf } from '#local/settings/parameters';
import { sayIn } from '#local/settings/starting-words';
import type { TextTemplateTransformLink } from '#mail/text-template';
import { askedRent } from '#properties/asked-rent';
import { pageOf, propertiesFor, summaryOf } from '../mail-properties.ts';
import { agreementValues, namedAgreements, onlyOne } from './template-agreements.ts';
import type { Values } from './template-fields.ts';
import { addressOf, partyValues, valueOrField } from './template-parties.ts';
import { listed, moneyOrBlank, type TemplateWords, wordsIn, writeDate } from './template-words.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/**
 * Skips empty parts, so that no stray commas remain.
 */
const joined = (...parts: unknown[]): string => parts.filter(Boolean).join(', ');
const text = (value: unknown): string => (value ? String(value) : '');
/**
 * The keys are the second halves of field names: fillingOf puts "cliente." or "proprietario."
 * before them. They must match the catalogue of fields, and the compiler doesn't notice a
 * mismatch, because the names are assembled at run time.
 */
interface Person {
  nome: string;
  email: string;
  telefone: string;
  documento: string;
  endereco: string;
}

/** The data of one or several people: "Ana e Bia". What only some of them lack stays as a field. */
function personOf(people: readonly StoredContact[], words: TemplateWords): Person {
  const { data, missing } = words;
  // If nobody has the value, the result is empty. If some have it, a labelOf puts a field in the
  // place of each gap: Ana with a CPF and Bia without one give Ana's number "e {{CPF de Bia}}".
  // Without a labelOf the gaps are left out.
  const joint = (read: (one: StoredContact) => string, labelOf?: (one: StoredContact) => string): string => {
    if (!people.some(read)) return '';
    const values = people.map((one) => read(one) || (labelOf ? valueOrField('', missing(labelOf(one), one.name)) : ''));
    // The Set names a shared value once, such as the common address of a couple.
    return listed([...new Set(values.filter(Boolean))], words);
  };
  return {
    nome: joint(({ name }) => name),
    email: joint((one) => emailsOf(one)[0] ?? ''),
    telefone: joint((one) => phonesOf(one)[0]?.number ?? ''),
    documento: joint(
      ({ values: { cpf, cnpj } }) => writeTaxNumber(cpf || cnpj),
      ({ type }) => (type === 'organization' ? data.cnpj : data.cpf),
    ),
    endereco: joint(addressOf, () => data.address),
  };
}

function propertyValues(
  properties: readonly StoredProperty[],
  money: Money,
  language: string,
  pageFor: (property: StoredProperty) => string,
): Values {
  // The first property supplies the single fields, and only 'imoveis.lista' covers all of them.
  const [property] = properties;
  if (!property) return {};
  const {
    code,
    property_type,
    address,
    address_complement,
    neighborhood,
    city,
    sale_value,
    rental_value,
    useful_area,
    area,
    bedroom,
    garage,
    vacation_rental,
  } = property;
  const say = sayIn(language);
  // Zero is treated like a missing number, so a property with 0 garages gets an empty value and
  // not "0".
  const number = (value: number | null | undefined): string => (value ? value.toLocaleString(language) : '');
  const price = moneyOrBlank(money);
  const rent = price(askedRent(property));
  // The test of rent keeps "por mês" from standing alone without an amount. A property for sale
  // and for rent gets both prices, joined by "ou", and the rent is followed by "por dia" for
  // vacation rentals.
  const prices = [price(sale_value), rent && `${rent} ${say(vacation_rental ? 'por dia' : 'por mês')}`];
  // A complement without an address is not used. The address then stays empty, which lets
  // valuesFor put the neighborhood and city in its place.
  return {
    'imovel.codigo': code,
    'imovel.tipo': say(property_type),
    'imovel.endereco': address && joined(address, address_complement),
    'imovel.bairro': neighborhood,
    'imovel.cidade': city,
    'imovel.valor_venda': price(sale_value),
    'imovel.valor_aluguel': price(rental_value),
    'imovel.valores': prices.filter(Boolean).join(wordsIn(language).or),
    'imovel.area': number(useful_area || area),
    'imovel.quartos': number(bedroom),
    'imovel.vagas': number(garage),
    'imoveis.lista': properties
      .map((one) => `${summaryOf(one, money, say)} (${say('Código').toLowerCase()} ${one.code})\n${pageFor(one)}`)
      .join('\n\n'),
  };
}

function dealValues(services: Services, database: string, money: Money, deal: StoredDeal): Values {
  const { title, value, group, number: count } = deal;
  // The key of the pipeline group and the number of the deal form the code: "V" and 12 give
  // "V-12".
  const code = `${pipelineGroups(services).get(database, group)?.description_key ?? ''}-${count}`;
  return {
    'negocio.titulo': title,
    'negocio.codigo': code,
    'negocio.valor': moneyOrBlank(money)(value),
  };
}

function agencyValues(services: Services, { database, user }: Caller, words: TemplateWords): Values {
  const agency = agencyParameters(services, database).real_estate_data ?? {};
  const { license = '', phones = [] }: Partial<UserProfile> = user;
  const cnpj = agency.legal_information?.find(({ name }) => name === 'CNPJ')?.value;
  // All these keys are set even if the agency left the data empty, so fillText treats them as
  // blank values and not as missing records.
  return {
    'imobiliaria.nome': text(agency.trade_mark),
    'imobiliaria.razao_social': text(agency.company_name),
    'imobiliaria.cnpj': writeTaxNumber(cnpj),
    'imobiliaria.documento': registrationOf(agency),
    'imobiliaria.telefone': text(agency.phone?.[0]?.number),
    'imobiliaria.email': text(agency.email?.[0]),
    'imobiliaria.endereco': joined(agency.address, agency.address_complement, agency.city),
    'imobiliaria.site': text(agency.site),
    hoje: writeDate(new Date(), words.today, words),
    'corretor.nome': user.fullname,
    'corretor.telefone': text(phones[0]?.number),
    'corretor.email': user.email,
    'corretor.creci': license,
  };
}

/** The price of the accepted proposal, or else of the open one that was last offered. */
function proposalOf(services: Services, database: string, money: Money, deal: StoredDeal): Values {
  // Sorted by 'offered', so that the last entry of a status is the latest one. Proposals without a
  // value are of no use here.
  const proposals = reserveRecords(services)
    .all(database, { deal: deal.db_id }, ['offered'])
    .filter(({ proposal, value }) => proposal && value);
  // The order of the statuses is the order of preference. An accepted proposal wins over a pending
  // one that was offered later, and among several pending ones the last is taken.
  const one = ['deal_win', 'accepted', 'active', 'pending'].flatMap((now) =>
    proposals.filter(({ status }) => status === now).slice(-1),
  )[0];
  return one ? { 'negocio.proposta': money(one.value ?? 0) } : {};
}

/** The linked properties, or else those of the visit, or the only property of the deal. */
function propertyKeys(
  { properties, property }: TextTemplateTransformLink,
  deal?: StoredDeal,
  visit?: StoredItem,
): (string | number)[] {
  if (properties?.length) return properties.map(({ db_id }) => db_id);
  if (property?.db_id) return [property.db_id];
  // A visit ends the search even if it has no properties, and the deal is then not consulted.
  if (visit) return visit.properties.map(({ id }) => id);
  // With several properties presented, none is chosen, as it would be a guess which one the text
  // is about.
  return deal?.properties_presented.length === 1 ? [deal.properties_presented[0]!.property_id] : [];
}

/** Reads the field values from the linked records that the user may read. */
export function fillingOf(services: Services, call: Caller, link: TextTemplateTransformLink, language: string): Values {
  const { database } = call;
  const words = wordsIn(language);
  const money = agencyMoney(services, database, language);
  // Gives undefined alike for a missing id, an unknown contact and one that the user may not see,
  // so the code below needs no separate checks.
  const readable = (id: string | number | undefined): StoredContact | undefined => {
    const contact = id ? contactRecords(services).get(database, id) : undefined;
    return contact && seesContact(call, contact) ? contact : undefined;
  };
  const agreed = namedAgreements(services, call, link);
  const linked = link.contacts?.map(({ db_id }) => db_id) ?? [];
  const parties = agreed.lease?.tenants ?? agreed.contract?.contacts;
  // "cliente" is the party that the message goes to, or else the party that pays.
  const named = parties?.find(({ id }) => linked.length === 1 && Number(linked[0]) === id);
  // With several linked contacts, or one who isn't a party, the party marked as payer is used.
  const payer = named ?? parties?.find((party) => party.payer);
  const linkedDeal = link.deal && findDeal(services, database, link.deal.deal_key);
  // A deal that the user may not see is treated as if none were linked, also for finding the
  // property and the customer.
  const deal = linkedDeal && seesDeal(services, call, linkedDeal) ? linkedDeal : undefined;
  const linkedDocument = link.document?.db_id
    ? documentRecords(services).get(database, link.document.db_id)
    : undefined;
  const document = linkedDocument && allows(levelOnDocument(call, linkedDocument), 'read') ? linkedDocument : undefined;
  const documentName = link.document?.name || document?.name;
  // A colleague who opens a draft doesn't take its broker's place.
  const author = link.document?.name
    ? services.documents.get<UserProfile>('usersProfile', document?.user ?? '')
    : undefined;
  const properties = propertiesFor(services, call, propertyKeys(link, deal, agreed.visit));
  const [property] = properties;
  // A lease that is over keeps its landlords, although the property may have been sold since.
  const owners = agreed.lease?.owners ?? property?.owners ?? [];
  // Of several people, the customer is the one whose deal or visit it is, and not the owner of the property.
  const customer =
    linked.find((id) => [deal?.contact_id, agreed.visit?.contact_id].includes(Number(id))) ??
    linked.find((id) => !owners.some((one) => Number(one.id) === Number(id)));
  // The id is chosen before the right to see the contact is checked. If the choice can't be read,
  // the fields of the customer stay open, and no other person takes that place.
  const contact = readable(payer?.id ?? customer ?? linked[0] ?? link.contact?.contact_id);
  // An owner among the linked contacts comes before the first owner of the list. Linked ids may be
  // strings, hence the conversion.
  const owner = readable((owners.find(({ id }) => linked.map(Number).includes(id)) ?? owners[0])?.id);
  // Documents name all parties, as all of them sign.
  const all = (those: readonly { id: number }[], one: StoredContact | undefined): StoredContact[] => {
    // Outside named documents, or with fewer than two parties, the single person found above is
    // enough.
    if (!link.document?.name || those.length < 2) return one ? [one] : [];
    const known = those.flatMap(({ id }) => readable(id) ?? []);
    // It is all or nothing: if one of three tenants can't be read, no list is given and the fields
    // stay, since a text that names only two would look complete.
    return known.length === those.length ? known : [];
  };
  const customers = all(parties ?? [], contact);
  // Only without a usable linked deal are the contact's deals in progress searched.
  const deals =
    !deal && contact ? dealRecords(services).all(database, { contact: contact.db_id, status: 'in progress' }) : [];
  const about = deal ?? onlyOne(deals.filter((one) => seesDeal(services, call, one)));

  // An empty object for nobody leaves the fields in the text. Empty strings would let fillText
  // remove them.
  const person = (prefix: 'cliente' | 'proprietario', people: readonly StoredContact[]): Values =>
    people.length
      ? Object.fromEntries(Object.entries(personOf(people, words)).map(([name, value]) => [`${prefix}.${name}`, value]))
      : {};
  // Later entries replace earlier ones with the same key, so the guarantee with the guarantors'
  // names from partyValues prevails over what agreementValues may give. The author stands in for
  // the user only in agencyValues; all checks of rights keep using the caller.
  return {
    ...agencyValues(services, { ...call, user: author ?? call.user }, words),
    ...agreementValues(services, call, contact?.db_id, property?.db_id, agreed, words),
    ...partyValues(services, call, words, agreed.lease, property, linked),
    ...person('cliente', customers),
    ...(customers.length && {
      'cliente.primeiro_nome': listed(
        customers.map(({ firstname, name }) => firstname || name),
        words,
      ),
    }),
    ...person('proprietario', all(owners, owner)),
    ...propertyValues(properties, money, language, (one) => pageOf(services, call, one)),
    ...(about && { ...dealValues(services, database, money, about), ...proposalOf(services, database, money, about) }),
    ...(documentName && { 'documento.nome': documentName }),
  };
}
