export interface RegionalOption {
  name: string;
  /** What is stored. */
  reference: string;
}

type RegionalKind = 'language' | 'currency' | 'local' | 'timezone';

const named = (names: Readonly<Record<string, string>>): readonly RegionalOption[] =>
  Object.entries(names).map(([reference, name]) => ({ name, reference }));

const lists: Record<RegionalKind, () => readonly RegionalOption[]> = {
  language: () => named({ 'pt-BR': 'Português (BR)', 'en-US': 'English (US)' }),
  currency: () => named({ real: 'Real (R$)', dollar: 'Dollar ($)', euro: 'Euro (€)' }),
  // The countries whose way of writing phone numbers is known.
  local: () =>
    named({
      'pt-BR': 'Brasil',
      'en-US': 'United States',
      'pt-PT': 'Portugal',
      'es-ES': 'España',
      'fr-FR': 'France',
      'it-IT': 'Italia',
    }),
  timezone: () =>
    Intl.supportedValuesOf('timeZone').map((reference) => ({ name: reference.replaceAll('_', ' '), reference })),
};

/** What people choose from for their language and country, each by the name that is known there. */
export const RegionalSettingsOptions = {
  getRegionalSettingsList(kind: string): readonly RegionalOption[] | undefined {
    return Object.hasOwn(lists, kind) ? lists[kind as RegionalKind]() : undefined;
  },

  getNameRegionalSettingByValue(value: string, kind: string): RegionalOption | undefined {
    return this.getRegionalSettingsList(kind)?.find(({ reference }) => reference === value);
  },
};
