import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { MenuRequests } from '#core/navigation/menu-requests.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { greetingAt } from './greeting';

/** The first page after the sign-in: who, where and when, and the way on. */
@Component({
  selector: 'home-page',
  imports: [PageHeaderComponent, TranslatePipe],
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
      @if (menu.offered().length) {
        <ul>
          @for (entry of menu.offered(); track entry.title) {
            <li>
              <button type="button" class="card" (click)="entry.open()">
                <i class="icon" aria-hidden="true">{{ entry.icon }}</i>
                <span>{{ entry.title | translate }}</span>
              </button>
            </li>
          }
        </ul>
      }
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
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(176px, 1fr));
      gap: 12px;
      max-inline-size: 1128px;
      margin: 32px 0 0;
      padding: 0;
      list-style: none;
    }
    .card {
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      min-block-size: 64px;
      padding: 8px 16px;
      font-weight: 550;
      text-align: start;
      overflow-wrap: anywhere;
    }
    .card:hover {
      border-color: var(--brand-third);
      background: var(--field);
    }
    .icon {
      font-size: 24px;
      color: var(--brand-second);
    }
    @media (max-width: 719px) {
      main {
        padding: 24px 16px;
      }
      ul {
        grid-template-columns: 1fr 1fr;
        gap: 8px;
        margin-block-start: 24px;
      }
      .where {
        flex-direction: column;
      }
      .card {
        flex-direction: column;
        align-items: start;
        gap: 8px;
        min-block-size: 88px;
        padding: 12px;
        font-size: 15px;
        line-height: 20px;
      }
    }
  `,
  host: { '(document:visibilitychange)': 'look()' },
})
export class HomePage {
  protected readonly menu = inject(MenuRequests);
  readonly #users = inject(CurrentUserService);
  readonly #texts = inject(TextsService);
  /** The page may stay open for days. */
  protected readonly now = signal(Date.now());

  protected readonly greeting = computed(() => greetingAt(this.now()));
  protected readonly firstname = computed(() => this.#users.user()?.profile.fullname.split(' ')[0] ?? '');
  protected readonly today = computed(() =>
    new Intl.DateTimeFormat(this.#texts.language() === 'pt' ? 'pt-BR' : 'en-US', { weekday: 'long', day: 'numeric', month: 'long' }).format(this.now()),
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
