import { fill } from '#core/utils/fill';
import type { SiteCustomLink } from '../menus/site-menu';
import type { Stamped } from '../stamp';

/** The number of places for each kind of highlights. */
export const highlightTotals = { mosaic: 16, main_highlight: 8, square: 6, columns: 8 } as const;
export type HighlightType = keyof typeof highlightTotals;

interface SectionKind {
  /**
   * Translation keys for the section's card. Without them it shows the section's own name, or the description of its
   * highlights.
   */
  title?: string;
  description?: string;
  /** Users can add and delete these sections. Others belong to every site. */
  own: boolean;
}

export const sectionKinds = {
  search_tags: { title: 'search_tags_title', description: 'search_tags_description', own: false },
  neighborhoods: { title: 'neighborhoods', description: 'neighborhoods_description', own: false },
  highlights: { own: true },
  financing_simulator: {
    title: 'financing_simulator_title',
    description: 'financing_simulator_description',
    own: false,
  },
  brokers: { title: 'brokers_title', description: 'brokers_description', own: false },
  custom: { own: true },
} as const satisfies Record<string, SectionKind>;
export type HomeSectionType = keyof typeof sectionKinds;

/** A section of the site's home page. */
export interface HomeSection {
  /** Missing until the section is stored. The places for properties are addressed by it. */
  db_id?: number;
  type: HomeSectionType;
  name: string;
  /** Replace the default texts of the section's kind if they aren't empty. */
  title?: string;
  subtitle?: string;
  active: boolean;
  /** Starts at 1. */
  position: number;
  highlight_type?: HighlightType | null;
  highlight?: { total: number } | null;
  background?: boolean;
  /** A short text below the subtitle. */
  text?: string;
  /** A button at the end of the section, and its link. */
  button_label?: string;
  button_url?: string;
  /** Only stored: this product never runs the code. */
  custom_html?: string;
  [more: string]: unknown;
}

/** The pictures of the site. Each has a field of this name with its URL. */
export const siteImages = ['land', 'logo', 'logo_inner', 'logo_footer', 'favicon', 'pin'] as const;
export type SiteImage = (typeof siteImages)[number];

/** The agency's own button on the home page. */
export interface HomeButton {
  label: string;
  /** "property_filter" places it beside the search, "header" in the header. */
  button_type: 'property_filter' | 'header';
  link: SiteCustomLink;
}

/** The home page of the agency's web site. */
export interface SiteConfiguration extends Record<SiteImage, string>, Stamped {
  header_background: 'transparent' | 'white';
  search_type: 'ungrouped_buttons' | 'grouped_buttons' | 'banner';
  banner: { total: number };
  home_button: HomeButton | null;
  sections: HomeSection[];
}

/** A text of the site that the agency can change. */
export interface SiteTextField {
  field_id: string;
  /** A translation key. The names of the groups are translation keys as well. */
  title: string;
  type: 'textarea' | '';
  value: string;
}
export type SiteTexts = Record<string, SiteTextField[]>;

/** The available layouts. Their names aren't translated. */
export const layoutList: readonly { name: string }[] = [
  { name: 'Alameda' },
  { name: 'Avenida' },
  { name: 'Largo' },
  { name: 'Mirante' },
  { name: 'Praça' },
];

/** The sections of a new site. */
const usualSections: readonly HomeSection[] = [
  { type: 'search_tags', name: 'search_tags' },
  {
    type: 'highlights',
    name: 'Destaques',
    highlight_type: 'mosaic',
    highlight: { total: highlightTotals.mosaic },
  } as const,
  { type: 'neighborhoods', name: 'neighborhoods' },
  { type: 'financing_simulator', name: 'financing_simulator' },
  { type: 'brokers', name: 'brokers' },
].map((section, i) => ({ subtitle: '', active: true, ...section, db_id: i + 1, position: i + 1 }) as HomeSection);

export function fillSiteConfiguration(given: Partial<SiteConfiguration> = {}): SiteConfiguration {
  return fill<SiteConfiguration>(
    {
      header_background: 'transparent',
      search_type: 'ungrouped_buttons',
      banner: { total: 8 },
      home_button: null,
      land: '',
      logo: '',
      logo_inner: '',
      logo_footer: '',
      favicon: '',
      pin: '',
      sections: [...usualSections],
    },
    given,
  );
}

/** The section with other highlights, without the places of the previous ones. */
export function withHighlightType(section: HomeSection, type: HighlightType): HomeSection {
  return { ...section, highlight_type: type, highlight: { total: highlightTotals[type] } };
}

/** Whether a link is safe: a web address, or a page of the site itself. */
export const isSiteAddress = (address: string): boolean => /^(https?:\/\/|\/)\S*$/i.test(address);
