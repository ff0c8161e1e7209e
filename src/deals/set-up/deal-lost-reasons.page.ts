import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import type { DealLostReason } from '../deal-lost-reason';
import { DealLostReasonService } from '../deal-lost-reason.service';
import { DealLostReasonFormComponent } from './deal-lost-reason-form.component';

/** Why the agency may lose a deal. Everybody can read the list; administrators keep it. */
@Component({
  selector: 'deal-lost-reasons',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'deal_lost_reason' | translate">
      <add-button [options]="mayChange ? [{ name: 'add', icon: 'add' }] : []" (chosen)="dealLostReasonEdit()" />
    </page-header>
    <long-list
      id="deals-reasons-lost"
      [label]="'deal_lost_reason' | translate"
      [rows]="dealsLostReasons"
      (opened)="dealLostReasonEdit($event)"
    >
      <ng-container *listRow="let reason of dealsLostReasons">
        <span class="name" [class.inactive]="!reason.active">{{ reason.name }}</span>
        @if (!reason.active) {
          <span class="mark">{{ 'inactive' | translate }}</span>
        }
        @if (mayChange) {
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="('actions' | translate) + ': ' + reason.name"
            (click)="showdealLostReasonOptions($event, reason)"
          >
            <i class="icon" aria-hidden="true">more_vert</i>
          </button>
        }
      </ng-container>
      <item-empty-message whenEmpty icon="thumb_down" message="deal_reasons_empty" />
      <div listEnd class="end"></div>
    </long-list>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .name {
      flex: 1;
      font-weight: 550;
      overflow-wrap: anywhere;
    }
    .inactive {
      color: var(--ink-quiet);
      font-weight: 400;
    }
    .mark {
      padding: 0 8px;
      border-radius: 10px;
      background: var(--chip);
      color: var(--ink-second);
      font-size: 12px;
    }
    @media (min-width: 1024px) {
      long-list {
        flex: 0 1 auto;
        inline-size: 720px;
        block-size: auto;
        margin: 24px auto;
        overflow: hidden;
        border: 1px solid var(--line);
        border-radius: var(--corner-card);
      }
    }
    @media (max-width: 1023px) {
      .end {
        flex: 0 0 88px;
      }
    }
  `,
})
export class DealLostReasonsPage {
  readonly #service = inject(DealLostReasonService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  protected readonly mayChange = !!readChoice(userRules)?.admin;
  protected readonly dealsLostReasons = pagedList<DealLostReason>({
    load: () => this.#service.getDealLostReasons().pipe(map((reply) => ({ rows: reply.deals_lost_reasons }))),
  });

  protected async dealLostReasonEdit(dealLostReason?: DealLostReason): Promise<void> {
    if (!this.mayChange) return;
    const options = { style: 'modal-desktop-slim-size' };
    if (await this.#navigation.openModal(DealLostReasonFormComponent, { dealLostReason }, options))
      this.dealsLostReasons.restart();
  }

  protected async showdealLostReasonOptions(event: Event, reason: DealLostReason): Promise<void> {
    const items = [{ name: 'edit' }, { name: 'delete', remove: true }];
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event });
    if (item?.name === 'edit') await this.dealLostReasonEdit(reason);
    else if (item) await this.#delete(reason);
  }

  async #delete({ db_id, name }: DealLostReason): Promise<void> {
    const question = { title: 'delete', message: 'deal_reason_delete_question', yes: 'delete', no: 'cancel' };
    if (!(await this.#dialogs.confirm({ ...question, params: { name }, danger: true }))) return;
    try {
      await this.#dialogs.during(firstValueFrom(this.#service.deleteDealLostReason(db_id!)));
      this.dealsLostReasons.remove(db_id!);
    } catch {
      this.#notices.error('error_on_delete');
    }
  }
}
