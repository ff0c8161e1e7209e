/**
 * Supplies the choices for language, currency, country and time zone, each as a shown name with
 * its stored value. A lookup by kind runs a function that builds the list anew, and the search for
 * a single option goes through the same lookup. An unknown kind or value gives undefined instead
 * of an error.
 */
export interface RegionalOption {
  name: string;
  /** The value to store. */
  reference: string;
}

type RegionalKind = 'language' | 'currency' | 'local' | 'timezone';

const named = (names: Readonly<Record<string, string>>): readonly RegionalOption[] =>
  Object.entries(names).map(([reference, name]) => ({ name, reference }));

/**
 * Each list is a function, so the time zones are read from the browser only when that kind is
 * requested.
 */
const lists: Record<RegionalKind, () => readonly RegionalOption[]> = {
  language: () => named({ 'en-US': 'English (US)', 'pt-BR': 'Português (BR)' }),
  currency: () => named({ real: 'Real (R$)', dollar: 'Dollar ($)', euro: 'Euro (€)' }),
  // The countries whose phone format is supported.
  local: () =>
    named({
      'pt-BR': 'Brasil',
      'en-US': 'United States',
      'pt-PT': 'Portugal',
      'es-ES': 'España',
      'fr-FR': 'France',
      'it-IT': 'Italia',
    }),
  // Only the name loses its underscores: `America/New_York` is stored as it is and shown as
  // "America/New York".
  timezone: () =>
    Intl.supportedValuesOf('timeZone').map((reference) => ({ name: reference.replaceAll('_', ' '), reference })),
};

/** The options of the regional settings. Languages and countries are named in their own language. */
export const RegionalSettingsOptions = {
  // `hasOwn` keeps inherited names such as "toString" from passing as a kind, since any string may
  // come in.
  getRegionalSettingsList(kind: string): readonly RegionalOption[] | undefined {
    return Object.hasOwn(lists, kind) ? lists[kind as RegionalKind]() : undefined;
  },

  getNameRegionalSettingByValue(value: string, kind: string): RegionalOption | undefined {
    return this.getRegionalSettingsList(kind)?.find(({ reference }) => reference === value);
  },
};
