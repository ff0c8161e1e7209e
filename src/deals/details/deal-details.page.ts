import { Component, computed, effect, inject, input, type OnInit, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom } from 'rxjs';
import { CalendarService } from '#calendar/calendar.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { DealService } from '../deal.service';
import type { PipelineGroup } from '../pipelines/pipeline';
import { DealFrameComponent } from './deal-frame.component';
import { fullCode } from './deal-progress';
import { OpenedDeal } from './opened-deal.service';

/** The page of a deal. */
@Component({
  selector: 'deal-details',
  imports: [DealFrameComponent],
  template: `<deal-frame (edit)="opened.edit()" (delete)="deleteDeal()" />`,
  providers: [OpenedDeal],
})
export class DealDetailsPage implements OnInit {
  /** The deal's key, or its code, such as "VND-12". */
  readonly deal_id = input.required<RecordKey>();
  /** The key, if `deal_id` is the code. */
  readonly deal_urlsafe = input<string>();
  readonly deal_database = input('');
  /** The board's group. Until the deal has been read, it says whether this is a card or a deal. */
  readonly pipelineGroupSelected = input<PipelineGroup | null>();
  /** These two decide how to return to the board. Panels read them from the screen's parameters. */
  readonly pipelineOtherDeals = input(false);
  readonly hasBackButton = input(false);

  protected readonly opened = inject(OpenedDeal);
  readonly #deals = inject(DealService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #screen = inject(Screen);
  readonly #isShown = computed(() => this.#navigation.page()?.screen === this.#screen);
  /** The code changes when the deal moves to another group. */
  readonly #code = computed(() => this.opened.details() && fullCode(this.opened.deal()));

  constructor() {
    // A page above this one may have set the access level of another deal.
    effect(() => {
      const access_level = this.opened.accessLevel();
      if (access_level && this.#isShown()) untracked(() => this.#permissions.define({ at: 'deal', access_level }));
    });
    if (!inject(PlatformService).isInstalledApp) effect(() => this.#code() && untracked(() => this.#writeAddress()));
    effect(() => this.opened.isGivenAway() && untracked(() => this.#close()));
    this.#screen.shownAgain.pipe(takeUntilDestroyed()).subscribe(() => {
      void this.opened.readAgain();
      void this.opened.readReserves();
    });
    inject(CalendarService)
      .changed.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.#isShown()) void this.opened.appointmentsChanged();
      });
  }

  ngOnInit(): void {
    this.opened.expectedType.set(this.pipelineGroupSelected()?.pipeline_type);
    if (this.#standsBelow()) this.#screen.close();
    else void this.#getDeal();
  }

  protected async deleteDeal(): Promise<void> {
    const title = this.opened.word('deal_delete', 'card_delete');
    if (!(await this.#dialogs.confirmDeletion({ title, message: 'are_sure' }))) return;
    try {
      await this.#dialogs.during(firstValueFrom(this.#deals.deleteDeal(this.opened.deal().db_id!)));
    } catch (key) {
      this.#notices.error(key as string);
      return;
    }
    this.#notices.show(this.opened.word('deal_deleted', 'card_deleted'));
    this.#close();
  }

  async #getDeal(): Promise<void> {
    if ((await this.opened.open(String(this.deal_id()), this.deal_database())) || !this.#isShown()) return;
    this.#notices.error('deal_get_error');
    this.#close();
  }

  /** Whether the page below shows the same deal. Then a link to it goes back instead of opening a second page. */
  #standsBelow(): boolean {
    const below = this.#navigation.pages().at(-2);
    if (!this.#isShown() || below?.entry.name !== 'deal/details') return false;
    const { deal_id, deal_urlsafe, deal_database = '' } = below.screen.params();
    return deal_database === this.deal_database() && [deal_id, deal_urlsafe].map(String).includes(`${this.deal_id()}`);
  }

  /** In the address, a code without an agency means a deal of the agency in use. */
  #writeAddress(): void {
    this.#screen.setParams({
      deal_id: this.#code(),
      deal_urlsafe: this.opened.deal().db_id,
      deal_database: this.opened.isForeign() ? this.deal_database() : '',
    });
  }

  #close(): void {
    if (this.#navigation.canGoBack()) this.#screen.close();
    else void this.#navigation.setRoot('deals');
  }
}
