import { addDays, type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import type { InvoiceItem } from '#invoices/invoice';
import type { Coverage } from '#leases/lease-item';
import { writtenDay } from '#local/settings/agency-day';
import type { StoredLease } from '../lease-records.ts';
import { partAfter, partBetween } from './coverage.ts';
import { correction } from './items-charged.ts';
import { rentText } from './next-invoice.ts';
import type { ChangedInvoice, Recounted } from './standing-invoice.ts';

const daysText = (from: Day, until: Day, language: string): string =>
  `${writtenDay(from, language)} – ${writtenDay(until, language)}`;

/** Returns what these lines of paid invoices have charged. */
export function returnedLines(lease: StoredLease, lines: readonly InvoiceItem[], language: string): InvoiceItem[] {
  const groups = Map.groupBy(lines, ({ covers }) => covers!.item?.id);
  return [...groups.values()].flatMap(chargedDays).map((line) => {
    const { item, from, until } = line.covers as Coverage & { from: Day; until: Day };
    const value = -line.value;
    if (!item) return { ...line, description: rentText({ start: from, end: until }, language), value };
    const description = lease.items.find(({ id }) => id === item.id)?.description ?? line.description;
    return correction({ ...line, description }, value, daysText(from, until, language));
  });
}

/** What lines for the same item charge after all returns, with one line for days that follow each other in a month. */
function chargedDays(lines: readonly InvoiceItem[]): InvoiceItem[] {
  const starts = lines.flatMap(({ covers }) => [covers!.from!, addDays(covers!.until!, 1)]).sort();
  const charged = starts.slice(1).flatMap((next, i) => {
    const [from, until] = [starts[i]!, addDays(next, -1)];
    const parts = lines.flatMap((line) => partBetween(line, from, until));
    const value = sumMoney(parts.map((part) => part.value));
    // Parts of days that were returned and charged before leave cents.
    return Math.abs(value) < 0.05 ? [] : { ...parts[0]!, value, covers: { ...parts[0]!.covers, from, until } };
  });
  return charged.reduce<InvoiceItem[]>((all, line) => {
    const [before, { from, until }] = [all.at(-1), line.covers];
    const last = before?.covers?.until;
    if (last !== addDays(from, -1) || last.slice(0, 7) !== until.slice(0, 7)) return [...all, line];
    const both = { ...before!, value: toCents(before!.value + line.value), covers: { ...before!.covers, until } };
    // Not all of these days may cost the same.
    return Math.abs(partAfter(both, last)[0]!.value - line.value) < 0.05 ? all.with(-1, both) : [...all, line];
  }, []);
}

/** The agency's fee and the withheld taxes that go back with items of paid invoices. */
export function returnedFeeAndTaxes(invoices: readonly ChangedInvoice[]): Recounted {
  const parts = invoices.map(({ invoice: { items, recount }, items: kept }) => {
    const [before, after] = [recount(items), recount(kept)];
    const taxes = [...before.taxes.map((tax) => ({ ...tax, value: -tax.value })), ...after.taxes];
    return { fee: toCents(before.fee - after.fee), taxes };
  });
  const taxes = Map.groupBy(
    parts.flatMap((part) => part.taxes),
    ({ description }) => description,
  );
  return {
    fee: sumMoney(parts.map(({ fee }) => fee)),
    taxes: [...taxes.values()].flatMap((group) => {
      const value = sumMoney(group.map((tax) => tax.value));
      return value ? { ...group[0]!, value } : [];
    }),
  };
}
