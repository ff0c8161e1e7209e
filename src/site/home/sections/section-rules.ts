import { inject } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import {
  type HighlightType,
  highlightTotals,
  type HomeSection,
  type HomeSectionType,
  isSiteAddress,
  sectionKinds,
} from '../site-configuration';

/** A kind of section that can be added. The name and subtitle are translation keys. */
export interface CardKind {
  name: string;
  subtitle: string;
  icon: string;
  type: 'highlights' | 'custom';
  highlight_type?: HighlightType;
}

const highlights = (highlight_type: HighlightType, icon: string, name: string = highlight_type): CardKind => ({
  name,
  subtitle: `subtitle_${highlight_type}`,
  icon,
  type: 'highlights',
  highlight_type,
});

const cardKinds: readonly CardKind[] = [
  highlights('mosaic', 'auto_awesome_mosaic'),
  highlights('main_highlight', 'chrome_reader_mode'),
  highlights('square', 'calendar_view_month', 'title_square'),
  highlights('columns', 'calendar_view_week'),
  { name: 'html_code', subtitle: 'subtitle_html', icon: 'code', type: 'custom' },
];

/** "sections" lists those that belong to every site. They can't be added. */
export const cardSegments = ['all', 'sections', 'contents', 'personalized'] as const;

export function filterCards(segment: string): readonly CardKind[] {
  const type = { contents: 'highlights', personalized: 'custom' }[segment];
  return cardKinds.filter((kind) => segment === 'all' || kind.type === type);
}

export function newSection({ type, highlight_type }: CardKind, name: string, position: number): HomeSection {
  return {
    active: true,
    name,
    subtitle: '',
    type,
    position,
    ...(highlight_type && { highlight_type, highlight: { total: highlightTotals[highlight_type] } }),
  };
}

export type SectionText = 'name' | 'title' | 'subtitle' | 'text' | 'button_label' | 'button_url';

const HEADINGS = ['title', 'subtitle'] as const;
const BUTTON = ['button_label', 'button_url'] as const;

/** The texts that each kind of section has. */
export const sectionTexts: Record<HomeSectionType, readonly SectionText[]> = {
  search_tags: HEADINGS,
  neighborhoods: HEADINGS,
  highlights: ['name', ...HEADINGS, ...BUTTON],
  financing_simulator: ['text', ...HEADINGS, ...BUTTON],
  brokers: ['text', ...HEADINGS, ...BUTTON],
  custom: ['name', ...HEADINGS],
};

/** The mistakes in a section's texts, as translation keys. */
export function sectionFaults(section: HomeSection): Partial<Record<SectionText, string>> {
  const { type, name, button_label = '', button_url = '' } = section;
  return {
    ...(sectionKinds[type].own && !name.trim() && { name: 'field_required' }),
    ...(button_url && !button_label.trim() && { button_label: 'field_required' }),
    ...((button_url || button_label.trim()) && !isSiteAddress(button_url) && { button_url: 'site_address_invalid' }),
  };
}

export const isFaulty = (section: HomeSection): boolean => Object.keys(sectionFaults(section)).length > 0;

export const drawingOf = ({ type, highlight_type }: HomeSection): string =>
  type === 'highlights' ? (highlight_type ?? '') : type;

/**
 * The texts on a section's card: its own ones, or the translated default of its kind. Texts that the agency has written
 * are never translated.
 */
export function sectionWords(
  section: HomeSection,
  translate: (key: string) => string,
): { title: string; subtitle: string } {
  const kind: { own: boolean; title?: string; description?: string } = sectionKinds[section.type];
  const highlight = drawingOf(section);
  const description = kind.description ?? (Object.hasOwn(highlightTotals, highlight) ? `subtitle_${highlight}` : '');
  return {
    title: section.title || (kind.title ? translate(kind.title) : section.name),
    subtitle: section.subtitle || (description && translate(description)),
  };
}

/** Returns a function for the translated title of a section. Call it in an injection context. */
export function sectionTitles(): (section: HomeSection) => string {
  const texts = inject(TranslateUtils);
  return (section) => sectionWords(section, (key) => texts.getTranslation(key)).title;
}
