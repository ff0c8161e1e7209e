/*
 * Offers the ways into the app inside the entrance frame, which shows them once the texts are
 * loaded and sends users who are already signed in to the home page. Each button pushes its own
 * screen.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { AppConstants } from '#core/utils/app-constants';
import { EntranceFrameComponent } from './entrance-frame.component';

/** The first screen of a newly installed app. */
@Component({
  selector: 'introduction-page',
  imports: [EntranceFrameComponent, TranslatePipe],
  template: `
    <entrance-frame>
      <h1>{{ 'introduction_title' | translate }}</h1>
      <p class="lead">{{ 'introduction_about' | translate }}</p>
      <div class="ways">
        @if (showSignUp) {
          <p class="introduction-sign-up">{{ 'introduction_sign_up' | translate }}</p>
          <button type="button" class="button main signup-free" (click)="signUp()">
            {{ 'sign_up_free' | translate }}
          </button>
        }
        <button type="button" class="button" [class.main]="!showSignUp" (click)="openLogin()">
          {{ 'sign-in' | translate }}
        </button>
      </div>
    </entrance-frame>
  `,
  styleUrl: './entrance.css',
  styles: `
    .ways {
      display: flex;
      flex-direction: column;
      gap: 12px;
    }
    .introduction-sign-up {
      margin: 0;
      font-weight: 550;
    }
  `,
})
export class IntroductionPage {
  /**
   * Decides two things in the template: whether the sign-up part exists, and which button stands
   * out. If it is false, sign-in is the only button and takes the `main` style, so there is one
   * main button in either case.
   */
  readonly showSignUp = !AppConstants.BUILD_TO_APPLE;
  readonly #navigation = inject(Navigation);

  protected signUp(): void {
    void this.#navigation.push('signup');
  }

  protected openLogin(): void {
    void this.#navigation.push('login');
  }
}
