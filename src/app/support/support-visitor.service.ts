/*
 * Starts the support chat according to the session's state: with the user's data once the session
 * is ready, or anonymously after a sign-out. An effect follows the state, and #userStarted keeps a
 * user's chat from being started twice. The agency's data follows later, as it has to be requested
 * first.
 */
import { effect, inject, Injectable, untracked } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AgencySession } from '#app/root/agency-session.service';
import { RealEstateService } from '#core/agency/real-estate.service';
import { writeChoice } from '#core/choices/local-choices';
import { supportChatRefresh } from '#core/choices/shared-choices';
import type { CurrentUser } from '#core/user/user-profile';
import { siteAddress } from '#core/utils/site-address';
import { SupportChat } from '#platform/support-chat/support-chat';
import { agencyFacts, userFacts } from './support-facts';

/** Tells the support chat who the user is. The app works without it. */
@Injectable({ providedIn: 'root' })
export class SupportVisitor {
  readonly #chat = inject(SupportChat);
  readonly #session = inject(AgencySession);
  readonly #agencies = inject(RealEstateService);
  /**
   * True from the start of a user's chat until the sign-out. An anonymous start leaves it false,
   * so a later sign-in can still start the chat with a token.
   */
  #userStarted = false;

  constructor() {
    effect(() => {
      const state = this.#session.state();
      // Only the state may run the effect again, not signals that are read while the chat starts.
      untracked(() => {
        const user = this.#session.user();
        if (state === 'ready' && user) this.supportChatInit(user);
        else if (state === 'signed-out') this.#signedOut();
      });
    });
  }

  supportChatInit(user?: CurrentUser): void {
    if (this.#userStarted) return;
    if (!user) {
      this.#chat.start();
      writeChoice(supportChatRefresh, 'true');
      return;
    }
    this.#userStarted = true;
    const phone = user.profile.phones?.[0]?.number;
    this.#chat.start({ token: user.uid, ...(phone && { phone }) });
    this.#chat.hide();
    this.#chat.setSegments(['usuario']);
    this.setChatUserProfileData(user);
    // Not awaited, and a failed request is dropped, because the chat also works without the
    // agency's data.
    void this.setUserRealEstateData(user).catch(() => undefined);
  }

  setChatUserProfileData({ profile }: CurrentUser): void {
    this.#chat.setUser({ email: profile.email, nickname: profile.fullname });
    this.#chat.setSessionData(userFacts(profile, new Date()));
  }

  async setUserRealEstateData({ profile }: CurrentUser): Promise<void> {
    const agency = await firstValueFrom(this.#agencies.get());
    const { company_name, site, phone, city = '' } = agency;
    const [first] = phone ?? [];
    // Sent before the check of the name, so an agency without a name still gets its facts.
    this.#chat.setSessionData(agencyFacts(agency));
    if (!company_name) return;
    this.#chat.setCompany(company_name, {
      ...(site && { url: siteAddress(site, 'https') }),
      ...(profile.profession && { employment: [profile.profession, '-'] }),
      ...(first && { geolocation: [first.alpha2Code.toUpperCase(), city] }),
    });
  }

  #signedOut(): void {
    if (this.#userStarted) this.#chat.reset();
    // Has to be cleared before supportChatInit, which returns at once while it is true.
    this.#userStarted = false;
    // Visitors of a shared page are not Kavori's customers.
    if (!/property-shared|reports/.test(location.href)) this.supportChatInit();
  }
}
