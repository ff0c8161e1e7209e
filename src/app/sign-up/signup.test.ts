/*
 * Checks the nickname and name-splitting helpers directly, and the body that `createAccount` sends
 * through Angular's HTTP testing backend, which records requests instead of sending them.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { emptyAnswers, fillProfile, suggestNickname } from './signup';
import { SignupService } from './signup.service';

// The rows cover accents, a trailing space, a surname of several words of which only the last
// counts, equal names that appear once, and empty names.
it.each([
  ['Vera', 'Lúcia', 'vera.lucia'],
  ['José ', 'da Conceição Araújo', 'jose.araujo'],
  ['Ana', 'Ana', 'ana'],
  ['', '', ''],
])('offers %s %s the nickname "%s"', (firstname, lastname, nickname) => {
  expect(suggestNickname({ ...emptyAnswers().profile, firstname, lastname })).toBe(nickname);
});

// Only the first space splits the name, and the phones stay, as the known profile has none.
it('splits a known full name into first and last name', () => {
  const { profile } = emptyAnswers();
  expect(fillProfile(profile, { fullname: 'Ana Martins Dias' })).toMatchObject({
    firstname: 'Ana',
    lastname: 'Martins Dias',
    phones: profile.phones,
  });
});

it('tells the server whether the user already has an account', () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const signup = { email: 'eva@agencia.exemplo', profile: {} };
  const config = emptyAnswers().initialConfig;
  const service = TestBed.inject(SignupService);
  const http = TestBed.inject(HttpTestingController);
  // `expectOne` fails unless exactly one request matches. It gets no reply, because only its body
  // matters here.
  const sent = (known: boolean): unknown => {
    service.createAccount(signup, { password: 'segredo' }, known, config).subscribe();
    return JSON.parse(http.expectOne((request) => request.url.endsWith('/signup')).request.body as string);
  };
  // `toEqual` also proves that the flag is absent for a new user: `userAlreadyHasAccount: false`
  // in the body would fail.
  expect(sent(false)).toEqual({ signup: { ...signup, password: 'segredo' }, initial_config: config });
  expect(sent(true)).toMatchObject({ signup: { userAlreadyHasAccount: true } });
});
