import type { SiteParameters } from '#core/agency/agency-parameters';
import { type HomeSection, layoutList, type SiteConfiguration, siteImages } from './site-configuration';

/** A site that never chose has the first. */
export const layoutOf = (site: SiteParameters | undefined): string => site?.site_layout || layoutList[0]!.name;

/** The fourth layout shows its picture alone, without a title over it. */
export const showsTextGroup = (group: string, layout: string): boolean =>
  group !== 'main_title' || layout !== layoutList[3]!.name;

export function withSearchType(
  home: SiteConfiguration,
  search_type: SiteConfiguration['search_type'],
): SiteConfiguration {
  return { ...home, search_type, ...(search_type === 'banner' && { banner: { total: 8 } }) };
}

/** The sections in this order, numbered from 1 without gaps. */
export function withSections(home: SiteConfiguration, sections: readonly HomeSection[]): SiteConfiguration {
  return { ...home, sections: sections.map((section, i) => ({ ...section, position: i + 1 })) };
}

/** Until it is saved a new section has a key below zero, so that its card stays its own while others move. */
export function withNewSection(home: SiteConfiguration, section: HomeSection): SiteConfiguration {
  const db_id = Math.min(0, ...home.sections.map((other) => other.db_id ?? 0)) - 1;
  return withSections(home, [...home.sections, { ...section, db_id }]);
}

const isSaved = ({ db_id = 0 }: HomeSection): boolean => db_id > 0;

/** What is sent: the server gives new sections their keys. */
export function homeToSave(home: SiteConfiguration): SiteConfiguration {
  const withoutKey = ({ db_id: _, ...section }: HomeSection): HomeSection => section as HomeSection;
  return { ...home, sections: home.sections.map((section) => (isSaved(section) ? section : withoutKey(section))) };
}

/** A replaced or deleted file changes its address. Pictures that still have the old one follow it. */
export function withMovedPictures(
  home: SiteConfiguration,
  before: SiteConfiguration,
  now: SiteConfiguration,
): SiteConfiguration {
  const moved = siteImages.filter((image) => home[image] === before[image]).map((image) => [image, now[image]]);
  return { ...home, ...(Object.fromEntries(moved) as Partial<SiteConfiguration>) };
}
