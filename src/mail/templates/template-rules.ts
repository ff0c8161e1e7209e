import { hasProperties } from '#core/agency/has-properties';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import {
  isPlainGroup,
  PRODUCT,
  type TextTemplate,
  type TextTemplateField,
  type TextTemplateFieldGroups,
} from '../text-template';

const EXCERPT = 160;

/** The first words of a template, without markup. */
export function excerptOf({ body, group_name }: Pick<TextTemplate, 'body' | 'group_name'>): string {
  const apart = (markup: string): string => markup.replace(/<(\/?(p|div|li|h\d|td|th)|br)\b/gi, ' $&');
  const words = isPlainGroup(group_name)
    ? body
    : new DOMParser().parseFromString(apart(body), 'text/html').body.textContent.replace(/\s+/g, ' ').trim();
  return words.length > EXCERPT ? `${words.slice(0, EXCERPT)}...` : words;
}

/** The actions for a template. Those of the product can be restored, but not deleted. */
export function menuOf({
  template_default_id,
  user,
}: Pick<TextTemplate, 'template_default_id' | 'user'>): PopoverMenuItem[] {
  const more = template_default_id ? ['restore'] : user.name === PRODUCT ? [] : ['delete'];
  return ['edit', ...more].map((name) => ({ name, icon: name, enabled: true }));
}

export interface SelectedText {
  text: string;
  start: number;
  end: number;
}

/** Puts the sign before and after the selected text. Blanks at its ends stay outside, or WhatsApp ignores the signs. */
export function wrapSelection(selection: SelectedText, sign: string): SelectedText {
  const { text } = selection;
  const selected = text.slice(selection.start, selection.end);
  const words = selected.trim();
  if (!words) return selection;
  const start = selection.start + selected.indexOf(words);
  return replaceSelection({ text, start, end: start + words.length }, sign + words + sign);
}

export function replaceSelection({ text, start, end }: SelectedText, inserted: string): SelectedText {
  const caret = start + inserted.length;
  return { text: text.slice(0, start) + inserted + text.slice(end), start: caret, end: caret };
}

export interface FieldGroup {
  /** A translation key. */
  title: string;
  fields: TextTemplateField[];
}

const NOT_FOR_SAAS = ['property', 'owners', 'sellers', 'visit'];
const TITLES: Record<string, string> = { buyers_or_customers: 'contacts', real_estate: 'organization' };
const SAAS_TITLES: Record<string, string> = { ...TITLES, deal: 'deal_or_card', signature_and_sale: 'signature' };

/** The field groups for this type of agency, with the fields of each sorted by name. */
export function getFieldsOrdered(
  groups: TextTemplateFieldGroups,
  accountType: string,
  nameOf: (key: string) => string,
): FieldGroup[] {
  const isSaas = !hasProperties(accountType);
  const label = ({ name }: TextTemplateField): string => nameOf(name).toUpperCase();
  return Object.entries(groups)
    .filter(([key]) => !(isSaas && NOT_FOR_SAAS.includes(key)))
    .map(([key, fields]) => ({
      title: (isSaas ? SAAS_TITLES : TITLES)[key] ?? key,
      fields: fields.toSorted((one, other) => label(one).localeCompare(label(other))),
    }));
}
