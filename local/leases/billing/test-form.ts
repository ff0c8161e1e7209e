/*
 * Saves a lease over HTTP by the same steps as its form, without rendering anything. Each step
 * takes the lease as changed so far and returns only the fields that follow from it, which are
 * merged before the next step runs: first the price, then the end of a canceled lease, the next
 * invoice and the question about invoices. The lease as opened is kept beside it, since the steps
 * compare the two to tell what has to be calculated again.
 */
import { differ } from '#core/utils/differ';
import { leaseEndBody, nextInvoiceBody } from '#leases/calculation-bodies';
import type { Lease } from '#leases/lease';
import type { InstallmentsAnswer, LeaseEndAnswer, NextInvoiceAnswer } from '#leases/lease-answers';
import { feeOn } from '#leases/management-fee';
import { totalOf, withPrice } from '#leases/stay-installments';
import { amountTerms, hasNextInvoice, periodTerms, withAnswer } from '#leases/wizard/charges/next-invoice';
import { beginsRentFree } from '#leases/wizard/management/fees';
import { newLease, toEdit } from '#leases/wizard/opening';
import { answered, changesIn, invoiceQuestion, toSent } from '#leases/wizard/saving';
import { endInstallments, insertInstallmentDescription, keepingWords } from '#leases/wizard/terms/installments';
import { isStayBilled } from '#leases/wizard/terms/lease-term';
import { agencyDay } from '#local/settings/agency-day';
import type { TestClient } from '#local/test-client';

interface Choices {
  /** The answer to the question whether invoices are to be generated now. */
  generate?: boolean;
  /** The number of installments in which a tenant who leaves pays the rest. */
  count?: number;
}

interface Saved {
  id: number;
  /** What the form promises for the end of a canceled lease. */
  shown?: LeaseEndAnswer | undefined;
}

type Change = (lease: Lease) => Partial<Lease>;

/**
 * Stands in for the lease form: changes a lease, takes what follows from the services' answers, and sends what the form sends,
 * by the form's own functions. Without `id`, the lease is new.
 */
export async function saveInForm(
  client: TestClient,
  id: number | null,
  change: Partial<Lease> | Change,
  { generate = true, count = 1 }: Choices = {},
): Promise<Saved> {
  const opened = id ? toEdit(await read<Lease>(client.get(`/lease/${id}`))) : newLease({}, agencyDay());
  const ask: Ask = (type, body) => read(client.post(`/lease/calculate?type=${type}`, body));
  // The merge is shallow, so a change within a nested object such as `termination` has to bring
  // that whole object. A function must return new objects and leave `opened` as it is, or the
  // later comparisons would find no difference.
  let lease = { ...opened, ...(typeof change === 'function' ? change(opened) : change) };
  lease = { ...lease, ...(await followPrice(ask, lease, opened)) };
  // This runs after the price because the request for the end is built from the lease with its new
  // fee and installments.
  const { shown, termination } = await followEnd(ask, lease, opened, count);
  lease = { ...lease, termination };
  lease = { ...lease, ...(await followTerms(ask, lease, opened)) };
  // The decision about invoices goes only into what is sent. An existing lease then sends just its
  // differences from `opened`, a new one everything.
  const sent = toSent({ ...lease, ...(await decide(ask, lease, opened, generate)) }, opened);
  const { db_id } = await read<{ db_id: string }>(
    id ? client.post(`/lease/${id}`, changesIn(sent, opened)) : client.post('/leases', sent),
  );
  return { id: Number(db_id), shown };
}

type Ask = <T>(type: string, body: object) => Promise<T>;

/**
 * Any status but 200 throws with the status and the body, so a refused calculation stops the save
 * before anything is posted.
 */
async function read<T>(answer: Promise<{ status: number; body: unknown }>): Promise<T> {
  const { status, body } = await answer;
  if (status !== 200) throw new Error(`${status}: ${JSON.stringify(body)}`);
  return body as T;
}

/** The fee and the installments that follow from another price. */
async function followPrice(ask: Ask, lease: Lease, opened: Lease): Promise<Partial<Lease>> {
  const { value, due_day, management_fee: fee, vacation_rental_receipt_option: option } = lease;
  const management_fee = { ...fee, value: feeOn(value, fee) };
  const { method, installments: parts } = option;
  const isStay = lease.lease_type === 'vacation_rental';
  // An unchanged price needs nothing new, except for a stay that has no installments yet: it gets
  // its first ones here.
  if (value === opened.value && (!isStay || parts.length)) return {};
  if (!isStay) return { management_fee };
  const withParts = (installments: typeof parts): Partial<Lease> => ({
    management_fee,
    vacation_rental_receipt_option: { ...option, installments: insertInstallmentDescription(installments, lease) },
  });
  // A billed stay adjusts its existing installments without a request, and only if their total
  // differs from the price.
  if (isStayBilled(lease)) return totalOf(parts) === value ? {} : withParts(withPrice(parts, value, agencyDay()));
  const body = { due_day, method, value, installments_amount: parts.length || 1 };
  const { installments } = await ask<InstallmentsAnswer>('vacation_rental_installments', body);
  return withParts(keepingWords(installments, parts, true));
}

