/*
 * Drives `TextsService` with a stubbed `fetch` and checks the result through its language signal
 * and ngx-translate. The first test answers requests by hand, so it can look at the texts while a
 * file is still on its way. The second answers at once and changes only the account type. In both,
 * a choice must be written before the call that reads it.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { forgetChoice, writeChoice } from '#core/choices/local-choices';
import { accountType, userLanguage } from '#core/choices/shared-choices';
import { TextsService } from './texts.service';

afterEach(() => {
  forgetChoice(userLanguage);
  forgetChoice(accountType);
  vi.unstubAllGlobals();
});

it('changes the language when its file has loaded, and keeps the old one if that fails', async () => {
  // Holds each request open until the test answers it. By order of request, 0 is English, 1 is
  // Portuguese and 2 is the second try for English.
  const files: { address: string; arrive: (reply: Response) => void }[] = [];
  vi.stubGlobal('fetch', (address: string) => new Promise((arrive) => files.push({ address, arrive })));
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const [texts, translate] = [TestBed.inject(TextsService), TestBed.inject(TranslateService)];
  const shown = (): string[] => [texts.language(), translate.instant('home') as string];

  writeChoice(userLanguage, 'en-US');
  texts.start({ en: { sign_in: 'Sign in' }, pt: { sign_in: 'Entrar' } });
  // The sign-in screens don't wait for the language file.
  writeChoice(userLanguage, 'pt-BR');
  texts.follow();
  expect([texts.language(), translate.instant('sign_in')]).toEqual(['pt', 'Entrar']);
  files[1]!.arrive(Response.json({ home: 'Início' }));
  await texts.complete();

  writeChoice(userLanguage, 'en-US');
  // The English request from the start is still open, so this call joins it instead of sending
  // another. A file has loaded by now, so the language no longer changes at once.
  texts.follow();
  expect(shown()).toEqual(['pt', 'Início']);
  files[0]!.arrive(new Response(null, { status: 503 }));
  await texts.complete();
  expect(shown()).toEqual(['pt', 'Início']);

  // The failed request was forgotten, so this call sends a new one, at index 2.
  const again = texts.complete();
  files[2]!.arrive(Response.json({ home: 'Home' }));
  await again;
  expect(shown()).toEqual(['en', 'Home']);
});

it('has other words for a firm of services, and forgets them in an agency', async () => {
  const file = { account: 'Agency', account_of_firm: 'Company' };
  vi.stubGlobal('fetch', () => Promise.resolve(Response.json(file)));
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const [texts, translate] = [TestBed.inject(TextsService), TestBed.inject(TranslateService)];
  writeChoice(userLanguage, 'en-US');
  texts.start({ en: {}, pt: {} });
  // One file serves all three calls: `complete` chooses the words again from the loaded texts. For
  // an agency, the file's own `account` overwrites the firm's word.
  const wordIn = async (type: string): Promise<unknown> => {
    writeChoice(accountType, type);
    await texts.complete();
    return translate.instant('account');
  };
  expect([await wordIn('saas'), await wordIn('estate_agent'), await wordIn('saas')]).toEqual([
    'Company',
    'Agency',
    'Company',
  ]);
});
