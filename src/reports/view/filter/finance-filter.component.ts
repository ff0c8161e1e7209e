/*
 * Holds the choices that narrow a financial report and writes them to one filters model shared
 * with the parent. Each choice is merged into that model as a partial change, so the other filters
 * stay as they are. What can be chosen depends on the source and on whether the report is shared:
 * accounts and tags are tied to the agency's own cash book, and shared readers get no people to
 * choose. Contacts and categories are picked in a modal or popover, and closing it without a
 * choice changes nothing.
 */
import { Component, computed, inject, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { finalize, map } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import type { KeyPart } from '#core/language/key-part';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { getAccountType } from '#core/user/current-agency';
import { FinancialAccountsService } from '#financial/financial-accounts.service';
import { FinancialTransactionsService } from '#financial/financial-transactions.service';
import { type Choice, ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { TransactionTagsInputComponent } from '#financial/inputs/transaction/transaction-tags-input.component';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { offered } from '../../offered';
import type { FinanceSource, ReportField } from '../../report';
import type { ReportErpFilters } from '../report-question';
import { financeOptions, storedMethods } from './finance-options';

/**
 * Clears the four contact fields together, so that no id is left behind without its name.
 */
const NO_CONTACT = { contact_name: '', contact_id: '', contact_type: '', user_id: '' };
const NO_OWNER = { owner_name: undefined, owner_id: undefined, owner_type: undefined };

/** The filters of a report on money. */
@Component({
  selector: 'finance-filter',
  imports: [
    ChoiceFieldComponent,
    PickFieldComponent,
    RadioGroupComponent,
    SwitchFieldComponent,
    TransactionTagsInputComponent,
    TranslatePipe,
  ],
  templateUrl: './finance-filter.component.html',
  host: { style: 'display: contents' },
})
export class FinanceFilterComponent {
  readonly source = input.required<FinanceSource>();
  /** The grouping of the shown result. */
  readonly groupedBy = input.required<string>();
  readonly isCashFlow = input.required<boolean>();
  /**
   * A two-way model: the parent sees each change, and its own updates show up here.
   */
  readonly erpFilters = model.required<ReportErpFilters>();
  /**
   * The columns of a shared report. Its readers have no access to the agency's lists, and can only group by these
   * columns.
   */
  readonly sharedFields = input<readonly ReportField[]>();
  /** A tag was added. */
  readonly searchByTags = output();

  readonly #navigation = inject(Navigation);
  readonly #accounts = inject(FinancialAccountsService);
  readonly #transactions = inject(FinancialTransactionsService);
  readonly #texts = inject(TranslateUtils);

  /** Agencies of services have no landlords whose bills they pay. */
  protected readonly managesForOthers = hasProperties(getAccountType());
  /**
   * An empty list of shared fields still marks the report as shared; only undefined means that it
   * isn't.
   */
  protected readonly ownBooks = computed(() => this.source() === 'finances' && !this.sharedFields());
  protected readonly options = computed(() => {
    const [options, fields] = [financeOptions(this.source()), this.sharedFields()];
    // An option with an empty reference stays in any case. The others stay if the report isn't
    // shared or if one of its columns has that name.
    const isShown = ({ reference }: Choice): boolean =>
      !reference || !fields || fields.some(({ name }) => name === reference);
    return { ...options, group: options.group.filter(isShown) };
  });
  /**
   * Finalize turns this off when the request succeeds and also when it fails, so the field can't
   * keep loading after an error.
   */
  protected readonly loadingAccount = signal(true);
  /**
   * The entry for all accounts comes first and has an empty reference. Ids become text so that
   * references have one type.
   */
  protected readonly accounts = offered(this.ownBooks, () =>
    this.#accounts.getAccounts().pipe(
      finalize(() => this.loadingAccount.set(false)),
      map(({ accounts }): Choice[] => [
        { name: 'filter_all', reference: '' },
        ...accounts.map(({ name, db_id }) => ({ name, reference: String(db_id) })),
      ]),
    ),
  );
  /**
   * Needs the same own cash book as the accounts, but is left out for cash flows.
   */
  protected readonly tags = offered(
    () => this.ownBooks() && !this.isCashFlow(),
    () => this.#transactions.getTags(),
  );
  /**
   * Leases have two parties, a tenant and an owner; other sources have one contact. Each entry
   * carries the changes that clear it, so removing one party leaves the other alone.
   */
  protected readonly people = computed(() => {
    if (this.sharedFields()) return [];
    const { contact_name, owner_name = '' } = this.erpFilters();
    const leases = this.source() === 'leases';
    const contact = { owner: false, label: leases ? 'tenants' : 'contact', name: contact_name, none: NO_CONTACT };
    return leases ? [contact, { owner: true, label: 'owners', name: owner_name, none: NO_OWNER }] : [contact];
  });
  /**
   * The stored filter starts with the translated name, which depends on the language, so it is
   * skipped. The method is found by the first stored value after it; no match gives an empty
   * choice.
   */
  protected readonly method = computed(() => {
    const [, stored] = this.erpFilters().payment_method ?? [];
    return Object.keys(storedMethods).find((name) => storedMethods[name]![0] === stored) ?? '';
  });
  protected readonly cashFlowTypes = (['realized', 'realized_and_predicted'] as const).map((value) => ({
    name: `report_filter_${value}`,
    value,
  }));

  /**
   * Builds a new object, since a signal wouldn't notice a change made inside the old one. A key
   * given as undefined overwrites the earlier value.
   */
  protected change(changes: Partial<ReportErpFilters>): void {
    this.erpFilters.update((filters) => ({ ...filters, ...changes }));
  }

  protected selectPaymentMethod(method: string): void {
    const name = this.#texts.getTranslation(`report_method_${method as KeyPart<'report_method_'>}`);
    // The name goes in front of the stored values, the layout that the method signal above reads
    // back. An empty method clears the filter.
    this.change({ payment_method: method ? [name, ...storedMethods[method]!] : undefined });
  }

  /** Only the cash book has users as counterparts. A newly chosen user or contact replaces the previous one. */
  protected async selectContact(owner: boolean): Promise<void> {
    const params = {
      searchOption: 'contact',
      searchContactOption: 'contact',
      creates: false,
      getUsers: this.source() === 'finances',
    } as const;
    // Accepts a single result, a list or nothing, and takes the first. After a dismissed modal
    // there is none, and the filters stay as they were.
    const [found] = [(await this.#navigation.openModal('SearchModalComponent', params, MEDIUM)) ?? []].flat();
    if (!found) return;
    const [id, name, type] = [String(found.db_id), found.name ?? '', found.type as string];
    // An owner is stored in fields of its own, so the chosen contact isn't touched.
    if (owner) this.change({ owner_id: id, owner_name: name, owner_type: type });
    else
      this.change({
        ...NO_CONTACT,
        contact_name: name,
        contact_type: type,
        [type === 'user' ? 'user_id' : 'contact_id']: id,
      });
  }

  /** Choosing "all" returns an empty list, which keeps the earlier choice. */
  protected async selectCategories(element: Element): Promise<void> {
    const params = { showButtonAdd: false, multipleSelectEnabled: true, filterAll: true };
    const chosen = await this.#navigation.openPopover('TransactionCategoriesComponent', params, { element });
    // Makes a list of one line, several or none, so that a closed popover ends the same way as an
    // empty choice.
    const lines = [chosen ?? []].flat();
    if (!lines.length) return;
    // The two lists run in parallel: entry 1 of the subcategories belongs to entry 1 of the
    // categories. A line without a subcategory still takes its place, so neither list may be
    // filtered or sorted alone.
    this.change({
      categories: lines.map(({ name }) => name),
      subcategories: lines.map(({ subcategory }) => subcategory),
    });
  }
}
