import { formatNumber } from '#core/masks/number-format';
import type { Property } from '../../property';
import { joinSitePropertyPath, type SiteBase, toSiteUrlText, withCode } from '../../site-url';

export const TITLE_LENGTH = 60;
export const META_DESCRIPTION_LENGTH = 130;

/** Translates and formats the texts for the site's visitors. */
export interface SiteWording {
  text: (key: string) => string;
  counted: (count: number, key: string) => string;
  money: (value: number) => string;
}

/** The area to name in the address: that of the lot for rural properties, otherwise the usable one. */
function getUrlAreaByFinality({ finality, lot_area, useful_area, area }: Property): number | null {
  return finality === 'rural' ? lot_area || useful_area || area : useful_area || area || lot_area;
}

export function buildUrl(property: Property, base: SiteBase, { counted }: SiteWording): string {
  const { building, building_name, property_type, bedroom, neighborhood, city, garage, measure_type, code } = property;
  const area = getUrlAreaByFinality(property);
  const parts = [
    building && building_name,
    property_type,
    bedroom && `${bedroom}-${counted(bedroom, 'url_bedroom')}`,
    neighborhood,
    city,
    garage && `${garage}-${counted(garage, 'garage')}`,
    area && measure_type && `${Math.round(area)}${measure_type}`,
  ];
  return withCode(joinSitePropertyPath(base, [toSiteUrlText(sentence(parts))]), code);
}

export type Prices = Pick<Property, 'sale_value' | 'rental_value' | 'site_publish_price'>;

/** The prices that visitors of the site may see. */
function shownPrices({ site_publish_price, sale_value, rental_value }: Prices): Partial<Prices> {
  return site_publish_price ? { sale_value, rental_value } : {};
}

export function buildSiteTitle(property: Property, { text, money }: SiteWording): string {
  const { property_type, neighborhood, city, state } = property;
  const { sale_value } = shownPrices(property);
  return fitting(TITLE_LENGTH, [
    property_type,
    neighborhood && `${text('in')} ${neighborhood}`,
    city && `- ${city},`,
    state,
    sale_value && `${text('for_the_price')} ${money(sale_value)}`,
  ]);
}

/** As the form shows it: "1.200", "85,5". */
const shownArea = (area: number): string => formatNumber(area, { thousands: '.', decimal: ',' }).replace(/,?0+$/, '');

export function buildMetaDescription(property: Property, { text, counted, money }: SiteWording): string {
  const { property_type, neighborhood, city, state, finality, sale_value, measure_type } = property;
  const area = property.area || property.useful_area;
  const shown = shownPrices(property);
  const price = shown.sale_value || shown.rental_value;
  const counts = (['bedroom', 'suite', 'garage'] as const).flatMap((key) => {
    const count = property[key];
    return count ? `${count} ${counted(count, key)}${key === 'garage' && area ? ` ${text('and')}` : ', '}` : [];
  });
  return fitting(META_DESCRIPTION_LENGTH, [
    property_type && `${text(sale_value ? 'buy_site_description' : 'rent_site_description')} ${property_type}`,
    counts.length && `${text('with')} ${counts.join(' ')}`,
    area && `${text('with')} ${shownArea(area)}${measure_type}`,
    neighborhood && `${text('in')} ${neighborhood}${price ? '' : '.'}`,
    price && `${text('for_the_price')} ${money(price)}. `,
    `${text('property')} ${text(finality)} ${text('in')} ${city}/${state}.`,
  ]);
}

/** The fields whose generated text may name a price. */
export const pricedFields = ['site_title', 'site_meta_description'] as const;
export type PricedField = (typeof pricedFields)[number];

export const buildPriced = (field: PricedField, property: Property, wording: SiteWording): string =>
  (field === 'site_title' ? buildSiteTitle : buildMetaDescription)(property, wording);

const LENGTHS: Record<PricedField, number> = {
  site_title: TITLE_LENGTH,
  site_meta_description: META_DESCRIPTION_LENGTH,
};
/** A price after `for_the_price` in each language, because a colleague may have worked in another one. */
const NAMED_PRICE = / (?:por|for) (\S+ [\d.,]*\d)/g;

/** The property's text after its price was changed, shown or hidden. Everything else stays as the text has it. */
export function followPrice(field: PricedField, property: Property, now: Prices, wording: SiteWording): string {
  const text = property[field];
  const { sale_value, rental_value, site_publish_price } = now;
  if (text === buildPriced(field, property, wording))
    return buildPriced(field, { ...property, sale_value, rental_value, site_publish_price }, wording);
  const naming = (prices: Partial<Prices>): string =>
    text.replace(NAMED_PRICE, (named: string, amount: string) => {
      const price = (['sale_value', 'rental_value'] as const).find(
        (one) => property[one] && wording.money(property[one]) === amount,
      );
      if (!price) return named;
      return prices[price] ? named.replace(amount, () => wording.money(prices[price]!)) : '';
    });
  const named = naming(shownPrices(now));
  return named.length > Math.max(text.length, LENGTHS[field]) ? naming({}) : named;
}

type Part = string | number | false | null | undefined;

const sentence = (parts: readonly Part[]): string => parts.filter(Boolean).join(' ');

/** Joins the parts, without the last ones if the text gets too long. Parts such as prices are never cut. */
function fitting(length: number, parts: readonly Part[]): string {
  const given = parts.filter(Boolean);
  const kept = [...given];
  while (kept.length > 1 && sentence(kept).length > length) kept.pop();
  const text = sentence(kept).slice(0, length);
  return kept.length < given.length ? text.replace(/,$/, '') : text;
}

/** Cuts a text that is too long after its last whole word. */
export function cutToLength(text: string, length: number): string {
  return text.length <= length
    ? text
    : text
        .slice(0, length + 1)
        .replace(/[\s,;:-]+\S*$/, '')
        .slice(0, length);
}
