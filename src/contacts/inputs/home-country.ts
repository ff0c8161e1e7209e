import { inject } from '@angular/core';
import { UserSettingsService } from '#core/language/user-settings.service';
import { countries, type Country } from '#widgets/fields/phone/countries';

const OF_LANGUAGE: Partial<Record<string, string>> = { 'en-US': 'us', 'pt-BR': 'br', 'pt-PT': 'pt' };

/** The country of new phones, by the user's language; empty for others. Call it in an injection context. */
export function homeCountry(): Country {
  const code = OF_LANGUAGE[inject(UserSettingsService).getLanguage()];
  return countries.find(({ alpha2Code }) => alpha2Code === code) ?? { alpha2Code: '', country_code: '' };
}
