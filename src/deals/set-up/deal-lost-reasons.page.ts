/*
 * Shows the agency's reasons for losing deals as a list, in which each can be edited, switched on
 * or off, or deleted. Adding, opening a row and its edit button all lead to the same modal form.
 * The form's result and the options menu go through one shared actions object, which holds a
 * callback for restarting the list. The page keeps no copy of the reasons besides that list.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { CatalogueActions } from '#widgets/catalogue/catalogue-actions';
import { CatalogueFrameComponent } from '#widgets/catalogue/catalogue-frame.component';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import type { DealLostReason } from '../pipelines/deal-lost-reason';
import { DealLostReasonService } from '../pipelines/deal-lost-reason.service';
import { DealLostReasonFormComponent } from './deal-lost-reason-form.component';

/** The agency's reasons for losing deals. */
@Component({
  selector: 'deal-lost-reasons',
  imports: [
    CatalogueFrameComponent,
    CatalogueRowComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    TranslatePipe,
  ],
  template: `
    <catalogue-frame heading="deal_lost_reason" (add)="dealLostReasonEdit()">
      <long-list
        id="deals-reasons-lost"
        [label]="'deal_lost_reason' | translate"
        [rows]="dealsLostReasons"
        (opened)="dealLostReasonEdit($event)"
      >
        <catalogue-row
          *listRow="let reason of dealsLostReasons"
          [name]="reason.name"
          [active]="reason.active"
          (edit)="dealLostReasonEdit(reason)"
          (options)="showdealLostReasonOptions($event, reason)"
        />
        <item-empty-message whenEmpty icon="thumb_down" message="deal_reasons_empty" />
        <div listEnd></div>
      </long-list>
    </catalogue-frame>
  `,
})
export class DealLostReasonsPage {
  readonly #service = inject(DealLostReasonService);
  readonly #navigation = inject(Navigation);
  /**
   * The list is declared further down. The arrow function reads it only when called, so the order
   * of the fields does no harm.
   */
  readonly #actions = new CatalogueActions(() => this.dealsLostReasons.restart());

  protected readonly dealsLostReasons = pagedList<DealLostReason>({
    // The reply holds the reasons under its own name, while the list expects them as rows.
    load: () => this.#service.getDealLostReasons().pipe(map((reply) => ({ rows: reply.deals_lost_reasons }))),
  });

  /**
   * Without an argument, as from the add button, the form creates a new reason.
   */
  protected async dealLostReasonEdit(dealLostReason?: DealLostReason): Promise<void> {
    // The promise of the modal's result is handed over unawaited. The form closes with true after
    // saving; closing it otherwise doesn't give that result.
    await this.#actions.after(this.#navigation.openModal(DealLostReasonFormComponent, { dealLostReason }, SMALL));
  }

  protected showdealLostReasonOptions(event: Event, reason: DealLostReason): Promise<void> {
    // Passes the requests as functions, so nothing is sent before the user has chosen an option.
    return this.#actions.showOptions(event, {
      name: reason.name,
      active: reason.active,
      edit: () => this.dealLostReasonEdit(reason),
      // Sends the whole reason with only its active state replaced, and leaves the row's own
      // object unchanged. The row comes from the server, so its db_id is taken as present.
      setActive: (active) => this.#service.updatedDealLostReason({ ...reason, active }, reason.db_id!),
      remove: () => this.#service.deleteDealLostReason(reason.db_id!),
      question: 'deal_reason_delete_question',
    });
  }
}
