import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import type { BareField, TextTemplateTransformLink } from '#mail/text-template';
import { fieldOf } from './template-fields.ts';
import { fillingOf } from './template-values.ts';

/** Finds the current values of unfilled fields, and the records that lack them. */
export function bareFields(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  fields: readonly string[],
  link: TextTemplateTransformLink,
): BareField[] {
  const language = agencyLanguage(services, call.database);
  const { values, records, parties } = fillingOf(services, call, link, language);
  // The template may be in the other language, in which these fields have other names.
  const others = fillingOf(services, call, link, language.startsWith('en') ? 'pt-BR' : 'en').parties;
  return fields.map((field) => {
    const party = [...parties, ...others].find((one) => one.field === field);
    const own = fieldOf(field);
    const value = party?.value ?? (own && values[own.parameter]) ?? '';
    const record = party ? party.record : own && records[own.group];
    return { field, value, label: (party ?? own)?.label ?? '', ...(record && { record }) };
  });
}
