import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Identity } from '#platform/identity/identity';
import { KavoriLogoComponent } from '#widgets/logo/kavori-logo.component';

/**
 * Frame of the sign-in and sign-up screens: a column for the form and, on desktops, the picture of the sign-in page
 * next to it.
 */
@Component({
  selector: 'entrance-frame',
  imports: [KavoriLogoComponent],
  template: `
    <div class="column">
      <ng-content select="[bar]" />
      @if (worded()) {
        <div class="content">
          <kavori-logo />
          <ng-content />
        </div>
      }
    </div>
    @if (showsCover()) {
      <img class="cover" src="assets/images/cover.svg" alt="" />
    }
  `,
  styles: `
    :host {
      display: flex;
      block-size: 100%;
      background: var(--card);
    }
    .column {
      display: flex;
      flex-direction: column;
      flex: 1;
      min-inline-size: 0;
      overflow: auto;
      padding: max(16px, env(safe-area-inset-top)) 24px 0;
    }
    .content {
      display: flex;
      flex-direction: column;
      inline-size: min(416px, 100%);
      margin: auto;
      padding-block: 24px;
    }
    kavori-logo {
      align-self: start;
    }
    .cover {
      flex: 0 0 58.3%;
      inline-size: 58.3%;
      block-size: 100%;
      object-fit: cover;
    }
  `,
})
export class EntranceFrameComponent implements OnInit {
  /** Whether signed-in users may see the screen. Otherwise they are sent to the home page. */
  readonly forUsers = input(false);
  protected readonly showsCover = computed(() => screenType() === ScreenType.desktop);
  /** Whether the language file, which has the texts of these screens, is loaded. */
  protected readonly worded = signal(false);
  readonly #navigation = inject(Navigation);
  readonly #identity = inject(Identity);

  constructor() {
    void inject(TextsService)
      .complete()
      .then(() => this.worded.set(true));
  }

  ngOnInit(): void {
    if (this.#identity.currentUser && !this.forUsers()) void this.#navigation.setRoot('home');
  }
}
