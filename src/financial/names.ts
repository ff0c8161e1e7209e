import type { BankAccountEntry } from '#contacts/contact';
import type { Day } from '#core/dates/day';
import type { TransactionType } from '#core/user/user-rules';
import type { ConciliationTransactionItem } from './conciliation';
import type { FinancialAccount } from './financial-account';
import type { FinancialCategory, FinancialCategoryGroups, FinancialCategoryList } from './financial-category';
import type { FinancialCategoryTypeEnum, TransactionFormTypeEnum } from './financial-enums';
import type { FinancialTransaction, FinancialTransactionFilter } from './financial-transaction';
import type { LandlordAccount, LandlordTransaction, LandlordTransactionFilter } from './landlords/landlord-account';

/** A bank, or anything else that has a name to be chosen by. */
export interface BankChoice {
  name: string;
  code?: string;
  db_id?: number;
  id?: string;
}

/** An entry behind a sum: a transaction of the agency, or else one of a landlord's account. */
export interface FinanceItem {
  transaction_id?: string;
  landlord_account_id?: string;
  due_date?: Day | null;
  paid_at?: Day | null;
  contact: string;
  description: string;
  value: number;
}

export interface CategoryChoiceOptions {
  /** Without them the picker reads the agency's list by itself. */
  categories?: FinancialCategoryList;
  /** The kind to offer; without it the transaction's kind tells, and without that both are offered. */
  categoryType?: FinancialCategoryTypeEnum;
  transactionType?: string;
  /** False hides the way to the categories' settings. */
  showButtonAdd?: boolean;
  multipleSelectEnabled?: boolean;
  /** Adds "all", which closes with an empty list. */
  filterAll?: boolean;
  /** One kind at a time, with a switch between them. */
  landlordAccount?: boolean;
  disableRevenues?: boolean;
}

declare module '#core/navigation/names' {
  interface Screens {
    AccountFormPage: Opens<{ account?: FinancialAccount }, { db_id: string }>;
    /** "add" when the person wants another account than these. */
    BankAccountPickerComponent: Opens<
      { bankAccounts: readonly BankAccountEntry[]; bankAccountSelected?: BankAccountEntry },
      BankAccountEntry | 'add'
    >;
    /** Closes with the very entry that it was given. */
    BankSelectComponent: Opens<{ bankList: readonly BankChoice[]; title?: string }, BankChoice>;
    /** Names the account when its book may have changed. */
    ConciliationPage: Opens<{ account: FinancialAccount; date?: Day }, { accountId?: string }>;
    ConciliationTransactionSearchComponent: Opens<
      {
        conciliationAccount: FinancialAccount;
        conciliationValue: number;
        conciliationDescription: string;
        conciliationPaidAt: Day;
        selectedTransactions?: readonly ConciliationTransactionItem[];
      },
      ConciliationTransactionItem[]
    >;
    'financial-accounts-page': Opens;
    'financial-landlord-page': Opens<{ landlordAccountId?: RecordKey }>;
    'financial-transaction-page': Opens<{
      account?: FinancialAccount;
      financialTransactionId?: RecordKey;
      financialTransactionPaidAt?: Day;
    }>;
    FinancialSubcategoryLayerComponent: Opens<
      { popoverState?: string; financialCategory: FinancialCategory; categories: readonly string[] },
      FinancialCategory
    >;
    /** The statement of one entry, or of some days; without either, of this month. */
    LandlordOnlendingComponent: Opens<{
      landlordAccountId: string;
      landlord_transaction_id?: string;
      start_at?: Day | null;
      end_at?: Day | null;
    }>;
    LandlordTransactionFilterComponent: Opens<
      { filterParams?: LandlordTransactionFilter; contactId: string; contactType: LandlordAccount['contact_type'] },
      LandlordTransactionFilter
    >;
    /** The given entry, which it reads again, or a new one. Closes with what it has sent. */
    LandlordTransactionFormComponent: Opens<
      {
        landLordAccount: LandlordAccount;
        transaction?: LandlordTransaction;
        transaction_type?: LandlordTransaction['transaction_type'];
        transaction_description?: string;
        transaction_value?: number;
      },
      LandlordTransaction
    >;
    MoveTransactionsComponent: Opens<{
      currentFinancialCategory: FinancialCategory;
      categoriesGroups: FinancialCategoryGroups;
    }>;
    /** A popover. Choosing an entry leads to it. */
    PopoverFinancesItemsComponent: Opens<{ items: readonly FinanceItem[] }>;
    'settings/financial-categories': Opens<{
      categoryType?: FinancialCategoryTypeEnum;
      pageOrigin?: string;
      accountType?: string;
    }>;
    /** A popover. Closes with the very account that it was given. */
    TransactionAccountsComponent: Opens<{ accounts: readonly FinancialAccount[] }, FinancialAccount>;
    /** A popover. Closes with a list where several may be chosen; the line for "none" has an empty name. */
    TransactionCategoriesComponent: Opens<CategoryChoiceOptions, FinancialCategory | FinancialCategory[]>;
    TransactionFilterComponent: Opens<
      { filter: FinancialTransactionFilter; kinds: readonly TransactionType[] },
      FinancialTransactionFilter
    >;
    /** A new one begins with whatever `transaction` says. Closes with the key of what was saved or deleted. */
    TransactionFormComponent: Opens<
      { transaction?: Partial<FinancialTransaction>; formType?: TransactionFormTypeEnum },
      { transaction_id: string }
    >;
  }
}