/**
 * The values that decide whether the end of a canceled lease must be calculated again. `followEnd`
 * compares them before and after the change.
 */
function endOf({ termination, items, value }: Lease): unknown {
  const { move_out_date, calculate_proportional_days } = termination;
  return [move_out_date, calculate_proportional_days, items, value];
}

/** What a tenant owes or gets back whose lease is canceled, or corrected afterwards. */
async function followEnd(
  ask: Ask,
  lease: Lease,
  opened: Lease,
  count: number,
): Promise<Pick<Lease, 'termination'> & { shown?: LeaseEndAnswer }> {
  const { status, end_at, lease_type } = lease;
  // The lease itself serves as the answer here: its `termination` passes through unchanged.
  if (status !== 'canceled') return lease;
  const today = agencyDay();
  const isStayOver = lease_type === 'vacation_rental' && end_at < today;
  // A date already entered wins. Otherwise a stay that ended on 2025-03-10 takes that day if today
  // is 2025-03-15, while any other lease takes today.
  const move_out_date = lease.termination.move_out_date ?? (isStayOver ? end_at.slice(0, 10) : today);
  const termination = { ...lease.termination, move_out_date };
  // Installments that already have an invoice are kept as they are. Only the others are replaced
  // by new ones.
  const billed = termination.installments.filter((part) => part.invoice_id);
  if (opened.status === 'canceled' && !differ(endOf({ ...lease, termination }), endOf(opened)))
    return { termination: { ...termination, installments: billed } };
  const answer = await ask<LeaseEndAnswer>('lease_rescission_value', leaseEndBody(lease, move_out_date));
  // A value of 0 can still come with lines, and then there are installments too.
  const isOwed = !!answer.value || !!answer.lines?.length;
  const parts = isOwed ? endInstallments(answer.value, count, move_out_date, today) : [];
  return { termination: { ...termination, installments: [...billed, ...parts] }, shown: answer };
}

/** The next invoice of a lease whose terms or status have changed. */
async function followTerms(ask: Ask, lease: Lease, opened: Lease): Promise<Partial<Lease>> {
  // This is false without a next invoice, so a lease that gains one counts as changed.
  const termsOf = (one: Lease): unknown => hasNextInvoice(one) && [one.status, periodTerms(one), amountTerms(one)];
  if (!hasNextInvoice(lease) || (opened.db_id && !differ(termsOf(lease), termsOf(opened)))) return {};
  // The same flag shapes the request and, negated, the merging of the answer, so both agree on
  // whether the present dates stand.
  const isDated = !!lease.next_invoice_start_at && periodTerms(lease) === periodTerms(opened);
  const answer = await ask<NextInvoiceAnswer>('invoice', nextInvoiceBody(lease, false, isDated));
  return withAnswer(lease, answer, !isDated, agencyDay());
}

/** Answers the question about invoices, if the form asks one. */
async function decide(ask: Ask, lease: Lease, opened: Lease, yes: boolean): Promise<Partial<Lease>> {
  const question = invoiceQuestion(lease, beginsRentFree(lease), opened);
  const isAsked = async (): Promise<boolean> => {
    if (question === 'due_now') {
      // Days compare as text. A missing day becomes '9', which sorts after a day like
      // '2025-01-01', so the question isn't asked.
      if (lease.db_id) return (lease.next_invoice_generate_in ?? '9') <= agencyDay();
      const body = { next_invoice_due_date: lease.next_invoice_due_date };
      const answer = await ask<{ generate_next_invoice_now: boolean }>('generate_next_invoice_now', body);
      return answer.generate_next_invoice_now;
    }
    if (question !== 'last_days') return !!question;
    // The question about the last days comes up only if the calculated end has lines or a value
    // other than 0.
    const end = await ask<LeaseEndAnswer>('lease_rescission_value', leaseEndBody(lease, null));
    return !!end.lines?.length || !!end.value;
  };
  // Without a question `isAsked` isn't called, so no request is made.
  return question && (await isAsked()) ? answered(lease, question, yes) : { next_invoice: '' };
}
