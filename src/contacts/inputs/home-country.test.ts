import { TestBed } from '@angular/core/testing';
import { writeChoice } from '#core/choices/local-choices';
import { userLanguage } from '#core/choices/shared-choices';
import { homeCountry } from './home-country';

it.each([
  ['pt-BR', '+55'],
  ['pt-PT', '+351'],
  ['en-US', '+1'],
  ['es-AR', ''],
])('gives new phones of a user with the language %s the code "%s"', (language, code) => {
  writeChoice(userLanguage, language);
  expect(TestBed.runInInjectionContext(homeCountry).country_code).toBe(code);
});
