/*
 * Loads a landlord's statement and shows it in a sheet that can be printed. The inputs decide what
 * is asked for: a single transaction if one is given, otherwise a period that the user can change.
 * The resource follows that choice, and its state drives the template: a value shows the statement
 * and enables printing, while anything else shows the reading note, which can start a reload.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { PrintService } from '#core/printing/print.service';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { monthOf } from '../../inputs/period';
import { TransactionPeriodComponent } from '../../inputs/transaction/transaction-period.component';
import { LandlordAccountsService } from '../landlord-accounts.service';
import { refusalTexts } from '../../refusals';
import { OnlendingContainerComponent } from './onlending-container.component';

/** The landlord's statement of a period or of one payout. */
@Component({
  selector: 'landlord-onlending',
  imports: [
    OnlendingContainerComponent,
    PageHeaderComponent,
    ReadingNoteComponent,
    TransactionPeriodComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'landlord_onlending_receipt' | translate">
      <button
        type="button"
        class="icon-button"
        [title]="'print' | translate"
        [attr.aria-label]="'print' | translate"
        [disabled]="!onlendingTemplate.hasValue()"
        (click)="print()"
      >
        <i class="icon" aria-hidden="true">print</i>
      </button>
    </page-header>
    @if (!landlord_transaction_id()) {
      <transaction-period [initialRange]="period()" (changePeriod)="period.set($event)" />
    }
    <div class="sheet">
      @if (onlendingTemplate.hasValue()) {
        <onlending-container [onlendingBody]="onlendingTemplate.value().body" />
      } @else {
        <reading-note [failure]="failure()" (again)="onlendingTemplate.reload()" />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
      min-block-size: 0;
      background: var(--card);
    }
    transaction-period {
      justify-content: center;
      padding: 4px;
      border-block-end: 1px solid var(--line);
    }
    .sheet {
      flex: 1;
      min-block-size: 0;
      overflow: auto;
    }
    @media print {
      page-header,
      transaction-period {
        display: none;
      }
    }
  `,
})
export class LandlordOnlendingComponent {
  readonly landlordAccountId = input.required<string>();
  /**
   * If set, it replaces the period altogether: the template hides the period picker, and the
   * request carries only this id.
   */
  readonly landlord_transaction_id = input<string>();
  readonly start_at = input<Day | null>();
  readonly end_at = input<Day | null>();

  readonly #refusalOf = refusalTexts();
  readonly #service = inject(LandlordAccountsService);
  readonly #printer = inject(PrintService);
  /**
   * Asked for once, when the component is created, and used for the default month.
   */
  readonly #today = inject(Dates).today();
  /**
   * Both days are needed; with only start_at set, the whole month of today is used instead. The
   * picker overwrites the value through set(), and that choice lasts until one of the inputs
   * changes.
   */
  protected readonly period = linkedSignal(() => {
    const [start_at, end_at] = [this.start_at(), this.end_at()];
    return start_at && end_at ? { start_at, end_at } : monthOf(this.#today);
  });
  /**
   * A change of the transaction or the period gives new params, and with them a new request. Both
   * branches return an object, so the resource is never left idle by undefined params.
   */
  protected readonly onlendingTemplate = rxResource({
    params: () =>
      this.landlord_transaction_id() ? { landlord_transaction_id: this.landlord_transaction_id() } : this.period(),
    stream: ({ params }) => this.#service.getOnlendingStatement(this.landlordAccountId(), params),
  });
  /**
   * Empty as long as there is no error, so the reading note gets a failure text only after a
   * failed request and not while loading.
   */
  protected readonly failure = computed(() =>
    this.onlendingTemplate.error()
      ? this.#refusalOf(this.onlendingTemplate.error(), 'landlord_statement_not_read')
      : '',
  );

  /**
   * The button is disabled until a statement is there. The print styles above hide the header and
   * the period picker, so of this component only the sheet reaches the paper.
   */
  protected print(): void {
    this.#printer.print('portrait').subscribe();
  }
}
