import { Component, computed, inject, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeService } from '#core/notices/notice.service';
import { LatestAnswer } from '#core/requests/latest-answer';
import { sortByField } from '#core/utils/app-utils';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { AnnualReadjustmentService } from '../annual-readjustment.service';
import { type ReadjustmentIndex, WITHOUT_READJUSTMENT } from '../lease';
import type { FieldErrors } from './faults';

/** The price index that a value follows each year, or none. It reads the indexes itself. */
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
    @if (failed()) {
      <p>
        {{ 'annual_readjustment_get_error' | translate }}
        <button type="button" class="text-link" (click)="load()">{{ 'try_again' | translate }}</button>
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
  readonly value = model.required<ReadjustmentIndex>();
  /** A translation key. */
  readonly label = input('annual_readjustment');
  readonly errors = input<FieldErrors>([]);
  /** The index that new records start with, once the list has arrived. */
  readonly usual = output<ReadjustmentIndex>();

  readonly #indexes = signal<readonly ReadjustmentIndex[]>([]);
  protected readonly annualReadjustmentsTypes = computed(() => [WITHOUT_READJUSTMENT, ...sortByField(this.#indexes())]);

  readonly #notices = inject(NoticeService);
  readonly #readjustments = inject(AnnualReadjustmentService);
  readonly #reading = new LatestAnswer();
  protected readonly failed = signal(false);

  constructor() {
    this.load();
  }

  protected load(): void {
    this.#reading.ask({
      ask: () => this.#readjustments.getAnnualReadjustments(),
      take: (indexes) => {
        this.failed.set(false);
        this.#indexes.set(indexes);
        const usual = indexes.find(({ name }) => name === 'IGP-M') ?? indexes[0];
        if (usual) this.usual.emit({ name: usual.name, db_id: usual.db_id });
      },
      fail: () => {
        this.failed.set(true);
        this.#notices.error('annual_readjustment_get_error');
      },
    });
  }
}
