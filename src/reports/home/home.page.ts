import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { greetingAt } from './greeting';

/** The first page after the sign-in: who, where and when, and the way on. */
@Component({
  selector: 'home-page',
  imports: [PageHeaderComponent, RegisteredBlockComponent, TranslatePipe],
  template: `
    <page-header [title]="'dashboard' | translate" />
    <main>
      <h2>{{ greeting() | translate }}{{ firstname() && ', ' + firstname() }}</h2>
      <p class="where">
        <span>{{ today() }}</span>
        @if (agency()) {
          <span>{{ agency() }}</span>
        }
      </p>
      <registered-block class="shortcuts" name="menu-shortcuts" [inputs]="{ user: user() }" />
    </main>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    main {
      flex: 1;
      overflow: auto;
      padding: 32px 24px;
    }
    h2 {
      margin: 0;
      font-size: 26px;
      line-height: 32px;
    }
    .where {
      display: flex;
      flex-wrap: wrap;
      margin: 6px 0 0;
      color: var(--ink-second);
    }
    .where span::first-letter {
      text-transform: uppercase;
    }
    .where span {
      display: inline-block;
    }
    @media (min-width: 720px) {
      .where span + span::before {
        content: '·';
        margin-inline: 8px;
      }
    }
    .shortcuts {
      max-inline-size: 1128px;
      margin-block-start: 32px;
    }
    @media (max-width: 719px) {
      main {
        padding: 24px 16px;
      }
      .shortcuts {
        margin-block-start: 24px;
      }
      .where {
        flex-direction: column;
      }
    }
  `,
  host: { '(document:visibilitychange)': 'look()' },
})
export class HomePage {
  readonly #users = inject(CurrentUserService);
  readonly #texts = inject(TextsService);
  protected readonly user = this.#users.user;
  /** The page may stay open for days. */
  protected readonly now = signal(Date.now());

  protected readonly greeting = computed(() => greetingAt(this.now()));
  protected readonly firstname = computed(() => this.#users.user()?.profile.fullname.split(' ')[0] ?? '');
  protected readonly today = computed(() =>
    new Intl.DateTimeFormat(this.#texts.language() === 'pt' ? 'pt-BR' : 'en-US', {
      weekday: 'long',
      day: 'numeric',
      month: 'long',
    }).format(this.now()),
  );
  protected readonly agency = computed(() => {
    const profile = this.#users.user()?.profile;
    const database = profile && getCurrentDatabase(profile);
    return profile?.databases_config.find((account) => account.database === database)?.name;
  });

  protected look(): void {
    this.now.set(Date.now());
  }
}
