/*
 * Turns property records into the text and HTML that e-mails carry. Records are first reduced to
 * what the user may see, and the cards then combine each one's photo, title, summary and link to
 * its public page. The cards don't repeat the check of rights, so they expect records that have
 * already passed it. Wording and prices follow the settings of the agency in the call.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { knownProperty, seesProperty } from '#local/properties/property-rights';
import { PropertyView } from '#local/properties/property-view';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyMoney, type Money } from '#local/settings/agency-money';
import { sayFor } from '#local/settings/parameters';
import type { Say } from '#local/settings/starting-words';
import { askedRent } from '#properties/asked-rent';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** The properties that the user may see, without the data that is hidden from them. */
export function propertiesFor(services: Services, call: Caller, ids: readonly (string | number)[]): StoredProperty[] {
  // Unknown and invisible properties are dropped without an error, so the result can be shorter
  // than `ids`. The order of the rest is kept.
  return ids.flatMap((id) => {
    const property = propertyRecords(services).get(call.database, id);
    return property && seesProperty(call, property) ? [knownProperty(call, property)] : [];
  });
}

/** "Apartamento · Pinheiros, São Paulo · R$ 4.200,00" */
export function summaryOf(property: StoredProperty, money: Money, say: Say): string {
  const { property_type, neighborhood, city, sale_value, vacation_rental } = property;
  const rent = askedRent(property);
  // A price that is zero or missing becomes an empty string, which the filter below removes
  // together with its separator. A property for rent only thus shows one price.
  const prices = [
    sale_value ? money(sale_value) : '',
    rent ? `${money(rent)} ${say(vacation_rental ? 'por dia' : 'por mês')}` : '',
  ];
  return [say(property_type), [neighborhood, city].filter(Boolean).join(', '), ...prices].filter(Boolean).join(' · ');
}

/** The property's public page, on the agency's site if it has one and the property is published there. */
export function pageOf(services: Services, call: Caller, property: StoredProperty): string {
  const { site_publish, site_url, url_share = '' } = new PropertyView(services, call).row(property);
  // A site address that starts with "/" has no host and would lead nowhere from a mailbox, so the
  // share address replaces it.
  const address = (site_publish && !site_url?.startsWith('/') && site_url) || url_share;
  return /^https?:\/\//i.test(address) ? address : `https://${address}`;
}

/** The properties below the text of an e-mail, without their streets. */
export function propertyCards(services: Services, call: Caller, properties: readonly StoredProperty[]): string {
  const [money, say] = [agencyMoney(services, call.database), sayFor(services, call.database)];
  const cards = properties.map((property) => {
    const { cover_photo, site_title, property_type, code } = property;
    // Escaped once here, because the address goes into two href attributes below.
    const page = escapeHtml(pageOf(services, call, property));
    const photo = cover_photo?.url
      ? `<a href="${page}"><img src="${escapeHtml(cover_photo.url)}" alt="" width="240" style="display:block;width:240px;border-radius:8px"></a>`
      : '';
    return `<div style="margin:16px 0">${photo}<p><b>${escapeHtml(site_title || say(property_type))}</b><br>${escapeHtml(summaryOf(property, money, say))}<br>${say('Código')} ${escapeHtml(code)}<br><a href="${page}">${say('Ver o imóvel')}</a></p></div>`;
  });
  return cards.join('');
}
