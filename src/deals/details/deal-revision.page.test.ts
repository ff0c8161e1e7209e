/*
 * Renders a revision of a deal and clicks its buttons, to prove that it neither writes nor
 * requests anything. Device, integrations, user and screen are stubs and HTTP goes to the testing
 * backend, but the permission store isn't replaced, so the page's effect on it can be seen before
 * and after the page is destroyed.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { fillContact } from '#contacts/contact';
import { Screen } from '#core/navigation/screen';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { IntegrationsService } from '#integrations/integrations.service';
import { Device } from '#platform/device/device';
import { type DealParticipant, fillDeal } from '../deal';
import { fillPipeline } from '../pipelines/pipeline';
import { DealRevisionPage } from './deal-revision.page';

it('sends no requests from a revision, and restores the access level afterwards', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: Device, useValue: {} },
      { provide: IntegrationsService, useValue: { getIntegrations: () => of({}) } },
      { provide: CurrentUserService, useValue: { user: signal(undefined) } },
      { provide: Screen, useValue: new Screen('page', 'DealRevisionPage', {}, () => undefined) },
    ],
  });
  const permissions = TestBed.inject(PermissionStoreService);
  // A function, because the same question is asked twice: while the page is open and after it is
  // gone.
  const mayWrite = (): unknown =>
    permissions.hasOneDefined({ permission_at: 'deal', permissions_needed: ['read_write'] });
  // Without a level that allows writing, the first expectation would hold even if the page
  // suspended nothing.
  permissions.define({ at: 'deal', access_level: 'admin' });
  const page = TestBed.createComponent(DealRevisionPage);
  const participant = { participant_id: '4', participant_type: 'lead', name: 'Rui Lima' } as DealParticipant;
  // Stage 1 is the key of the pipeline at position 1, so "Etapa 1" must be marked as current
  // below.
  page.componentRef.setInput('deal', {
    deal: fillDeal({ db_id: '7', title: 'Casa', stage: 1, participants: [participant] }),
    contact: fillContact({ type: 'lead', code: '12', fullname: '-', email: 'ana@casa.com' }),
    pipelines: [1, 2].map((position) => fillPipeline({ db_id: position, position, name: `Etapa ${position}` })),
  });
  await page.whenStable();
  const host = page.nativeElement as HTMLElement;
  expect(mayWrite()).toBe(false);
  expect(host.querySelector('deal-contact b')!.textContent).toBe('code 12');
  expect(host.querySelector('.button-favorite, deal-property-profile, deal-visits')).toBeNull();

  // The contact can still be reached.
  for (const button of host.querySelectorAll<HTMLElement>('button:not(deal-contact *)')) button.click();
  await page.whenStable();
  // Throws if a request is still open. Nothing here answers requests, so a single one fails the
  // test.
  TestBed.inject(HttpTestingController).verify();
  expect(host.querySelector('deal-participants-info')!.textContent).toContain('Rui Lima');
  expect(host.querySelector('[aria-current=step]')!.textContent).toContain('Etapa 1');
  // Runs the callback that the page registered with its `DestroyRef`.
  page.destroy();
  expect(mayWrite()).toBe(true);
});
