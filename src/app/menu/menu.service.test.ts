/*
 * Runs the real menu and integration services against a simulated server and follows one entry
 * through three states: integration inactive, switched on, and no longer tracked. The order of the
 * answers matters, since each one must meet a request that is already waiting.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { AgencySession } from '#app/root/agency-session.service';
import { SignOutService } from '#app/sign-in/sign-out.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { Navigation } from '#core/navigation/navigation.service';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import type { Integration } from '#integrations/integration';
import { IntegrationsService } from '#integrations/integrations.service';
import { SupportChat } from '#platform/support-chat/support-chat';
import { MenuService } from './menu.service';

it('shows the service invoices only if the agency has their integration', () => {
  // An administrator passes the entry's check of rights even with empty rules, so only the
  // integration decides the result.
  const session = { accountType: () => 'estate_agent', userRules: () => ({}), userIsAdmin: () => true };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: AgencySession, useValue: session },
      { provide: Navigation, useValue: { pageShown: NEVER } },
      { provide: SupportChat, useValue: { unreadCount: NEVER } },
      { provide: ConnectionStatusService, useValue: {} },
      { provide: PlatformService, useValue: {} },
      { provide: SignOutService, useValue: {} },
    ],
  });
  const offered = (): boolean => TestBed.inject(MenuService).mayOpen('notas-fiscais-page');
  // expectOne throws unless exactly one matching request is waiting, so each answer has to come
  // after the step that sends its request.
  const answer = (body: object): void =>
    TestBed.inject(HttpTestingController)
      .expectOne(({ url }) => url.endsWith('/integrations'))
      .flush(JSON.stringify(body));

  const leave = TestBed.inject(AgencyIntegrations).start();
  answer({ eNotas: { active: false } });
  expect(offered()).toBe(false);
  TestBed.inject(IntegrationsService)
    .updateIntegration({ active: true } as Integration)
    .subscribe();
  // This answers the update itself. The list is then requested again, and the next answer is the
  // one that makes the entry available.
  answer({ message: 'ok' });
  answer({ eNotas: { active: true } });
  expect(offered()).toBe(true);
  // After this call the integration no longer counts, although the last answer said it was active.
  leave();
  expect(offered()).toBe(false);
});
