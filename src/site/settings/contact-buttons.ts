import { differ } from '#core/utils/differ';

export const contactKinds = ['whatsapp', 'phone'] as const;
export type ContactChannel = (typeof contactKinds)[number];

/** Which phone number the site's contact buttons use. */
export type ContactButtons = Partial<
  Record<
    | `show_realtor_${ContactChannel}`
    | `show_real_estate_${ContactChannel}`
    | `show_real_estate_${ContactChannel}_if_not_realtor`,
    boolean
  >
>;

/** No number, the broker's or the agency's. Each value is also the translation key of its name. */
export const contactChoices = (kind: ContactChannel) =>
  ['none', `show_realtor_${kind}`, `show_real_estate_${kind}`] as const;

export function getTypeSelected(buttons: ContactButtons, kind: ContactChannel): string {
  const [none, ...owners] = contactChoices(kind);
  return owners.find((owner) => buttons[owner]) ?? none;
}

export function withContactChoice(buttons: ContactButtons, kind: ContactChannel, choice: string): ContactButtons {
  const [, broker, agency] = contactChoices(kind);
  const fallback = choice === broker && !!buttons[`${agency}_if_not_realtor`];
  return {
    ...buttons,
    [broker]: choice === broker,
    // With the broker's number, the agency's is only used if `fallback` is on.
    [agency]: choice === agency || fallback,
    [`${agency}_if_not_realtor`]: fallback,
  };
}

/** The edited choices, each with all its switches, because these depend on each other. */
export function editedChoices(buttons: ContactButtons, before: ContactButtons): ContactButtons {
  const choiceIn = (from: ContactButtons, kind: ContactChannel): [string, boolean | undefined][] =>
    Object.entries(from).filter(([name]) => name.includes(`_${kind}`));
  const edited = contactKinds.filter((kind) => differ(choiceIn(buttons, kind), choiceIn(before, kind)));
  return Object.fromEntries(edited.flatMap((kind) => choiceIn(buttons, kind)));
}

/** Sets whether the agency's number is used for properties without a broker. */
export function withAgencyFallback(buttons: ContactButtons, kind: ContactChannel, on: boolean): ContactButtons {
  return { ...buttons, [`show_real_estate_${kind}`]: on, [`show_real_estate_${kind}_if_not_realtor`]: on };
}
