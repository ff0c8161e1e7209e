import type { SiteParameters } from '#core/agency/agency-parameters';
import { differ } from '#core/utils/differ';
import { editedOver } from '#core/utils/edited-over';
import { type HomeSection, layoutList, type SiteConfiguration, type SiteTexts } from './site-configuration';

/** The site's layout. Sites that never chose one have the first. */
export const layoutOf = (site: SiteParameters | undefined): string => site?.site_layout || layoutList[0]!.name;

/** The fourth layout shows its picture without a title. */
export const showsTextGroup = (group: string, layout: string): boolean =>
  group !== 'main_title' || layout !== layoutList[3]!.name;

export function withSearchType(
  home: SiteConfiguration,
  search_type: SiteConfiguration['search_type'],
): SiteConfiguration {
  return { ...home, search_type, ...(search_type === 'banner' && { banner: { total: 8 } }) };
}

/** The home page with these sections, numbered from 1 without gaps. */
export function withSections(home: SiteConfiguration, sections: readonly HomeSection[]): SiteConfiguration {
  return { ...home, sections: sections.map((section, i) => ({ ...section, position: i + 1 })) };
}

/** A new section gets a negative key until it is saved, so that its card can be identified while others move. */
export function withNewSection(home: SiteConfiguration, section: HomeSection): SiteConfiguration {
  const db_id = Math.min(0, ...home.sections.map((other) => other.db_id ?? 0)) - 1;
  return withSections(home, [...home.sections, { ...section, db_id }]);
}

const isSaved = ({ db_id = 0 }: HomeSection): boolean => db_id > 0;

/** The home page to send. New sections have no key, because the server assigns it. */
export function homeToSave(home: SiteConfiguration): SiteConfiguration {
  const withoutKey = ({ db_id: _, ...section }: HomeSection): HomeSection => section as HomeSection;
  return { ...home, sections: home.sections.map((section) => (isSaved(section) ? section : withoutKey(section))) };
}

const keysOf = ({ sections }: SiteConfiguration): (number | undefined)[] => sections.map(({ db_id }) => db_id);

/** Merges the user's changes since `before` into the home page that a colleague has saved. */
export function withOwnHome(
  before: SiteConfiguration,
  own: SiteConfiguration,
  now: SiteConfiguration,
): SiteConfiguration {
  const byKey = ({ sections }: SiteConfiguration): Map<number | undefined, HomeSection> =>
    new Map(sections.map((section) => [section.db_id, section]));
  const [known, latest] = [byKey(before), byKey(now)];
  const kept = own.sections.flatMap((section): HomeSection[] => {
    const [first, theirs] = [known.get(section.db_id), latest.get(section.db_id)];
    if (first && theirs) return [editedOver(section, first, theirs)];
    // A colleague has deleted this section. Only add it again if the user has edited it.
    return first && !differ({ ...section, position: 0 }, { ...first, position: 0 }) ? [] : [section];
  });
  const added = now.sections.filter(({ db_id }) => !known.has(db_id));

  // If the user has moved sections, their order is used. New sections come last.
  const ownKeys = keysOf(own);
  const unmoved = keysOf(before).filter((key) => ownKeys.includes(key));
  const order = differ(ownKeys.slice(0, unmoved.length), unmoved) ? ownKeys : keysOf(now);
  const placeOf = ({ db_id }: HomeSection): number => (order.includes(db_id) ? order.indexOf(db_id) : order.length);
  const sections = [...kept, ...added].sort((one, other) => placeOf(one) - placeOf(other));
  return withSections(editedOver(own, before, now), sections);
}

/** Merges the texts that the user has changed since `before` into the latest ones. */
export function withOwnTexts(before: SiteTexts, own: SiteTexts, now: SiteTexts): SiteTexts {
  const changedTexts = Object.entries(own).map(([group, fields]) => [
    group,
    fields.map((field, i) => (differ(field, before[group]?.[i]) ? field : (now[group]?.[i] ?? field))),
  ]);
  return Object.fromEntries(changedTexts) as SiteTexts;
}
