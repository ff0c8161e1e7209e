/*
 * Builds a bank file in OFX format from the savings account's paid transactions, so that the
 * import can be tried by hand. Two bank charges that no transaction covers are added to the file
 * and to its closing balance. The file is stored first, because the attachment record needs its
 * URL. At last the account's description tells the user where to find it.
 */
import type { Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { dayOfTransaction } from '#financial/transaction-status';
import type { DemoBook } from '#local/demo/book';
import type { Services } from '#local/services';
import { saveAccount, type StoredAccount } from '../account-records.ts';
import { attachmentRecords } from '../attachments.ts';
import { bankWords } from '../conciliation/bank-words.ts';
import { ledgerOf } from '../ledger.ts';
import type { OfxLine } from '../conciliation/ofx.ts';
import { signedValue, transactionRecords } from '../transaction-records.ts';

/** Writes an OFX file like those of banks. */
export function writeOfx(lines: readonly Omit<OfxLine, 'key'>[], balance: { day: Day; value: number }): Buffer {
  // OFX dates have no dashes: 2026-03-05 becomes 20260305.
  const stamp = (day: Day): string => day.replaceAll('-', '');
  // The line's position serves as its FITID, so these ids are unique within one file but start at
  // 1 again in the next. The type follows the sign, and a value of 0 counts as CREDIT.
  const entries = lines.map(
    ({ day, value, description }, i) =>
      `<STMTTRN><TRNTYPE>${value < 0 ? 'DEBIT' : 'CREDIT'}</TRNTYPE><DTPOSTED>${stamp(day)}</DTPOSTED>` +
      `<TRNAMT>${value.toFixed(2)}</TRNAMT><FITID>${i + 1}</FITID><MEMO><![CDATA[${description}]]></MEMO></STMTTRN>`,
  );
  return Buffer.from(`<?xml version="1.0" encoding="UTF-8"?>
<OFX><BANKMSGSRSV1><STMTTRNRS><STMTRS><CURDEF>BRL</CURDEF><BANKTRANLIST>
${entries.join('\n')}
</BANKTRANLIST><LEDGERBAL><BALAMT>${balance.value.toFixed(2)}</BALAMT><DTASOF>${stamp(balance.day)}</DTASOF></LEDGERBAL>
</STMTRS></STMTTRNRS></BANKMSGSRSV1></OFX>
`);
}

/** An OFX file for trying the import: the savings account's last months, attached to its latest transaction. */
export function writeSampleStatement(services: Services, database: string, book: DemoBook): void {
  const account = book.find<StoredAccount>('financial_account', 'savings');
  const { db_id } = account;
  const known = transactionRecords(services).all(
    database,
    { accounts: { has: String(db_id) }, paid: true, day: { from: book.monthDay(-3, 1), to: book.today } },
    ['day'],
  );
  // The records are sorted by day, so the last is the latest. There must be at least one paid
  // transaction in the period.
  const latest = known.at(-1)!;
  const day = dayOfTransaction(latest);
  const unbooked = [
    { day, value: -36.38, description: 'IR S/ RENDIMENTO' },
    { day, value: -9.9, description: 'TARIFA CUSTODIA' },
  ];
  const lines = known.map((one) => ({
    day: dayOfTransaction(one),
    value: signedValue(one, db_id),
    description: bankWords(one, db_id),
  }));
  // The ledger doesn't know the two charges, so they are added to its balance below: 1000 would
  // become 1000 - 36.38 - 9.9 = 953.72.
  const { balance } = ledgerOf(services).balance(database, 'account', day, db_id);
  const file = writeOfx([...lines, ...unbooked], {
    day,
    value: sumMoney([balance, ...unbooked.map(({ value }) => value)]),
  });
  const [name, file_type] = ['extrato.ofx', 'application/x-ofx'];
  const path = `financial/${database}/${name}`;
  const url = services.files.put(path, file_type, file);
  // Rounds up, so a file of 1100 bytes is shown as 2 KB.
  const size = `${Math.ceil(file.length / 1024)} KB`;
  attachmentRecords(services).insert(database, {
    owner: `transaction:${latest.db_id}`,
    name,
    file_type,
    size,
    url,
    path,
  });
  saveAccount(services, database, {
    ...account,
    description: 'O extrato a importar está anexo ao último lançamento pago.',
  });
}
