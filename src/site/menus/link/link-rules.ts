import type { AgencyParameters } from '#core/agency/agency-parameters';
import { isSame } from '#core/offline/changed-parts';
import { siteAddress } from '#core/utils/site-address';
import { isUrl } from '#core/validation/validation-rules';
import { type PropertyOrderOption, propertyOrdersOf } from '../../settings/property-order';
import type { NeighborhoodGroup, SiteCustomLink, SiteLinkQueryParams, SiteLinkType } from '../site-menu';

/** The dialogs that the site can open. Their keys are translation keys, too. */
export const siteModals = [
  'site_modal_contact',
  'site_modal_advertise',
  'site_modal_find_property',
  'site_modal_financing',
  'site_modal_client_area',
];

export function linkTypeOf({ link_type, content_id, url, modal }: SiteCustomLink): SiteLinkType {
  if (link_type) return link_type;
  if (content_id) return 'page';
  if (url) return 'url';
  return modal ? 'modal' : 'property_filter';
}

/** The translation key of the first missing value; empty if the link is complete. */
export function linkFault(link: SiteCustomLink): string {
  switch (linkTypeOf(link)) {
    case 'page':
      return link.content_id ? '' : 'content_cannot_be_empty';
    case 'modal':
      return link.modal ? '' : 'site_link_modal_missing';
    case 'url':
      return isUrl(link.url?.trim() ?? '') ? '' : 'site_link_url_invalid';
    case 'property_filter':
      return '';
  }
}

/** The link to store, without the values of other types. */
export function settledLink(link: SiteCustomLink): SiteCustomLink {
  const link_type = linkTypeOf(link);
  return {
    link_type,
    query_params: link_type === 'property_filter' ? link.query_params : {},
    modal: link_type === 'modal' ? link.modal : '',
    ...(link_type === 'page' && { content_id: link.content_id ?? null }),
    ...(link_type === 'url' && { url: siteAddress(link.url ?? '', 'https') }),
  };
}

export function orderOptionsOf(
  { site_params }: Pick<AgencyParameters, 'site_params'>,
  language?: string,
): PropertyOrderOption[] {
  const orders = propertyOrdersOf(site_params, language);
  return [orders.default, ...orders.active, ...orders.inactive];
}

/** The link's order. If the agency no longer offers it, it is kept and shown by its key. */
export function chosenOrder(
  { order }: SiteLinkQueryParams,
  options: readonly PropertyOrderOption[],
): PropertyOrderOption | undefined {
  if (!order) return options.find((option) => option.default);
  const substitute = { name: order, value: order, default: false, active: false, order: 'asc', position: 0 } as const;
  return options.find(({ value }) => value === order) ?? substitute;
}

/** Adds the default order to a search when the editor opens. Returns the same object if nothing is missing. */
export function openedLink(link: SiteCustomLink, options: readonly PropertyOrderOption[]): SiteCustomLink {
  if (linkTypeOf(link) !== 'property_filter') return link;
  const chosen = chosenOrder(link.query_params, options);
  const query_params = {
    neighborhood: [],
    feature: {},
    ...link.query_params,
    ...(chosen && { order: chosen.value, direction: chosen.order }),
  };
  return isSame(query_params, link.query_params) ? link : { ...link, query_params };
}

export interface LinkNeighborhood {
  name: string;
  city: string;
}

export function ungrouped(groups: readonly NeighborhoodGroup[] = []): LinkNeighborhood[] {
  return groups.flatMap(({ city, neighborhoods }) => neighborhoods.map((name) => ({ name, city })));
}

/** Cities keep the order in which they were first chosen. */
export function groupedByCity(chosen: readonly LinkNeighborhood[]): NeighborhoodGroup[] {
  return [...new Set(chosen.map(({ city }) => city))].map((city) => ({
    city,
    neighborhoods: [...new Set(chosen.filter((one) => one.city === city).map(({ name }) => name))],
  }));
}
