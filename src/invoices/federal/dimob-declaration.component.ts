/*
 * Reads the declaration for the year input and derives the table rows, the columns and the sum
 * cards from that one result. Leases and sales are flattened into a common row shape, so one table
 * can show both. Completing a person's document reads the declaration again, while creating the
 * file puts the reply in place of the value read before; either way everything derived from it
 * follows. The file can be requested only when there are rows and nobody's document is missing.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { TranslateUtils } from '#core/language/translate-utils';
import { sumMoney } from '#core/money/money';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { agreementRights } from '#core/user/agreement-rights';
import { type SumCard, SumCardsComponent } from '#financial/inputs/sum-cards.component';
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
import { invoiceRefusals } from '../refusals';
import { figureColumns, figureSums } from './income-figures';

/** A row: one owner's income from a lease or a sale. */
interface Declared extends Pick<LeaseIncome, 'rent' | 'fee' | 'withheld'> {
  /**
   * Built from the kind of contract and the database keys, because names and codes needn't be
   * unique.
   */
  key: string;
  owner: string;
  payer: string;
  about: string;
  /**
   * Zero in the rows of leases, just as rent, fee and withheld are zero in the rows of sales.
   */
  sale: number;
}

const COLUMNS: TableColumn<Declared>[] = [
  { name: 'owner', title: 'property_owner', width: 170, sortable: true },
  { name: 'payer', title: 'payer', width: 140, sortable: true, onPhone: 'hidden' },
  ...figureColumns,
];
/**
 * Kept apart from COLUMNS because it is appended only when some row has a sale other than zero.
 */
const SALES: TableColumn<Declared> = {
  name: 'sale',
  title: 'federal_sales',
  width: 136,
  fixed: true,
  format: 'currency',
  sortable: true,
};

/** The DIMOB of a year: its figures, the contacts without CPF or CNPJ, and the file for the tax office. */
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
      @if (dimob?.left_out; as value) {
        <p class="bar missing">{{ 'dimob_left_out' | translate: { value: value | valueFormat: 'currency' } }}</p>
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
            [disabled]="!rows()?.length || dimob?.missing?.length"
            [attr.aria-busy]="working()"
            (click)="generate()"
          >
            {{ 'dimob_generate' | translate }}
          </button>
        }
      </p>
      <data-table
        [label]="'dimob_title' | translate"
        [rows]="rows()"
        [key]="keyOf"
        [columns]="columns()"
        [sort]="firstSort"
      >
        <list-text *tableCell="let row of rows(); named: 'owner'" [main]="row.owner" [more]="row.about" />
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
  readonly #texts = inject(TranslateUtils);
  protected readonly rights = agreementRights();
  protected readonly refusal = invoiceRefusals();
  protected readonly firstSort = { order_by: 'owner', sort_by: 'asc' } as const;
  /**
   * An arrow function in a field, so the table can call it without the component as its receiver.
   */
  protected readonly keyOf = ({ key }: Declared): string => key;

  /**
   * Runs again whenever the year changes. The rows, columns and sums read its value, so they need
   * no update of their own.
   */
  protected readonly reading = rxResource({
    params: this.year,
    stream: ({ params }) => this.#service.getDimob(params),
  });
  /**
   * Undefined until a declaration has been read, which differs from an empty list: that one means
   * the year has nothing to declare.
   */
  protected readonly rows = computed((): Declared[] | undefined => {
    const dimob = this.reading.value();
    if (!dimob) return undefined;
    const [lease, contract] = ['lease', 'contract'].map((key) => this.#texts.getTranslation(key));
    // All three keys are needed, since a lease with two landlords gives two rows. Lease 7 with
    // landlord 3 and tenant 9 becomes "lease 7 3 9", and the first word keeps it apart from a sale
    // with the same numbers, "contract 7 3 9".
    const leases = dimob.incomes.map(({ landlord, tenant, rent, fee, withheld, ...of }) => ({
      key: `lease ${of.lease.db_id} ${landlord.db_id} ${tenant.db_id}`,
      owner: landlord.name,
      payer: tenant.name,
      about: `${lease} ${of.lease.code} · ${of.property_address}`,
      rent,
      fee,
      withheld,
      sale: 0,
    }));
    // The price goes to its own field instead of rent, so that the sum of the rents doesn't
    // include it.
    const sales = dimob.sales.map(({ owner, buyer, value, ...of }) => ({
      key: `contract ${of.contract.db_id} ${owner.db_id} ${buyer.db_id}`,
      owner: owner.name,
      payer: buyer.name,
      about: `${contract} ${of.contract.code} · ${of.property_address}`,
      rent: 0,
      fee: 0,
      withheld: 0,
      sale: value,
    }));
    return [...leases, ...sales];
  });

  readonly #sales = computed(() => sumMoney(this.rows()?.map(({ sale }) => sale) ?? []));
  /** Shown only if there are sales, which few agencies bill. */
  protected readonly columns = computed(() => (this.rows()?.some(({ sale }) => sale) ? [...COLUMNS, SALES] : COLUMNS));
  /**
   * The cast relies on figureSums returning its cards in the order rent, fee, withheld. Changing
   * that order in the figures would put the wrong card in each of these names without a type
   * error.
   */
  protected readonly sums = computed((): SumCard[] => {
    const [rents, fees, withheld] = figureSums(this.rows()) as [SumCard, SumCard, SumCard];
    // A total of zero leaves out the fourth card, so a year without sales shows three.
    if (!this.#sales()) return [rents, fees, withheld];
    return [rents, fees, { ...withheld, minor: true }, { name: 'federal_sales', value: this.#sales(), plain: true }];
  });
  /**
   * Guards generate and marks its button as busy. It is a signal because the template reads it.
   */
  protected readonly working = signal(false);

  /**
   * The code is empty because a TaxPayer has none. The declaration is read again only if the
   * contact was completed, and the new list of missing people then decides whether the file can be
   * created.
   */
  protected async complete({ db_id, type }: TaxPayer): Promise<void> {
    if (await this.#people.complete({ code: '', db_id, type: type as ContactKind }, documentKind(type)))
      this.reading.reload();
  }

  protected async generate(): Promise<void> {
    // The button is marked as busy but not disabled while this runs, so this check is what keeps a
    // second tap from sending a second request.
    if (this.working()) return;
    this.working.set(true);
    try {
      const dimob = await firstValueFrom(this.#service.generateDimob(this.year()));
      // The user may have moved to another year in the meantime. If a reply for 2023 arrives while
      // 2024 is shown, it is dropped instead of appearing under the wrong year. Otherwise it
      // becomes the current value, which saves another read.
      if (dimob.year === this.year()) this.reading.set(dimob);
    } catch (error) {
      // A reply without incomes ends here too, because fillDimob throws for it. The declaration on
      // the page stays as it was.
      this.#notices.error(this.refusal(error, 'dimob_not_generated'), { duration: 6000 });
    } finally {
      // Runs after success and failure alike; without it one failed request would block the button
      // until the component is created anew.
      this.working.set(false);
    }
  }

  protected download(url: string): void {
    this.#device.openInSystem(url);
  }
}
