/*
 * Shows one of three views: the question, a text field for feedback, or thanks. It doesn't move
 * between them itself: each button closes the popover with a result, and `ReviewPrompt` reads that
 * result and opens the next view as a new popover. The feedback is stored here, whereas the
 * answers "yes" and "evaluate_later" are stored by `ReviewPrompt`.
 */
import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserProfile } from '#core/user/user-profile';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { afterAnswer, type ReviewAnswer } from './review-state';

/**
 * A new mode needs its own case in the template, because the switch has no default and would show
 * just the close button.
 */
export type ReviewMode = 'review' | 'feedback' | 'review-finish';

/** Asks whether the user likes Kavori. Users who say no can write why. */
@Component({
  selector: 'app-review-popover',
  imports: [InputTextareaComponent, TranslatePipe],
  template: `
    <button type="button" class="icon-button close" [attr.aria-label]="'close' | translate" (click)="dismiss()">
      <i class="icon" aria-hidden="true">close</i>
    </button>
    @switch (popoverSelected()) {
      @case ('review') {
        <h2>{{ 'leave_kavori_review' | translate }}</h2>
        <p>{{ 'evaluate_app' | translate }}</p>
        <div class="answers">
          <button type="button" class="button main" (click)="dismiss('yes')">{{ 'yes' | translate }}</button>
          <button type="button" class="button" (click)="dismiss('no')">{{ 'no' | translate }}</button>
          <button type="button" class="button later" (click)="dismiss('evaluate_later')">
            {{ 'evaluate_later' | translate }}
          </button>
        </div>
      }
      @case ('feedback') {
        <h2>{{ 'feedback_message' | translate }}</h2>
        <input-textarea
          [label]="'feedback_label' | translate"
          [rows]="3"
          [maxHeight]="160"
          [value]="feedback()"
          (valueChange)="feedback.set($event ?? '')"
        />
        <div class="answers">
          <button type="button" class="button main" (click)="sendKavoriReview()">{{ 'send' | translate }}</button>
        </div>
      }
      @case ('review-finish') {
        <img src="assets/images/thanks.svg" alt="" />
        <h2>{{ 'thanks' | translate }}</h2>
        <p>{{ 'review_thanks' | translate }}</p>
      }
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      inline-size: min(360px, 100vw - 32px);
      padding: 20px;
    }
    .close {
      position: absolute;
      inset: 8px 8px auto auto;
    }
    h2 {
      margin: 0 36px 8px 0;
      font-size: 17px;
      line-height: 24px;
    }
    p {
      margin: 0;
      color: var(--ink-second);
    }
    img {
      display: block;
      max-block-size: 120px;
      margin: 8px auto 16px;
    }
    .answers {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 8px;
      margin-block-start: 16px;
    }
    .later,
    .main:only-child {
      grid-column: 1 / -1;
    }
    .later {
      border-color: transparent;
      color: var(--ink-second);
    }
  `,
})
export class AppReviewPopoverComponent {
  readonly popoverSelected = input<ReviewMode>('review');
  readonly userProfile = input<UserProfile>();
  /**
   * The type lists what the opener can receive. It also gets undefined when the close button is
   * used.
   */
  readonly screen = inject<Screen<ReviewAnswer | 'sent'>>(Screen);
  readonly #users = inject(CurrentUserService);
  /**
   * The template turns a missing value into an empty string, so `trim` below has text to work on.
   */
  protected readonly feedback = signal('');

  /**
   * The result decides what happens next. Without one, no branch of `kavoriReview` applies, so
   * nothing is stored and the question stays due.
   */
  dismiss(answer?: ReviewAnswer | 'sent'): void {
    this.screen.close(answer);
  }

  /** Saves the feedback without waiting for the result. */
  sendKavoriReview(): void {
    // The answer "no" reaches the profile at this point, not when its button is pressed, so a user
    // who closes the feedback view leaves the profile unchanged. With no text, the new entry in
    // the history has an empty message.
    const profile = this.userProfile();
    if (profile)
      this.#users
        .setUserKavoriReview(afterAnswer(profile, 'no', new Date(), this.feedback().trim()))
        .catch(() => undefined);
    // `ReviewPrompt` opens the thanks when it receives "sent". This doesn't depend on the request,
    // so a failed save still leads to the thanks.
    this.dismiss('sent');
  }
}
