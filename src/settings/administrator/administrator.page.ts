/*
 * Shows the settings that suit the agency's account type and opens them as modals or as pages. The
 * page parameter names the open modal: an effect opens the modal that it names, and openPage sets
 * it when a modal opens and resets it afterwards. A flag keeps these two directions from opening a
 * modal twice. The agency's parameters are loaded in advance, handed to the modals that take them,
 * and read again when a modal closes or the screen is shown again.
 */
import { Component, effect, inject, input, untracked } from '@angular/core';
import { rxResource, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { ParametersService } from '#core/agency/parameters.service';
import { LARGE, MEDIUM, SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { AppConstants } from '#core/utils/app-constants';
import { LiveValues } from '#platform/live-values/live-values';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { isModal, settingsEntries, type SettingsEntry, type SettingsModal } from './settings-entries';

const HOME = 'home';
const KEPT = { closeOnOutside: false };

/** Leads administrators to all settings of the agency. */
@Component({
  selector: 'page-administrator',
  imports: [PageHeaderComponent, TranslatePipe],
  templateUrl: './administrator.page.html',
  styleUrl: './administrator.page.css',
})
export class AdministratorPage {
  /** The name of the open modal, or "home". */
  readonly page = input<string>();

  readonly #navigation = inject(Navigation);
  readonly #screen = inject(Screen);
  readonly #notices = inject(NoticeService);
  readonly #service = inject(ParametersService);
  readonly #user = inject(CurrentUserService).user;
  /**
   * Read once at creation. The entries derived from it don't follow a later change of the user.
   */
  readonly #accountType = getAccountType(this.#user()?.profile);
  readonly #parameters = rxResource({ stream: () => this.#service.getParameters() });
  #modalOpen = false;

  protected readonly isOnLine = toSignal(inject(LiveValues).connected, { initialValue: true });
  protected readonly maySignUp = !AppConstants.BUILD_TO_APPLE;
  protected readonly entries = settingsEntries(this.#accountType);

  constructor() {
    inject(SyncService).dataSync();
    // Only the page parameter may trigger this effect. Opening a modal reads the status of the
    // parameters before its first pause, so without untracked the effect would run again as soon
    // as they finish loading.
    effect(() => {
      const page = this.page();
      untracked(() => {
        const { cardList, itemList } = this.entries;
        // Searches only the entries offered to this account type. A modal that isn't offered, a
        // full page or an unknown name therefore leads back to home.
        const entry = [...cardList, ...itemList].find(({ component }) => component === page);
        if (entry && isModal(entry.component)) void this.openPage(entry);
        else if (page !== HOME) this.#screen.setParams({ page: HOME });
      });
    });
    // A revision may have been restored on another page.
    this.#screen.shownAgain.pipe(takeUntilDestroyed()).subscribe(() => this.#parameters.reload());
  }

  protected async openPage({ component }: SettingsEntry): Promise<void> {
    // Each page only gets the parameters that it declares.
    const params = { pageOrigin: 'system', accountType: this.#accountType };
    // Full pages are pushed and touch neither the flag nor the page parameter. The cast only
    // satisfies the type of push; the name can be that of any settings page.
    if (!isModal(component))
      return void (await this.#navigation.push(component as 'settings/financial-categories', params));
    if (this.#modalOpen) return;
    // Set before the parameter changes. When the new name comes back through the page input, the
    // effect calls openPage again, and the flag ends that second call.
    this.#modalOpen = true;
    this.#screen.setParams({ page: component });
    // Turns a failed import or opening into a notice. Without the catch the lines below would be
    // skipped, and the flag would block all further modals.
    await this.#openModal(component).catch(() => this.#notices.error('page_load_error'));
    this.#screen.setParams({ page: HOME });
    this.#modalOpen = false;
    // The modal may have changed the parameters, so the copy held here is read again.
    this.#parameters.reload();
  }

  protected createNewAccount(): void {
    void this.#navigation.push('signup', { userProfile: this.#user()!.profile });
  }

  async #openModal(target: SettingsModal): Promise<unknown> {
    const navigation = this.#navigation;
    // Only pass parameters that are up to date. Otherwise the modal reads them itself.
    const parameters = this.#parameters.status() === 'resolved' ? this.#parameters.value() : undefined;
    // The classes of the last four modals are imported on demand, so their code isn't needed until
    // one is opened. KEPT is spread last, so its closeOnOutside wins over the size settings.
    switch (target) {
      case 'real-estate-edit':
        return navigation.openModal(target, {}, { ...LARGE, ...KEPT });
      case 'user-migration-data':
        return navigation.openModal(target, {}, LARGE);
      case 'watermark': {
        const { WatermarkPage } = await import('../parameters/watermark.page');
        return navigation.openModal(WatermarkPage, { parameters }, LARGE);
      }
      case 'codes': {
        const { CodesParametersComponent } = await import('../parameters/codes-parameters.component');
        return navigation.openModal(CodesParametersComponent, { parameters, accountType: this.#accountType }, MEDIUM);
      }
      case 'lease': {
        const { LeaseParametersComponent } = await import('../parameters/lease-parameters.component');
        return navigation.openModal(LeaseParametersComponent, { parameters }, { ...SLIM, ...KEPT });
      }
      case 'sales': {
        const { SalesParametersComponent } = await import('../parameters/sales-parameters.component');
        return navigation.openModal(SalesParametersComponent, { parameters }, { ...SLIM, ...KEPT });
      }
    }
  }
}
