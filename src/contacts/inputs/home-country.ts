import type { PhoneEntry } from '#core/user/user-profile';

type PhoneCountry = Pick<PhoneEntry, 'country_code' | 'alpha2Code'>;

const HOME: Record<string, PhoneCountry> = {
  'en-US': { country_code: '+1', alpha2Code: 'us' },
  'pt-BR': { country_code: '+55', alpha2Code: 'br' },
  'pt-PT': { country_code: '+351', alpha2Code: 'pt' },
};

/** The country that a new phone is in, by the user's language; of other languages nothing is assumed. */
export function homeCountry(language: string): PhoneCountry {
  return HOME[language] ?? { country_code: '', alpha2Code: '' };
}
