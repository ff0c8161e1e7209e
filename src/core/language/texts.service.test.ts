import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { forgetChoice, writeChoice } from '#core/choices/local-choices';
import { userLanguage } from '#core/choices/shared-choices';
import { TextsService } from './texts.service';

afterEach(() => {
  forgetChoice(userLanguage);
  vi.unstubAllGlobals();
});

it('changes the language when its file has loaded, and keeps the old one if that fails', async () => {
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
  texts.follow();
  expect(shown()).toEqual(['pt', 'Início']);
  files[0]!.arrive(new Response(null, { status: 503 }));
  await texts.complete();
  expect(shown()).toEqual(['pt', 'Início']);

  const again = texts.complete();
  files[2]!.arrive(Response.json({ home: 'Home' }));
  await again;
  expect(shown()).toEqual(['en', 'Home']);
});
