import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable, tap } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import type { Contract } from '#contracts/contract';
import { ContractService } from '#contracts/contract.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { sumMoney } from '#core/money/money';
import { NoticeService } from '#core/notices/notice.service';
import { keepAgency } from '#core/requests/keep-agency';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { agreementRights } from '#core/user/agreement-rights';
import { type SumCard, SumCardsComponent } from '#financial/inputs/sum-cards.component';
import { documentKind } from '#leases/inputs/parties/parties';
import { PartyContacts } from '#leases/inputs/parties/party-contacts.service';
import { Device } from '#platform/device/device';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import type { Selection } from '#widgets/lists/list-selection';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { runEach } from '#widgets/lists/run-each';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import type { Dimob, LeaseIncome, TaxPayer } from '../federal-income';
import { FederalIncomeService } from '../federal-income.service';
import { invoiceRefusal } from '../refusals';
import { figureColumns, figureSums } from './income-figures';

/** A row: one owner's income from a lease or a sale. */
interface Declared extends Pick<LeaseIncome, 'rent' | 'fee' | 'withheld'> {
  key: string;
  owner: string;
  payer: string;
  about: string;
  sale: number;
  lease?: number;
  /** The code of a sale's contract. */
  contract?: string;
}

const COLUMNS: TableColumn<Declared>[] = [
  { name: 'owner', title: 'property_owner', width: 170, sortable: true },
  { name: 'payer', title: 'payer', width: 140, sortable: true, onPhone: 'hidden' },
  ...figureColumns,
];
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
      @if (omitted().length) {
        <p class="bar missing">
          <span>{{
            (showsOmitted() ? 'dimob_left_out_hint' : 'dimob_left_out')
              | translate: { value: omittedValue() | valueFormat: 'currency' }
          }}</span>
          <button type="button" class="button" (click)="opened.set(!showsOmitted())">
            {{ (showsOmitted() ? 'back' : 'dimob_view_left_out') | translate }}
          </button>
          @if (showsOmitted() && rights.write()) {
            <button type="button" class="button main" [attr.aria-busy]="working()" (click)="include()">
              {{ (selected() ? 'dimob_include_chosen' : 'dimob_include_all') | translate }}
            </button>
          }
        </p>
      }
      @if (!showsOmitted()) {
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
      }
      <data-table
        [label]="'dimob_title' | translate"
        [rows]="shown()"
        [key]="keyOf"
        [columns]="columns()"
        [sort]="firstSort"
        [selectable]="showsOmitted() && rights.write()"
        [(selected)]="selected"
      >
        <list-text *tableCell="let row of shown(); named: 'owner'" [main]="row.owner" [more]="row.about" />
        <item-empty-message whenEmpty icon="gavel" message="dimob_error_empty" />
      </data-table>
    }
  `,
  styleUrl: './federal.css',
})
export class DimobDeclarationComponent {
  readonly year = input.required<number>();

  readonly #service = inject(FederalIncomeService);
  readonly #contracts = inject(ContractService);
  readonly #people = inject(PartyContacts);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  readonly #texts = inject(TranslateUtils);
  protected readonly rights = agreementRights();
  protected readonly refusal = invoiceRefusal;
  protected readonly firstSort = { order_by: 'owner', sort_by: 'asc' } as const;
  protected readonly keyOf = ({ key }: Declared): string => key;

  protected readonly reading = rxResource({
    params: this.year,
    stream: ({ params }) => this.#service.getDimob(params),
  });
  protected readonly rows = computed(() => this.#rowsOf(this.reading.value()));
  protected readonly omitted = computed(() => this.#rowsOf(this.reading.value()?.left_out) ?? []);
  protected readonly omittedValue = computed(() => sumMoney(this.omitted().map(({ rent, sale }) => rent + sale)));
  protected readonly opened = linkedSignal({ source: this.year, computation: () => false });
  protected readonly showsOmitted = computed(() => this.opened() && this.omitted().length > 0);
  protected readonly shown = computed(() => (this.showsOmitted() ? this.omitted() : this.rows()));
  protected readonly selected = linkedSignal<boolean, Selection>({
    source: this.showsOmitted,
    computation: () => undefined,
  });

  #rowsOf(dimob: Pick<Dimob, 'incomes' | 'sales'> | undefined): Declared[] | undefined {
    if (!dimob) return undefined;
    const [lease, contract] = ['lease', 'contract'].map((key) => this.#texts.getTranslation(key));
    const leases = dimob.incomes.map(({ landlord, tenant, rent, fee, withheld, ...of }) => ({
      key: `lease ${of.lease.db_id} ${landlord.db_id} ${tenant.db_id}`,
      owner: landlord.name,
      payer: tenant.name,
      about: `${lease} ${of.lease.code} · ${of.property_address}`,
      rent,
      fee,
      withheld,
      sale: 0,
      lease: of.lease.db_id,
    }));
    const sales = dimob.sales.map(({ owner, buyer, value, ...of }) => ({
      key: `contract ${of.contract.db_id} ${owner.db_id} ${buyer.db_id}`,
      owner: owner.name,
      payer: buyer.name,
      about: `${contract} ${of.contract.code} · ${of.property_address}`,
      rent: 0,
      fee: 0,
      withheld: 0,
      sale: value,
      contract: of.contract.code,
    }));
    return [...leases, ...sales];
  }

  readonly #sales = computed(() => sumMoney(this.rows()?.map(({ sale }) => sale) ?? []));
  /** Shown only if there are sales, which few agencies bill. */
  protected readonly columns = computed(() => (this.shown()?.some(({ sale }) => sale) ? [...COLUMNS, SALES] : COLUMNS));
  protected readonly sums = computed((): SumCard[] => {
    const [rents, fees, withheld] = figureSums(this.rows()) as [SumCard, SumCard, SumCard];
    if (!this.#sales()) return [rents, fees, withheld];
    return [rents, fees, { ...withheld, minor: true }, { name: 'federal_sales', value: this.#sales(), plain: true }];
  });
  protected readonly working = signal(false);

  protected async complete({ db_id, type }: TaxPayer): Promise<void> {
    if (await this.#people.complete({ code: '', db_id, type: type as ContactKind }, documentKind(type)))
      this.reading.reload();
  }

  /** Includes the selected leases and sales, or all. */
  protected async include(): Promise<void> {
    if (this.working()) return;
    const chosen = this.omitted().filter(({ key }) => this.selected()?.has(key) ?? true);
    const here = keepAgency();
    this.working.set(true);
    const contracts: Contract[] = [];
    const read = (code: string): Observable<unknown> =>
      this.#contracts.getContractByCode(code).pipe(tap((contract) => contracts.push(contract)));
    const outcomes = await Promise.all([
      runEach([...new Set(chosen.flatMap((row) => row.lease ?? []))], (lease) => this.#service.includeLease(lease)),
      runEach([...new Set(chosen.flatMap((row) => row.contract ?? []))], read),
    ]);
    const changed = await here(() =>
      runEach(contracts, (contract) => this.#contracts.updateContract({ ...contract, include_in_dimob: true })),
    );
    if ([...outcomes.flat(), ...changed].some(({ error }) => error))
      this.#notices.error('dimob_not_included', { duration: 6000 });
    this.working.set(false);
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
