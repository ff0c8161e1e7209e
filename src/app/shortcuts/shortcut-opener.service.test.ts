/*
 * Checks that two methods of ShortcutOpener fetch a record by its key and pass the right screen to
 * Navigation, with HTTP and navigation replaced by test doubles.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Navigation } from '#core/navigation/navigation.service';
import { ShortcutOpener } from './shortcut-opener.service';

it.each([
  ['showEmailDetails', '/email/k7', 'EmailDetailsComponent'],
  ['showNotaFiscal', '/nota-fiscal/k7', 'NotaFiscalFormComponent'],
] as const)('%s reads %s and opens it', async (show, path, screen) => {
  const openModal = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting(), { provide: Navigation, useValue: { openModal } }],
  });
  // Not awaited yet: the promise can't settle until the request below has been answered.
  const shown = TestBed.inject(ShortcutOpener)[show]('k7');
  TestBed.inject(HttpTestingController)
    .expectOne(({ url }) => url.endsWith(`/v1${path}`))
    .flush('{}');
  await shown;
  // Only the screen, the first argument, is compared.
  expect(openModal.mock.calls[0]![0]).toBe(screen);
});
