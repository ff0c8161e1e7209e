import type { AgencyParameters, SiteParameters } from '#core/agency/agency-parameters';
import { editedGroups, editsOf } from '#core/utils/edited-over';
import { joinSitePropertyPath } from '#properties/site-url';
import { type ContactButtons, editedChoices } from './contact-buttons';

/** Search engines cut off longer descriptions. */
export const DESCRIPTION_LENGTH = 160;

/** The site parameters that the settings form edits. Other screens edit the rest. */
export interface SiteOptions {
  contact_buttons: ContactButtons;
  /** Receives a copy of the messages that visitors send with the site's forms. */
  form_email: string;
  form_webhook_url: string;
  meta_title: string;
  meta_description: string;
  meta_keywords: string;
  show_address: boolean;
}

const UNSET: SiteOptions = {
  contact_buttons: {},
  form_email: '',
  form_webhook_url: '',
  meta_title: '',
  meta_description: '',
  meta_keywords: '',
  show_address: false,
};

export function siteOptionsOf(site: SiteParameters = {}): SiteOptions {
  const known = Object.entries(UNSET).map(([key, unset]) => [key, site[key] ?? unset]);
  return Object.fromEntries(known) as SiteOptions;
}

/** Only the edited choices of the contact buttons are saved, and merged into the stored ones. */
export const NO_CHOICES = { contact_buttons: {} };

/** The edited values. Others may have been changed by colleagues, and are kept. */
export function siteEdits(options: SiteOptions, before: SiteOptions): Partial<SiteOptions> {
  const edits = editsOf(options, before);
  if (!edits.contact_buttons) return edits;
  return { ...edits, contact_buttons: editedChoices(options.contact_buttons, before.contact_buttons) };
}

export function withSiteEdits(options: SiteOptions, edits: Partial<SiteOptions>): SiteOptions {
  return { ...options, ...editedGroups(edits, NO_CHOICES, options) };
}

/** An example of a property's address on the agency's site. */
export function exampleAddress({ real_estate_data, site_params }: AgencyParameters): string {
  const base = { domain: real_estate_data?.site ?? '', addition: site_params?.site_url_addition ?? '', word: 'imovel' };
  return joinSitePropertyPath(base, ['casa-com-jardim']);
}
