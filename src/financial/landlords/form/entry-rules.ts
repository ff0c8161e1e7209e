/*
 * Holds the rules of the entry form as plain functions, without state of their own. One group
 * derives from a stored entry which fields its links lock, and the draft turns that list into
 * answers for single fields. Another checks the edited entry and names the first mistake as a
 * translation key. The rest recognizes fees by their text and turns refusals of the server into
 * translation keys.
 */
import { findRefusal } from '#core/requests/find-refusal';
import { foldAccents } from '#core/texts/fold-accents';
import { RequestError } from '#core/requests/request-error';
import type { LandlordTransaction } from '../landlord-account';
import { LandlordTransactionUtilsService } from '../landlord-transaction-utils.service';
import { landlordRefusals } from '../server-refusals';

/** Element ids of the form's parts. */
export type Block =
  `${'value' | 'dueDate' | 'dateOnlending' | 'repeatType' | 'description' | 'contact' | 'beneficiary' | 'accountFrom' | 'accountTo' | 'landlordPix' | 'split' | 'account' | 'property' | 'lease' | 'invoice'}Field`;

/**
 * Created by hand, because these functions run outside Angular's injection context. That works
 * only as long as the service injects nothing itself.
 */
const kinds = new LandlordTransactionUtilsService();

/**
 * Categories are stored as text in the language of the user who saved the entry, so compare with the names in all
 * languages.
 */
const FEE = ['Taxa de administração', 'Management fee'].map(foldAccents);
const FIRST_FEE = ['Taxa do primeiro aluguel', 'First rent fee'].map(foldAccents);

/**
 * Compares the whole name with accents folded on both sides, so "Taxa de administracao" matches
 * too. The first rent fee isn't included here.
 */
export const isFeeCategory = (subcategory: string): boolean => FEE.includes(foldAccents(subcategory));
/**
 * Accepts the names of both fees and ignores spaces around them. Further words prevent a match:
 * "Management fee May" is no fee.
 */
export const describesFee = (description: string): boolean =>
  [...FEE, ...FIRST_FEE].includes(foldAccents(description.trim()));

const WHEN_AND_WHERE: Block[] = ['dueDateField', 'dateOnlendingField', 'accountToField', 'accountField'];
/**
 * A field may end up in the result twice, for example valueField. That does no harm, because the
 * draft only asks whether the list includes it.
 */
const MONEY: Block[] = [...WHEN_AND_WHERE, 'valueField', 'beneficiaryField'];

/** The parts of the form that a stored entry's links lock. */
export function checkFieldsToDisable(entry: LandlordTransaction): Block[] {
  // A payout with a status counts as not sent, so it can be corrected and tried again.
  const sent = !!entry.transaction_operation_id && !entry.status;
  return [
    'repeatTypeField',
    'accountFromField',
    'landlordPixField',
    ...(entry.onlending_total_value ? (['valueField'] as const) : []),
    ...(sent ? (['splitField'] as const) : []),
    ...lockedByKind(entry, sent),
  ];
}

/**
 * The first condition that applies decides, so the order matters. An entry split from an invoice's
 * payout is locked fully even if it is a payout itself, and the later lines can rely on payouts
 * and fees being gone.
 */
function lockedByKind(entry: LandlordTransaction, sent: boolean): Block[] {
  const { transaction_operation_id, invoice_id, lease } = entry;
  if (entry.invoice_onlending_split) return [...MONEY, 'propertyField', 'contactField'];
  if (kinds.isOnlending(entry)) {
    // A payout that is neither paid nor sent can still be changed, except for its payee.
    if (!entry.transaction_paid && !sent) return ['contactField'];
    return [
      'contactField',
      ...MONEY,
      ...(transaction_operation_id || invoice_id || lease ? (['propertyField'] as const) : []),
    ];
  }
  if (kinds.isManagementFee(entry)) return ['contactField', 'accountField'];
  if (entry.transaction_type === 'invoice') return [...WHEN_AND_WHERE, 'propertyField', 'contactField'];
  if (!entry.financial_transaction_id) return ['dateOnlendingField', 'accountToField', 'accountField', 'contactField'];
  // Such an entry mirrors an item of the lease, so nearly everything is locked. The leaseField in
  // this list also makes the draft keep the account locked, whatever the category says.
  const managed = entry.lease_item_index && lease && !invoice_id;
  return managed ? [...MONEY, 'propertyField', 'contactField', 'leaseField', 'descriptionField', 'invoiceField'] : [];
}

/** The translation key of the first error, or ''. */
export function validateFormFields(entry: LandlordTransaction): string {
  // The order decides which mistake is shown first: amount, then date, then the rules of the kind.
  // A management fee may have no amount.
  const rules: Rule[] = [
    [!kinds.isManagementFee(entry) && !entry.value, 'transaction_value_field_required'],
    [!entry.paid_at, 'date_invalid'],
    ...(kinds.isOnlending(entry) ? onlendingRules(entry) : defaultRules(entry)),
  ];
  return rules.find(([broken]) => broken)?.[1] ?? '';
}

/**
 * Broken is tested for truth, so a rule can give any value, such as an account, instead of a
 * boolean.
 */
type Rule = [broken: unknown, message: string];

/** An account with an empty name means "no account". That is allowed until a bank has refused the payment. */
function onlendingRules({
  account_credit: to,
  account_debit: from,
  pix_key,
  qrcode,
  status,
}: LandlordTransaction): Rule[] {
  // A Pix key or a QR code replaces the account. Otherwise null fails, as nothing was chosen, and
  // { name: '' } passes until the entry has a status; from then on an account with a db_id is
  // needed.
  return [
    [
      !pix_key && !qrcode && (typeof to?.name !== 'string' || (status && !to.db_id)),
      'transaction_account_to_field_required',
    ],
    [!from?.name, 'transaction_account_from_field_required'],
  ];
}

function defaultRules(entry: LandlordTransaction): Rule[] {
  const { transaction_type: kind, contact, repeat_type, repeat_total } = entry;
  const moves = kind === 'income' || kind === 'expense';
  const account = entry.account_debit ?? entry.account_credit;
  // For credits and debits, contact and account go together: having neither is fine, having one
  // asks for the other. The account may be missing for a lease's item and for a management fee. A
  // total of 999 installments passes, 1000 doesn't.
  return [
    [repeat_type === 'installment' && Number(repeat_total) > 999, 'transaction_installment_max_999'],
    [repeat_type === 'installment' && !repeat_total, 'transaction_installments_required'],
    [moves && !contact && account, 'transaction_contact_field_required'],
    [
      moves && contact && !account && !entry.lease_item_description && !isFeeCategory(entry.subcategory),
      'transaction_account_field_required',
    ],
    [kind === 'expense' && !entry.description.trim(), 'transaction_description_field_required'],
  ];
}

/**
 * The refusals itemIsSplit and balanceHasChanged have no text here, because the form handles them
 * before it asks knownRefusal.
 */
const SAVE_REFUSALS = {
  entryNotSaved: 'transaction_error_create_try_again',
  branchInvalid: 'invalid_agency_landlord',
  taxNumberMissing: 'invalid_cpf_cnpj_landlord',
  payoutIsTransferred: 'transaction_error_onlending_paid_linked',
  invoiceIsPaidOut: 'transaction_error_invoice_paid_out',
};

/** The translation key for a refusal that only entries of landlords have. */
export const knownRefusal = (error: unknown): string | undefined =>
  findRefusal(RequestError.from(error).message, landlordRefusals, SAVE_REFUSALS);
