import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { CurrentUserService } from '#core/user/current-user.service';
import { featureGroups } from '#properties/inputs/feature-choice';
import { FeatureListComponent } from '#properties/inputs/feature-list.component';
import { RecordButtonsComponent } from '#widgets/details/record-buttons.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { Deal } from '../deal';
import { type DealSearchProfile, fillDealSearchProfile } from '../deal-search-profile';
import { DealEdits } from '../deal-edits.service';
import { mayChangeDeal } from '../inputs/deal-rights';

/** The page of a search profile. Changes are saved with the deal at once. */
@Component({
  selector: 'deal-profile-page',
  imports: [
    FeatureListComponent,
    PageHeaderComponent,
    RecordButtonsComponent,
    TranslateKnownPipe,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './deal-property-profile.page.html',
  styleUrl: '../inputs/sheet.css',
  styles: `
    .figures {
      display: flex;
      flex-wrap: wrap;
      gap: 6px;
    }
    .figures li {
      display: grid;
      flex: 1 0 auto;
      gap: 0;
      min-inline-size: 56px;
      padding: 8px 4px;
      border-radius: var(--corner);
      background: var(--field);
      text-align: center;
    }
    li {
      display: flex;
      gap: 8px;
    }
    small,
    p,
    li .icon {
      color: var(--ink-second);
    }
  `,
})
export class DealPropertyProfilePage {
  readonly propertyProfile = input.required<DealSearchProfile>();
  readonly deal = input.required<Deal>();
  readonly readyOnly = input(false);
  readonly locale = input<string>();
  readonly screen = inject<Screen<DealSearchProfile>>(Screen);

  readonly #edits = inject(DealEdits);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;
  readonly #saved = signal<DealSearchProfile | undefined>(undefined);

  protected readonly profile = computed(() => fillDealSearchProfile(this.#saved() ?? this.propertyProfile()));
  protected readonly mayEdit = computed(
    () =>
      !this.readyOnly() && !this.deal().network && mayChangeDeal(this.#rules(), this.#user()?.uid ?? '', this.deal()),
  );
  protected readonly rooms = computed((): ['bed' | 'suite' | 'bathroom' | 'garage', number][] => {
    const { bedroom, suite, bathroom, garage } = this.profile();
    return [
      ['bed', bedroom],
      ['suite', suite],
      ['bathroom', bathroom],
      ['garage', garage],
    ];
  });
  protected readonly places = computed(() => {
    const { neighborhoods, cities } = this.profile();
    return Object.entries({ neighborhoods, cities }).filter(([, names]) => names.length);
  });
  protected readonly features = computed(() => featureGroups(this.profile().features));

  constructor() {
    keepTyped({ isChanged: () => false, leftWith: this.#saved });
  }

  protected async showSubmenu(event: Event): Promise<void> {
    const items = [{ name: 'edit', icon: 'edit', enabled: !this.readyOnly() }];
    const how = { event, style: 'popover-default' };
    if (await this.#navigation.openPopover(PopoverMenuComponent, { items }, how)) await this.edit();
  }

  protected async edit(typed?: DealSearchProfile): Promise<void> {
    const deal = this.deal();
    const params = { profile: this.profile(), typed, deal, locale: this.locale() };
    const edited = await this.#navigation.openModal('ProfileFormComponent', params, SLIM);
    if (!edited) return;
    const replaced = ({ profile }: Deal): Partial<Deal> => ({
      profile: profile.map((other) => (other.db_id === edited.db_id ? edited : other)),
    });
    try {
      await this.#dialogs.during(this.#edits.save(deal, replaced));
      const { action: _, ...saved } = edited;
      this.#saved.set(saved);
    } catch {
      this.#notices.error('deal_update_error');
      await this.edit(edited);
    }
  }
}
