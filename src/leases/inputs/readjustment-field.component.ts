/*
 * Loads the price indexes, offers them in a select field and writes the user's choice back as a
 * name and `db_id`. Each successful load also reports a suggested index through an output, without
 * touching the current value, so the host decides whether to adopt it. A failed load raises a
 * notice and leaves a message with a retry button.
 */
import { Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { Reading } from '#core/requests/reading';
import { sortByField } from '#core/utils/app-utils';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { AnnualReadjustmentService } from '../annual-readjustment.service';
import { type ReadjustmentIndex, WITHOUT_READJUSTMENT } from '../lease';
import type { FieldErrors } from './faults';

/** A select field for the price index of the yearly readjustment. It loads the indexes itself. */
@Component({
  selector: 'readjustment-field',
  imports: [SelectFieldComponent, TranslatePipe],
  template: `
    <select-field
      [label]="label() | translate"
      [items]="annualReadjustmentsTypes()"
      [errors]="errors()"
      [value]="value().name"
      (chosen)="value.set({ name: $event.name, db_id: $event.db_id })"
    />
    @if (indexes.failure()) {
      <p>
        {{ 'annual_readjustment_get_error' | translate }}
        <button type="button" class="text-link" (click)="indexes.again()">{{ 'try_again' | translate }}</button>
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 4px 0 0;
      color: var(--danger);
      font-size: 12px;
      line-height: 16px;
    }
  `,
})
export class ReadjustmentFieldComponent {
  /**
   * The select field is given only the name, so a value must carry the name of a listed index to
   * match an item.
   */
  readonly value = model.required<ReadjustmentIndex>();
  /** A translation key. */
  readonly label = input('annual_readjustment');
  readonly errors = input<FieldErrors>([]);
  /** Emits the default index when the list has loaded. */
  readonly usual = output<ReadjustmentIndex>();

  readonly #notices = inject(NoticeService);
  readonly #readjustments = inject(AnnualReadjustmentService);
  protected readonly indexes = new Reading(() =>
    this.#readjustments.getAnnualReadjustments().pipe(
      tap({
        next: (indexes) => this.#tellUsual(indexes),
        // `tap` doesn't swallow the error: it still reaches `Reading`, whose `failure()` shows the
        // retry button.
        error: () => this.#notices.error('annual_readjustment_get_error'),
      }),
    ),
  );
  /** Empty until the indexes are read: "without readjustment" alone would look as if there were no others. */
  protected readonly annualReadjustmentsTypes = computed(() => {
    const indexes = this.indexes.value();
    // An empty list that was read is truthy, so it still offers "without readjustment".
    return indexes ? [WITHOUT_READJUSTMENT, ...sortByField(indexes)] : [];
  });

  #tellUsual(indexes: readonly ReadjustmentIndex[]): void {
    // The fallback is the first index in the order received, not in the sorted order of the select
    // field.
    const usual = indexes.find(({ name }) => name === 'IGP-M') ?? indexes[0];
    // With no indexes at all, nothing is emitted.
    if (usual) this.usual.emit({ name: usual.name, db_id: usual.db_id });
  }
}
