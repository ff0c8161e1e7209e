/*
 * Mails landlords about payouts that have been paid, and writes the receipt pages that these mails
 * link to. A run first takes the paid payouts that haven't been reported and marks them, then
 * drops old ones and those whose lease doesn't want notices, and sends one mail for each remaining
 * account. The mark comes before the choice, so a dropped payout isn't considered again. Receipts
 * are built from the landlord's book when they are opened, not when the mail is sent.
 */
import { addDays, firstOfMonth } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { escapeHtml } from '#core/markup/escape-html';
import { payoutTypes } from '#financial/landlords/entry-kinds';
import { contactRecords, emailsOf } from '#local/contacts/contact-records';
import {
  landlordAccounts,
  landlordEntries,
  type StoredLandlordAccount,
  type StoredLandlordEntry,
} from '#local/financial/landlords/landlord-records';
import { onlendingStatement } from '#local/financial/landlords/onlending-statement';
import { accountOfPayout, linesOf } from '#local/financial/landlords/payout-account';
import { ownersOf } from '#local/leases/billing/next-invoice';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { sendAutomaticMail } from '#local/mail/mail-sending';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyParameters, daysFor, reachOf, sayFor } from '#local/settings/parameters';

const RECEIPTS = 'payouts';

/** Landlords keep the address of a receipt. It shows the payout as it is now: it may have been corrected or reversed. */
export function registerPayoutReceipts(services: Services): void {
  services.files.writeOnOpening(RECEIPTS, (name) => {
    // The name has to keep the form that mailPayouts gives it, the database, a slash and the
    // entry's code, or links in mails already sent stop working.
    const [, database = '', code = ''] = /^([^/]+)\/([^/]+)\.html$/.exec(name) ?? [];
    const say = sayFor(services, database);
    const agency = agencyParameters(services, database).real_estate_data;
    const payout = landlordEntries(services).byCode(database, code);
    // A removed payout and one that is no longer settled both end up without an account here, and
    // get the short message instead of a statement.
    const account = payout?.settled && landlordAccounts(services).get(database, payout.account);
    const receipt = account
      ? onlendingStatement(services, database, account, { landlord_transaction_id: String(payout.db_id) })
      : `<p style="font:16px/24px system-ui;margin:24px 16px">${say('Este repasse não consta mais como pago.')}<br>${escapeHtml(reachOf(agency))}</p>`;
    const page = `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${say('Recibo de repasse')}</title>${receipt}`;
    return { type: 'text/html; charset=utf-8', content: Buffer.from(page) };
  });
}

/** Mails the landlords about payouts since the last call. Each payout is reported once. */
export function tellOfPayouts(services: Services, database: string): void {
  const today = agencyDay();
  // Users also enter payouts of past months, only to complete the books. Landlords needn't be told of those.
  const news = [firstOfMonth(today), addDays(today, -7)].sort()[0]!;
  // On 20 May the limit is 1 May, and on 3 May it is 26 April, so a payout from the end of a month
  // is still reported early in the next.
  const recent = takeUntold(services, database).filter(({ paid_at }) => paid_at >= news);
  const byAccount = Map.groupBy(recent, ({ account }) => account);
  services.db.forEach([...byAccount], ([key, payouts]) => {
    const account = landlordAccounts(services).get(database, key);
    if (!account) return;
    // Filtered before the mail is written, so that its total covers only the payouts it lists.
    const wanted = payouts.filter((payout) => wantsNotice(services, database, account, payout));
    if (wanted.length) mailPayouts(services, database, account, wanted);
  });
}

/** Marks payouts that have been paid as reported, and returns them. */
export function takeUntold(services: Services, database: string): StoredLandlordEntry[] {
  const entries = landlordEntries(services);
  return services.db.transaction(() => {
    // A payout dated in the future isn't taken or marked until its day has come, and an unpaid one
    // not until it is settled.
    const paid = { type: payoutTypes, told: false, settled: true, day: { to: agencyDay() } };
    return entries.all(database, paid, ['account', 'day']).map((entry) => {
      return entries.update(database, entry.db_id, { told: true })!;
    });
  });
}

/** The lease decides. For a payout without lease, the landlord's latest lease does. */
function wantsNotice(
  services: Services,
  database: string,
  { contact_id }: StoredLandlordAccount,
  { lease, property_id }: StoredLandlordEntry,
): boolean {
  const leases = leaseRecords(services);
  const isTheirs = (one: StoredLease): boolean =>
    ownersOf(services, database, one).some((owner) => owner.id === contact_id);
  const about = property_id ? { property: Number(property_id) } : {};
  // A lease named by the payout is used without checking its owners. Otherwise the search is
  // limited to the payout's property, if it has one. If no lease is found, there is no notice.
  const known = lease ? leases.get(database, lease.db_id) : leases.all(database, about, ['age']).find(isTheirs);
  return !!known?.notification.send_onlending_to_landlord;
}

function mailPayouts(
  services: Services,
  database: string,
  account: StoredLandlordAccount,
  payouts: readonly StoredLandlordEntry[],
): void {
  const landlord = contactRecords(services).get(database, account.contact_id);
  if (!landlord) return;
  const writtenDay = daysFor(services, database);
  const [money, say] = [agencyMoney(services, database), sayFor(services, database)];
  const lines = payouts.map((payout) => {
    const { code, description, property_address, value, paid_at } = payout;
    const url = services.files.addressOf(`${RECEIPTS}/${database}/${code}.html`);
    const about = [description || say('Repasse ao proprietário'), property_address].filter(Boolean).join(', ');
    const { opening, entries, closing } = accountOfPayout(services, database, payout);
    // The payout's own amount already stands above the list.
    const others = entries.filter(({ db_id }) => db_id !== payout.db_id);
    // Balances of zero are left out. After a rent of 1,000, a fee of 100 and a payout of 850, the
    // closing balance of 50 is shown, but not the opening one of 0.
    const parts = [
      { title: say('Saldo anterior'), more: '', value: opening },
      ...linesOf(services, database, others),
      { title: `${say('Saldo em')} ${writtenDay(paid_at)}`, more: '', value: closing },
    ].filter((part) => part.value);
    const list = parts.map(
      (part) => `<li>${escapeHtml(part.title)}: ${money(part.value)}${part.more && ` (${escapeHtml(part.more)})`}</li>`,
    );
    return `<p>${escapeHtml(about)}<br>${writtenDay(paid_at)}: ${money(Math.abs(value))}</p>${list.length ? `<ul>${list.join('')}</ul>` : ''}<p><a href="${url}">${say('Recibo de repasse')}</a></p>`;
  });
  // Payouts are negative in the landlord's book: −1,350.10 and −449.95 add up to −1,800.05, which
  // is written as 1,800.05.
  const total = money(Math.abs(sumMoney(payouts.map(({ value }) => value))));
  sendAutomaticMail(services, database, {
    to: emailsOf(landlord).slice(0, 1),
    subject: `${say('Repasse')}: ${total}`,
    body: `<p>${say('Olá')}, ${escapeHtml(landlord.name)}!</p>${lines.join('')}${payouts.length > 1 ? `<p><b>Total: ${total}</b></p>` : ''}`,
    contact_id: landlord.db_id,
    area: 'lease_management',
  });
}
