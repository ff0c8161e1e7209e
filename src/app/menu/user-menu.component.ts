/*
 * Shows a small menu with two kinds of choice, which end differently. The profile button closes it
 * with a result, and the opener then does the navigation. A language is handled here: it is stored
 * on the device, applied to the texts and, after the menu has closed, saved with the user's
 * settings.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RegionalSettingsOptions } from '#core/language/regional-settings-options';
import { TextsService } from '#core/language/texts.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { getRegionalSettings } from '#core/user/current-agency';
import { writeChoice } from '#core/choices/local-choices';
import { userLanguage, userLocal } from '#core/choices/shared-choices';

/** The user's own menu: profile and language. */
@Component({
  selector: 'user-menu',
  imports: [TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'user_menu' | translate }}</h2>
    <button type="button" class="choice" (click)="screen.close('profile')">
      <i class="icon" aria-hidden="true">account_circle</i>
      {{ 'my_profile' | translate }}
    </button>
    <hr />
    <div role="menu" [attr.aria-label]="'language' | translate">
      <p class="group" aria-hidden="true">{{ 'language' | translate }}</p>
      @for (language of languages; track language.reference) {
        <button
          type="button"
          class="choice"
          role="menuitemradio"
          [lang]="language.reference"
          [attr.aria-checked]="language.reference.startsWith(texts.language())"
          (click)="choose(language.reference)"
        >
          {{ language.name }}
          @if (language.reference.startsWith(texts.language())) {
            <i class="icon" aria-hidden="true">done</i>
          }
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      inline-size: 232px;
      padding: 8px;
    }
    .group {
      margin: 4px 12px;
      font-size: 12px;
      color: var(--ink-quiet);
    }
    .choice {
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      min-block-size: 40px;
      padding: 0 12px;
      border-radius: var(--corner);
      text-align: start;
    }
    .choice:hover {
      background: var(--field);
    }
    [aria-checked='true'] {
      font-weight: 550;
      justify-content: space-between;
    }
    hr {
      border: 0;
      border-top: 1px solid var(--line);
      margin: 8px 0;
    }
  `,
})
export class UserMenuComponent {
  /**
   * "profile" is the only result. Choosing a language closes without one, so the opener has
   * nothing more to do.
   */
  readonly screen = inject<Screen<'profile'>>(Screen);
  protected readonly texts = inject(TextsService);
  readonly #users = inject(CurrentUserService);
  readonly #notices = inject(NoticeService);

  /**
   * The template ticks an entry if its reference starts with the current language, so "pt-BR"
   * would be ticked for "pt".
   */
  protected readonly languages = RegionalSettingsOptions.getRegionalSettingsList('language')!;

  /**
   * Works on the device first and saves last, so the new language shows without waiting for the
   * server.
   */
  protected choose(reference: string): void {
    const profile = this.#users.user()?.profile;
    // Both choices get the same reference, so language and locale change together.
    writeChoice(userLanguage, reference);
    writeChoice(userLocal, reference);
    this.texts.follow();
    this.screen.close();
    // Without a profile this is undefined, and spreading it below adds nothing. Otherwise the
    // spread keeps the user's other regional settings, and only the two fields written after it
    // are replaced.
    const settings = profile && getRegionalSettings(profile);
    // Not awaited. If saving fails, the user sees a notice, but the choice stored on the device
    // stays in place.
    this.#users
      .setRegionalSettings({ ...settings, language: reference, local: reference })
      .catch(() => this.#notices.error('language_save_error'));
  }
}
