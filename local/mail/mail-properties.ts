import { escapeHtml } from '#core/markup/escape-html';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { knownProperty, seesProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Money } from '#local/settings/agency-money';
import type { Say } from '#local/settings/starting-words';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** The properties that the user may see, without the data that is hidden from them. */
export function propertiesFor(services: Services, call: Caller, ids: readonly (string | number)[]): StoredProperty[] {
  return ids.flatMap((id) => {
    const property = propertyRecords(services).get(call.database, id);
    return property && seesProperty(call, property) ? [knownProperty(call, property)] : [];
  });
}

/** "Apartamento · Pinheiros, São Paulo · R$ 4.200,00" */
export function summaryOf(property: StoredProperty, money: Money, say: Say): string {
  const { property_type, neighborhood, city, sale_value, rental_value, vacation_rental } = property;
  const prices = [
    sale_value ? money(sale_value) : '',
    rental_value ? `${money(rental_value)} ${say(vacation_rental ? 'por dia' : 'por mês')}` : '',
  ];
  return [say(property_type), [neighborhood, city].filter(Boolean).join(', '), ...prices].filter(Boolean).join(' · ');
}

/** The properties below the text of an e-mail, without their streets. */
export function propertyCards(properties: readonly StoredProperty[], money: Money, say: Say): string {
  const cards = properties.map((property) => {
    const { cover_photo, site_title, property_type, code } = property;
    const photo = cover_photo
      ? `<img src="${escapeHtml(cover_photo.url)}" alt="" width="240" style="display:block;width:240px;border-radius:8px">`
      : '';
    return `<div style="margin:16px 0">${photo}<p><b>${escapeHtml(site_title || say(property_type))}</b><br>${escapeHtml(summaryOf(property, money, say))}<br>${say('Código')} ${escapeHtml(code)}</p></div>`;
  });
  return cards.join('');
}
