import { Component, computed, inject, input, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { agreementRights } from '#core/user/agreement-rights';
import { SumCardsComponent } from '#financial/inputs/sum-cards.component';
import { documentKind } from '#leases/inputs/parties/parties';
import { PartyContacts } from '#leases/inputs/parties/party-contacts.service';
import { Device } from '#platform/device/device';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import type { LeaseIncome, TaxPayer } from '../federal-income';
import { FederalIncomeService } from '../federal-income.service';
import { invoiceRefusal } from '../refusals';
import { figureColumns, figureSums } from './income-figures';

const COLUMNS: TableColumn<LeaseIncome>[] = [
  { name: 'landlord', title: 'property_owner', width: 170, sortable: true, value: (row) => row.landlord.name },
  { name: 'tenant', width: 140, sortable: true, value: (row) => row.tenant.name, onPhone: 'hidden' },
  ...figureColumns,
];

/** What the agency declares for a year, who keeps it from being declared, and the file for the tax office. */
@Component({
  selector: 'dimob-declaration',
  imports: [
    DataTableComponent,
    ItemEmptyMessageComponent,
    ListTextComponent,
    ReadingNoteComponent,
    SumCardsComponent,
    TableCellDirective,
    TranslatePipe,
    ValueFormatPipe,
  ],
  template: `
    @if (reading.error(); as error) {
      <reading-note [failure]="refusal(error, 'federal_not_read')" (again)="reading.reload()" />
    } @else {
      @let dimob = reading.value();
      <sum-cards [parts]="sums()" [waiting]="!dimob" />
      @if (dimob?.missing?.length) {
        <p class="bar missing" role="alert">
          {{ 'dimob_error_document' | translate }}
          @for (person of dimob?.missing; track person.db_id) {
            <button type="button" class="text-link" (click)="complete(person)">{{ person.name }}</button>
          }
        </p>
      }
      <p class="bar">
        <span>{{
          dimob?.generated_at
            ? ('dimob_generated_at' | translate: { at: dimob?.generated_at | valueFormat: 'date_at_time' })
            : ('dimob_hint' | translate)
        }}</span>
        @if (dimob?.url; as url) {
          <button type="button" class="button" (click)="download(url)">{{ 'download' | translate }}</button>
        }
        @if (rights.write()) {
          <button
            type="button"
            class="button main"
            [disabled]="!dimob?.incomes?.length"
            [attr.aria-busy]="working()"
            (click)="generate()"
          >
            {{ 'dimob_generate' | translate }}
          </button>
        }
      </p>
      <data-table
        [label]="'dimob_title' | translate"
        [rows]="dimob?.incomes"
        [key]="keyOf"
        [columns]="columns"
        [sort]="firstSort"
      >
        <list-text
          *tableCell="let row of dimob?.incomes; named: 'landlord'"
          [main]="row.landlord.name"
          [more]="('lease' | translate) + ' ' + row.lease.code + ' · ' + row.property_address"
        />
        <item-empty-message whenEmpty icon="gavel" message="dimob_error_empty" />
      </data-table>
    }
  `,
  styleUrl: './federal.css',
})
export class DimobDeclarationComponent {
  readonly year = input.required<number>();

  readonly #service = inject(FederalIncomeService);
  readonly #people = inject(PartyContacts);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  protected readonly rights = agreementRights();
  protected readonly refusal = invoiceRefusal;
  protected readonly columns = COLUMNS;
  protected readonly firstSort = { order_by: 'landlord', sort_by: 'asc' } as const;
  protected readonly keyOf = ({ lease, landlord, tenant }: LeaseIncome): string =>
    `${lease.db_id} ${landlord.db_id} ${tenant.db_id}`;

  protected readonly reading = rxResource({
    params: this.year,
    stream: ({ params }) => this.#service.getDimob(params),
  });
  protected readonly sums = computed(() => figureSums(this.reading.value()?.incomes));
  protected readonly working = signal(false);

  protected async complete({ db_id, type }: TaxPayer): Promise<void> {
    if (await this.#people.complete({ code: '', db_id, type: type as ContactKind }, documentKind(type)))
      this.reading.reload();
  }

  protected async generate(): Promise<void> {
    if (this.working()) return;
    this.working.set(true);
    try {
      const dimob = await firstValueFrom(this.#service.generateDimob(this.year()));
      if (dimob.year === this.year()) this.reading.set(dimob);
    } catch (error) {
      this.#notices.error(invoiceRefusal(error, 'dimob_not_generated'), { duration: 6000 });
    } finally {
      this.working.set(false);
    }
  }

  protected download(url: string): void {
    this.#device.openInSystem(url);
  }
}
