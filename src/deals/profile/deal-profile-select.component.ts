import { Component, computed, effect, inject, input, linkedSignal, untracked } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { DealSearchProfile } from '../deal-search-profile';
import { DealService } from '../deal.service';
import { ProfileCardComponent } from '../inputs/profile-card.component';

/** Lets the user choose one of a deal's search profiles, and closes with it. */
@Component({
  selector: 'deal-profile-select',
  imports: [PageHeaderComponent, ProfileCardComponent, TranslatePipe],
  template: `
    <page-header [title]="'profile_choose' | translate" />
    <div class="sheet" role="radiogroup" [attr.aria-label]="'profile_choose' | translate">
      @for (profile of profiles(); track $index) {
        <label [class.selected]="profile === dealProfile()">
          <input
            type="radio"
            name="profile"
            [checked]="profile === dealProfile()"
            (change)="dealProfile.set(profile)"
          />
          <profile-card [profile]="profile" />
        </label>
      }
      @if (read.isLoading()) {
        <div class="spinner" role="status" [attr.aria-label]="'loading' | translate"></div>
      } @else if (read.error()) {
        <p class="failed" role="alert">
          {{ 'profiles_get_error' | translate }}
          <button type="button" class="button" (click)="read.reload()">{{ 'try_again' | translate }}</button>
        </p>
      }
    </div>
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="screen.close(dealProfile())">
        {{ 'select' | translate }}
      </button>
    </footer>
  `,
  styleUrl: '../inputs/sheet.css',
  styles: `
    label {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: 12px 16px;
      border-block-end: 1px solid var(--line);
      cursor: pointer;
    }
    label:hover,
    .selected {
      background: var(--field);
    }
    input {
      accent-color: var(--brand);
    }
  `,
})
export class DealProfileSelectComponent {
  readonly deal_id = input<RecordKey>();
  readonly screen = inject<Screen<DealSearchProfile>>(Screen);

  readonly #deals = inject(DealService);
  readonly #notices = inject(NoticeService);
  protected readonly read = rxResource({
    params: this.deal_id,
    stream: ({ params }) => this.#deals.getDeal(String(params)),
  });
  protected readonly profiles = computed(() => (this.read.hasValue() ? this.read.value().deal.deal.profile : []));
  protected readonly dealProfile = linkedSignal(() => this.profiles().at(0));

  constructor() {
    effect(() => {
      if (!this.read.hasValue() || this.profiles().length) return;
      untracked(() => {
        this.#notices.show('deal_no_perfil');
        this.screen.close();
      });
    });
  }
}
