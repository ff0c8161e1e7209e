import type { BankAccountEntry } from '#contacts/contact';
import type { Day } from '#core/dates/day';
import type { TransactionType } from '#core/user/user-rules';
import type { ConciliationTransactionItem } from './conciliation';
import type { FinancialAccount } from './financial-account';
import type { FinancialCategory, FinancialCategoryGroups, FinancialCategoryList } from './financial-category';
import type { FinancialCategoryTypeEnum, TransactionFormTypeEnum } from './financial-enums';
import type { FinancialTransaction, FinancialTransactionFilter } from './financial-transaction';
import type {
  LandlordAccount,
  LandlordPayee,
  LandlordTransaction,
  LandlordTransactionFilter,
} from './landlords/landlord-account';

/** A bank, or another entry that is chosen by its name. */
export interface BankChoice {
  name: string;
  code?: string;
  db_id?: number;
  id?: string;
}

/** An entry that is part of a sum: a transaction of the agency or of a landlord's account. */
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
  /** If missing, the picker reads the agency's categories. */
  categories?: FinancialCategoryList;
  /** The type to offer. If missing it follows from `transactionType`, and without that both are offered. */
  categoryType?: FinancialCategoryTypeEnum;
  transactionType?: string;
  /** False hides the button that opens the category settings. */
  showButtonAdd?: boolean;
  multipleSelectEnabled?: boolean;
  /** Adds "all", which closes with an empty list. */
  filterAll?: boolean;
  /** Shows one type at a time, with a switch. */
  landlordAccount?: boolean;
  disableRevenues?: boolean;
}

declare module '#core/navigation/names' {
  interface Screens {
    AccountFormPage: Opens<{ account?: FinancialAccount }, { db_id: string }>;
    /** "add" if the user wants to enter another account. */
    BankAccountPickerComponent: Opens<
      { bankAccounts: readonly BankAccountEntry[]; bankAccountSelected?: BankAccountEntry },
      BankAccountEntry | 'add'
    >;
    /** Closes with the same object that it was given. */
    BankSelectComponent: Opens<{ bankList: readonly BankChoice[]; title?: string }, BankChoice>;
    /** `accountId` is set if transactions of the account may have changed. */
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
    /** The statement of one entry or of some days. By default it covers this month. */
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
    /** Creates an entry, or reads and edits the given one. Closes with the saved data. */
    LandlordTransactionFormComponent: Opens<
      {
        landLordAccount: LandlordAccount;
        transaction?: LandlordTransaction;
        transaction_type?: LandlordTransaction['transaction_type'];
        transaction_description?: string;
        transaction_value?: number;
        /** For payouts: the amount that is available in total, and who gets this part of it. */
        available?: number;
        payee?: LandlordPayee;
      },
      LandlordTransaction
    >;
    MoveTransactionsComponent: Opens<{
      currentFinancialCategory: FinancialCategory;
      categoriesGroups: FinancialCategoryGroups;
    }>;
    /** A popover. Choosing an entry opens it. */
    PopoverFinancesItemsComponent: Opens<{ items: readonly FinanceItem[]; locale?: string }>;
    'settings/financial-categories': Opens<{
      categoryType?: FinancialCategoryTypeEnum;
      pageOrigin?: string;
      accountType?: string;
    }>;
    /** A popover. Closes with the same object that it was given. */
    TransactionAccountsComponent: Opens<{ accounts: readonly FinancialAccount[] }, FinancialAccount>;
    /** A popover. Closes with a list if `multipleSelectEnabled` is set. The option "none" has an empty name. */
    TransactionCategoriesComponent: Opens<CategoryChoiceOptions, FinancialCategory | FinancialCategory[]>;
    TransactionFilterComponent: Opens<
      { filter: FinancialTransactionFilter; kinds: readonly TransactionType[] },
      FinancialTransactionFilter
    >;
    /**
     * `transaction` prefills a new one. Closes with the key of the saved or deleted transaction, and the day of a saved
     * one.
     */
    TransactionFormComponent: Opens<
      { transaction?: Partial<FinancialTransaction>; formType?: TransactionFormTypeEnum },
      { transaction_id: string; day?: Day }
    >;
  }
}
