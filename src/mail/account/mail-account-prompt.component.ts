/*
 * Shows a greeting and a single button that asks for an account to be set up. It holds no state
 * and opens nothing itself: a click only emits an event, and the parent decides what follows.
 */
import { Component, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';

/** Replaces the mailbox until the user has a mail account. */
@Component({
  selector: 'mail-account-prompt',
  imports: [PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'emails' | translate" />
    <section>
      <i class="icon sign" aria-hidden="true">email</i>
      <h2>{{ 'email_greeting' | translate }}</h2>
      <p>{{ 'email_integration_message' | translate }}</p>
      <button type="button" class="button main" (click)="configure.emit()">{{ 'email_register' | translate }}</button>
      <p>{{ 'email_integration_observation_message' | translate }}</p>
    </section>
  `,
  styles: `
    section {
      max-inline-size: 440px;
      margin: 48px auto;
      padding: 16px;
      text-align: center;
    }
    .sign {
      font-size: 64px;
      color: var(--ink-quiet);
    }
    p {
      margin: 16px 0;
      color: var(--ink-second);
    }
  `,
})
export class MailAccountPromptComponent {
  /**
   * Carries no value. Without a listener in the parent, the button has no effect.
   */
  readonly configure = output();
}
