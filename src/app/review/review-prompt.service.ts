/*
 * Decides in the background whether to ask for a review, waits for a quiet moment and then leads
 * the user through the popovers. `start` checks the conditions first and sets the timer after
 * that. When it fires, `kavoriReview` opens one view after another and acts on each result. The
 * function that `start` returns cancels a question that hasn't been opened yet.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import type { BackgroundWork } from '#core/navigation/area';
import { Navigation } from '#core/navigation/navigation.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { CurrentUser, UserProfile } from '#core/user/user-profile';
import { UsersService } from '#core/user/users.service';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import type { ReviewMode } from './app-review-popover.component';
import { afterAnswer, isEstablished, isReviewDue, type ReviewAnswer } from './review-state';

/** Milliseconds until the first question, and between attempts while the user is typing. */
const PAUSE = 40_000;

/** Asks established users of the installed app to rate it, at most once per start. */
@Injectable({ providedIn: 'root' })
export class ReviewPrompt implements BackgroundWork {
  readonly #platform = inject(PlatformService);
  readonly #navigation = inject(Navigation);
  readonly #device = inject(Device);
  readonly #users = inject(UsersService);
  readonly #currentUser = inject(CurrentUserService);
  /**
   * If the settings have no address for this platform, `#isWanted` refuses and no question is
   * asked.
   */
  readonly #store = this.#platform.is('ios') ? settings.appleStoreUrl : settings.androidStoreUrl;
  /**
   * The service is a single instance, so this outlives a change of agency: a later `start` finds
   * it true and asks nothing.
   */
  #considered = false;

  start({ profile }: CurrentUser): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    // Sets a new timer each time it finds the user typing. The profile is read when the timer
    // fires, because `afterAnswer` builds on the stored date and history, which may have changed
    // since the start.
    const ask = (): void => {
      timer = setTimeout(
        () => (this.#isTyping() ? ask() : void this.kavoriReview(this.#currentUser.user()?.profile ?? profile)),
        PAUSE,
      );
    };
    // The work can be ended while `#isWanted` is still waiting, when there is no timer to clear.
    // This flag then keeps `ask` from running.
    let ended = false;
    void this.#isWanted(profile).then((wanted) => wanted && !ended && ask());
    return () => {
      ended = true;
      clearTimeout(timer);
    };
  }

  async kavoriReview(profile: UserProfile): Promise<void> {
    const answer = await this.#open('review', profile);
    if (answer === 'yes') {
      this.sendKavoriReview(profile, answer);
      this.#device.openInSystem(this.#platform.is('ios') ? `${this.#store}?action=write-review` : this.#store);
    } else if (answer === 'evaluate_later') {
      // There is no such call for "no", because the popover stores that answer together with the
      // feedback.
      this.sendKavoriReview(profile, answer);
    } else if (answer === 'no' && (await this.#open('feedback', profile)) === 'sent') {
      await this.#open('review-finish', profile);
    }
  }

  sendKavoriReview(profile: UserProfile, answer: ReviewAnswer): void {
    this.#currentUser.setUserKavoriReview(afterAnswer(profile, answer, new Date())).catch(() => undefined);
  }

  async #isWanted(profile: UserProfile): Promise<boolean> {
    // These checks come before `#considered` is set, so a user who is turned away here can still
    // be considered at a later `start`.
    if (this.#considered || !this.#platform.isInstalledApp || !this.#store) return false;
    if (profile.email === settings.storeReviewAccount || !isReviewDue(profile, new Date())) return false;
    this.#considered = true;
    // If the request fails, the creation date is unknown and `isEstablished` can accept the user
    // by mail domain alone.
    const record = await firstValueFrom(this.#users.getUserById(profile.uid)).catch(() => undefined);
    return isEstablished(profile, record?.created_at, settings.ownMailDomain);
  }

  /** The question takes the focus, so the next letters would be lost. */
  #isTyping(): boolean {
    return !!document.activeElement?.matches('input, textarea, [contenteditable]');
  }

  /** Opens at the bottom of the screen, so that the page can still be used. */
  async #open(popoverSelected: ReviewMode, userProfile: UserProfile): Promise<ReviewAnswer | 'sent' | undefined> {
    const { AppReviewPopoverComponent } = await import('./app-review-popover.component');
    // A point without size, 16 pixels from the bottom right corner: a window of 1200 by 800 gives
    // left 1184 and top 784.
    const box = { top: innerHeight - 16, left: innerWidth - 16, width: 0, height: 0 };
    return this.#navigation.openPopover(
      AppReviewPopoverComponent,
      { popoverSelected, userProfile },
      { style: 'relative-popover-review', box, withoutBackdrop: popoverSelected === 'review' },
    );
  }
}
