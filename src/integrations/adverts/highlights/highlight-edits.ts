import type { Property } from '#properties/property';
import type { HighlightSlot, SiteHighlights } from '#site/highlights/site-highlights';
import type { Edit } from '../pending-edits';

export const BANNER = 'banner';

type SlotsEdit = Edit<HighlightSlot[]>;

export const without =
  (propertyId: string): SlotsEdit =>
  (slots) =>
    slots.map((slot) => (String(slot.property?.db_id) === propertyId ? { property: null } : slot));

/** A property can have only one place in a section. */
export const placed =
  (property: Property, index: number): SlotsEdit =>
  (slots) =>
    without(String(property.db_id))(slots).with(index, { property });

/** Positions start at 1. The places in between move up or down. */
export const moved =
  (before: number, current: number): SlotsEdit =>
  (slots) =>
    slots.toSpliced(before - 1, 1).toSpliced(current - 1, 0, slots[before - 1]!);

/** Applies an edit to one section of the site or to its banner. */
export function inSection(sectionId: string | number, edit: SlotsEdit): Edit<SiteHighlights> {
  return (site) => {
    if (sectionId === BANNER)
      return {
        ...site,
        sitePages: { ...site.sitePages, banner: { properties: edit(site.sitePages.banner.properties) } },
      };
    const sections = Object.entries(site.sections).map(([name, section]) => [
      name,
      section.db_id === sectionId
        ? { ...section, highlight: { properties: edit(section.highlight.properties) } }
        : section,
    ]);
    return { ...site, sections: Object.fromEntries(sections) as SiteHighlights['sections'] };
  };
}
