import type { Integrations } from '#integrations/integration';
import type { Property } from '../../property';
import { cutToLength, META_DESCRIPTION_LENGTH, TITLE_LENGTH } from './automatic-texts';
import { markupToText, textToMarkup } from '#core/markup/plain-markup';

export const aiFields = ['description', 'site_description', 'site_title', 'site_meta_description'] as const;
export type AiField = (typeof aiFields)[number];
export type WrittenTexts = Partial<Pick<Property, AiField>>;

export interface AiOption {
  name: AiField;
  template_id: string;
}

/** The key of the agency's template for the text. */
export function templateOf(field: string, { openai }: Integrations): string {
  return openai?.[`template_${field as AiField}`]?.db_key ?? '';
}

/** Whether the save should let the AI service write this text. Texts by users stay. */
export function isAiWrittenField(field: AiField, integrations: Integrations, property: Property): boolean {
  return (
    !!integrations.openai?.active &&
    property.active &&
    !!templateOf(field, integrations) &&
    !markupToText(property[field])
  );
}

/** Adapts the service's answer to the field: plain text of limited length, or markup. */
export function fitAnswer(field: string, answer: string): string {
  const length = { site_title: TITLE_LENGTH, site_meta_description: META_DESCRIPTION_LENGTH }[field];
  if (length) return cutToLength(markupToText(answer).replace(/\s+/g, ' '), length);
  return /<\/\w+>/.test(answer) ? answer : textToMarkup(answer);
}

/** Uses the description for the site, unless the site has its own or the AI service writes one. */
export function withSiteDescription(
  texts: WrittenTexts,
  property: Property,
  options: readonly AiOption[],
): WrittenTexts {
  const borrows =
    texts.description && !property.site_description && !options.some(({ name }) => name === 'site_description');
  return borrows ? { ...texts, site_description: texts.description } : texts;
}
