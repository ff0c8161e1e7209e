import { fill } from '#core/utils/fill';
import type { SiteCustomLink } from '../menus/site-menu';
import type { Stamped } from '../stamp';

/** How many places for properties each kind of highlights has. */
export const highlightTotals = { mosaic: 16, main_highlight: 8, square: 6, columns: 8 } as const;
export type HighlightType = keyof typeof highlightTotals;

interface SectionKind {
  /** The keys of what stands on the section's card. Without one, the section's own name does, or what its highlights say. */
  title?: string;
  description?: string;
  /** People add and delete these; the others come with the site. */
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

/** One section of the site's home page. */
export interface HomeSection {
  /** Missing until the server knows the section. The properties of its places are addressed by it. */
  db_id?: number;
  type: HomeSectionType;
  name: string;
  /** Stand instead of the kind's own texts when they aren't empty. */
  title?: string;
  subtitle?: string;
  active: boolean;
  /** From 1. */
  position: number;
  highlight_type?: HighlightType | null;
  highlight?: { total: number } | null;
  background?: boolean;
  /** A few lines below the subtitle. */
  text?: string;
  /** A button at the section's end, and where it leads. */
  button_label?: string;
  button_url?: string;
  /** Stored text; the product never runs it. */
  custom_html?: string;
  [more: string]: unknown;
}

/** The pictures of the site, each an address in the field of its name. */
export const siteImages = ['land', 'logo', 'logo_inner', 'logo_footer', 'favicon', 'pin'] as const;
export type SiteImage = (typeof siteImages)[number];

/** A button of the agency's own on the home page. */
export interface HomeButton {
  label: string;
  /** "property_filter" stands beside the search, any other in the header. */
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

/** A text of the site that the agency words itself. */
export interface SiteTextField {
  field_id: string;
  /** A translation key, like the names of the groups. */
  title: string;
  type: 'textarea' | '';
  value: string;
}
export type SiteTexts = Record<string, SiteTextField[]>;

/** The layouts that a site can have. Their names are shown as they are. */
export const layoutList: readonly { name: string }[] = [
  { name: 'Alameda' },
  { name: 'Avenida' },
  { name: 'Largo' },
  { name: 'Mirante' },
  { name: 'Praça' },
];

/** What a new site shows. */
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

/** The section with other highlights. Nothing of the old ones stays. */
export function withHighlightType(section: HomeSection, type: HighlightType): HomeSection {
  return { ...section, highlight_type: type, highlight: { total: highlightTotals[type] } };
}

/** What a visitor's click may lead to: the web, or a page of the site itself. */
export const isSiteAddress = (address: string): boolean => /^(https?:\/\/|\/)\S*$/i.test(address);
