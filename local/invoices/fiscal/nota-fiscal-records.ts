/*
 * Stores notas fiscais and takes them from draft to accepted or refused, and from accepted to
 * canceled. `issueFor` derives them from an invoice and hands them to `keepNota`, which stores,
 * answers, links and mails them in one transaction. A nota names its invoice and landlord entries,
 * and these hold its key in `nota_fiscal_key`. Both directions must agree, so code here that
 * issues, cancels or moves a nota updates its record first and then calls `linkNota`.
 */
import { randomBytes } from 'node:crypto';
import { toCents } from '#core/money/money';
import { isCnpj, isCpf } from '#core/validation/validation-rules';
import { isFee } from '#financial/landlords/entry-kinds';
import {
  addressFrom,
  fillNotaFiscal,
  isWithheldTax,
  type NotaFiscal,
  type NotaFiscalClient,
  priceBeforeTaxes,
  usualService,
} from '#invoices/nota-fiscal';
import { contactRecords, emailsOf, phonesOf } from '#local/contacts/contact-records';
import { entriesOfInvoice } from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { integrationOf, saveIntegration } from '#local/integrations/entries';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { Collection, Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { mailNota, writeNota } from './nota-document.ts';
import { feeFrom } from '../invoice-books.ts';
import { earnsDiscount, feeOf, invoiceRecords, type StoredInvoice } from '../invoice-records.ts';
import { documentOf, isFree } from '../invoice-saving.ts';

export interface StoredNota extends Stored {
  /** The key in web addresses. */
  key: string;
  /**
   * The key is stored once, beside the nota. `showNota` puts it back as `db_key` for answers.
   */
  nota: Omit<NotaFiscal, 'db_key'>;
}

export const notaRecords = openOnce<StoredNota>({
  name: 'nota_fiscal',
  columns: {
    key: (stored) => stored.key,
    day: ({ nota }) => nota.dataCompetencia,
    status: ({ nota }) => nota.status,
    client: ({ nota }) => nota.cliente.db_id,
    // Notas without an invoice share the empty string, so a search by an invoice's id doesn't find
    // them.
    invoice: ({ nota }) => nota.invoice_id ?? '',
  },
  orders: [['key'], ['day'], ['invoice']],
});

export const showNota = ({ key, nota }: StoredNota): NotaFiscal => ({ ...nota, db_key: key });

/** A contact as the client of a nota fiscal. */
export function clientOf(services: Pick<Services, 'db'>, database: string, id: number): NotaFiscalClient | undefined {
  // The result is a copy that gets stored in the nota, so later changes to the contact don't alter
  // notas that were already issued.
  const contact = contactRecords(services).get(database, id);
  if (!contact) return undefined;
  const text = (field: string): string => String(contact.values[field] ?? '');
  const endereco = addressFrom(text);
  return {
    db_id: String(id),
    type: contact.type,
    nome: contact.name,
    email: emailsOf(contact)[0] ?? '',
    cpfCnpj: documentOf(services, database, id),
    telefone: phonesOf(contact)[0]?.number ?? '',
    endereco,
  };
}

/** Creates the document if the nota fiscal was accepted. */
export function withDocument(services: Services, database: string, stored: StoredNota): StoredNota {
  const { nota, key, db_id } = stored;
  // Only an accepted nota has a verification code, so drafts and refused ones get no document. One
  // that already has an address is returned unchanged, which makes repeated calls harmless.
  if (nota.linkDownloadPDF || !nota.codigoVerificacao) return stored;
  const linkDownloadPDF = writeNota(services, database, key, nota);
  return notaRecords(services).update(database, db_id, { nota: { ...nota, linkDownloadPDF } })!;
}

/** The next number from the integration's settings. `take` increases it after the nota fiscal was accepted. */
function nextNumber(services: Services, database: string): { number: number; take: () => void } | undefined {
  // Production and test each have their own counter. With 7 stored, `number` is 7 and `take` saves
  // 8; a missing counter or 0 starts at 1. `take` writes back the settings as they were read here,
  // so nothing else may change them in between.
  const settings = integrationOf(services, database, 'eNotas');
  if (!settings) return undefined;
  const group = settings.producao ? 'configuracoesNFSeProducao' : 'configuracoesNFSeHomologacao';
  const number = settings[group].sequencialNFe || 1;
  const after = { ...settings, [group]: { ...settings[group], sequencialNFe: number + 1 } };
  return { number, take: () => saveIntegration(services, database, 'eNotas', after) };
}

/** Invents the city hall's answer. */
function answerTo({ cliente, valorTotal }: NotaFiscal, number: number): Partial<NotaFiscal> {
  // The first reason that applies wins: the document, then the name, then the value. A value of 0
  // is refused too.
  const why =
    !isCpf(cliente.cpfCnpj) && !isCnpj(cliente.cpfCnpj)
      ? 'CPF ou CNPJ do tomador inválido'
      : !cliente.nome
        ? 'Nome do tomador não informado'
        : valorTotal <= 0
          ? 'Valor do serviço inválido'
          : '';
  if (why) return { status: 'Negada', motivoStatus: why, simulated: true };
  // Four random bytes give eight hexadecimal digits.
  const codigoVerificacao = randomBytes(4).toString('hex').toUpperCase();
  return {
    status: 'Autorizada',
    motivoStatus: '',
    numero: String(number),
    codigoVerificacao,
    dataAutorizacao: new Date().toISOString(),
    simulated: true,
  };
}

/** Stores a nota fiscal and issues it, unless it is a draft. */
export function keepNota(
  services: Services,
  database: string,
  given: Partial<NotaFiscal>,
  draft: boolean,
  before?: StoredNota,
): StoredNota {
  const records = notaRecords(services);
  // A status in `given` has no effect: the nota starts as a draft, and only the answer below
  // changes that.
  const { db_key: _, ...known } = { ...fillNotaFiscal(given), status: 'draft' as const };
  // If a step throws, the nota, its links and the increased number are undone together.
  return services.db.transaction(() => {
    const whole = {
      ...known,
      valorTotal: toCents(known.valorTotal),
      created_at: before?.nota.created_at ?? given.created_at ?? new Date().toISOString(),
    };
    // A nota that is issued again keeps its record and key, so its web address stays the same. The
    // creation time is kept as well.
    const stored = before
      ? records.update(database, before.db_id, { nota: whole })!
      : records.insert(database, { key: randomBytes(12).toString('base64url'), nota: whole });
    if (draft) return stored;
    const next = nextNumber(services, database);
    // Later spreads win: the answer replaces the draft status, and a given authorization time
    // replaces the current one. Without an integration, the number is the record's own `code`.
    const nota = {
      ...whole,
      ...answerTo({ ...whole, db_key: stored.key }, next?.number ?? Number(stored.code)),
      ...(given.dataAutorizacao && { dataAutorizacao: given.dataAutorizacao }),
    };
    const issued = records.update(database, stored.db_id, { nota })!;
    // This comes before the check of the status, because a refused nota must also lose links that
    // still hold its key.
    linkNota(services, database, issued);
    if (nota.status !== 'Autorizada') return issued;
    // A refused nota returns above, so it doesn't use up a number.
    next?.take();
    // Notas fiscais of the demo data aren't mailed.
    if (!nota.enviarPorEmail || given.dataAutorizacao) return issued;
    // The document must exist before the mail, which links to it. Without a mail, no document is
    // written at this point.
    const written = withDocument(services, database, issued);
    mailNota(services, database, written.nota);
    return written;
  });
}

/**
 * Stores the key in the invoice or the entries that the nota fiscal was issued for, and removes it after a
 * cancellation.
 */
export function linkNota(services: Pick<Services, 'db'>, database: string, { key, nota }: StoredNota): void {
  // Any status other than accepted removes links, not just a cancellation.
  const after = nota.status === 'Autorizada' ? key : null;
  const link = <T extends Stored & { nota_fiscal_key: string | null }>(records: Collection<T>, id: string): void => {
    const record = records.get(database, id);
    // An accepted nota takes over the link from any other one. Otherwise the link is cleared only
    // if it still holds this key: when nota B has replaced A, canceling A leaves B's key in place.
    if (record && (after || record.nota_fiscal_key === key))
      records.update(database, id, { nota_fiscal_key: after } as Partial<T>);
  };
  if (nota.invoice_id) link(invoiceRecords(services), nota.invoice_id);
  for (const id of nota.transactions) link(landlordEntries(services), id);
}

/** True if the invoice has another valid nota fiscal for the same client. */
export function isReplaced(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id, nota: { invoice_id, cliente, transactions } }: StoredNota,
): boolean {
  if (!invoice_id) return false;
  // Only accepted notas count, so a refused or canceled one doesn't replace anything.
  const valid = notaRecords(services).all(database, { invoice: invoice_id, status: 'Autorizada' });
  // Without entries of landlords the payer is the only client, even if it was another one before.
  return valid.some((one) => one.db_id !== db_id && (!transactions.length || one.nota.cliente.db_id === cliente.db_id));
}

/**
 * False also if the agency has no eNotas integration.
 */
export const canCancelNotas = (services: Pick<Services, 'db'>, database: string): boolean =>
  !!integrationOf(services, database, 'eNotas')?.permiteCancelamento;

export function cancelNota(services: Services, database: string, stored: StoredNota): StoredNota {
  // Clear the address, so that `withDocument` replaces the document by one that says "canceled".
  const nota = { ...stored.nota, status: 'Cancelada' as const, linkDownloadPDF: '' };
  // The canceled status has to be stored first, because `withDocument` works on the record it is
  // given and prints the cancellation from it. The verification code is still there, so the
  // document is written again.
  const canceled = withDocument(services, database, notaRecords(services).update(database, stored.db_id, { nota })!);
  linkNota(services, database, canceled);
  return canceled;
}

/** The valid notas fiscais that were issued for an invoice. */
export const notasOfInvoice = (
  services: Pick<Services, 'db'>,
  database: string,
  { db_id }: StoredInvoice,
): StoredNota[] => notaRecords(services).all(database, { invoice: String(db_id), status: 'Autorizada' });

/** Links a nota fiscal to the invoice that replaces its own, and to the entries of the same landlord's fee. */
export function moveNota(services: Services, database: string, { db_id, nota }: StoredNota, to: StoredInvoice): void {
  // The client is looked up among the new invoice's shares. If there is none, there is no account
  // to match, and the nota is linked to the invoice alone.
  const share = to.shares.find(({ contact }) => String(contact) === nota.cliente.db_id);
  const fees = entriesOfInvoice(services, database, to.db_id).filter(
    (entry) => isFee(entry) && entry.account === share?.account,
  );
  const moved = { ...nota, invoice_id: String(to.db_id), transactions: fees.map((entry) => String(entry.db_id)) };
  // This writes the key into the new invoice and its entries. Links in the old ones aren't touched
  // here.
  linkNota(services, database, notaRecords(services).update(database, db_id, { nota: moved })!);
}

/** Links notas fiscais that users have issued for single fees to the entries that replace those. */
export function moveFeeNotas(
  services: Services,
  database: string,
  billed: readonly StoredLandlordEntry[],
  { db_id }: StoredInvoice,
): void {
  const entries = entriesOfInvoice(services, database, db_id);
  for (const { db_id: old, account, nota_fiscal_key: key, transaction_type } of billed) {
    // The nota is read again in each round, so one that covers several fees keeps the replacements
    // of earlier rounds.
    const [stored] = key ? notaRecords(services).all(database, { key }) : [];
    const fee = entries.find((entry) => entry.account === account && entry.transaction_type === transaction_type);
    // Notas that belong to an invoice are skipped, as are fees without a counterpart in the new
    // invoice.
    if (!stored || stored.nota.invoice_id || !fee) continue;
    // If entry 40 replaces 12, the list 12, 15 becomes 40, 15. The other fees of the nota stay
    // linked.
    const transactions = stored.nota.transactions.map((id) => (id === String(old) ? String(fee.db_id) : id));
    const nota = { ...stored.nota, transactions };
    linkNota(services, database, notaRecords(services).update(database, stored.db_id, { nota })!);
  }
}

/**
 * Issues notas fiscais for an invoice: to the landlords for the agency's fee, or to the payer if there are no
 * landlords.
 */
export function issueFor(services: Services, database: string, invoice: StoredInvoice, at?: string): StoredInvoice {
  const settings = integrationOf(services, database, 'eNotas');
  // An invoice that already has a nota comes back unchanged, so calling this twice doesn't bill
  // the payer again.
  if (!invoice.nota_fiscal || invoice.nota_fiscal_key || !settings?.active) return invoice;
  const issue = (
    client: number | null,
    valorTotal: number,
    descricao: string,
    transactions: string[],
    withholds = true,
  ): void => {
    const cliente = client === null ? undefined : clientOf(services, database, client);
    // A missing client or a value of 0 or less is passed over silently, without a refused nota.
    if (!cliente || valorTotal <= 0) return;
    // With `at`, the nota gets an authorization time, which also keeps `keepNota` from mailing it.
    // The day is the first ten characters of the time.
    const when = at
      ? { created_at: at, dataAutorizacao: at, dataCompetencia: at.slice(0, 10) }
      : { dataCompetencia: agencyDay() };
    // A refused nota or a draft for the same client is used again, so another attempt doesn't
    // leave a second record behind.
    const [refused] = notaRecords(services).all(database, {
      invoice: String(invoice.db_id),
      client: cliente.db_id,
      status: ['Negada', 'draft'],
    });
    // Without withheld taxes, the service is filled in as for a person, whatever the client's type
    // is.
    keepNota(
      services,
      database,
      {
        cliente,
        valorTotal,
        enviarPorEmail: settings.enviarEmailCliente,
        servico: usualService(settings, descricao, withholds ? cliente.type : 'person', valorTotal),
        invoice_id: String(invoice.db_id),
        transactions,
        ...when,
      },
      false,
      refused,
    );
  };
  // Shares without a fee get no nota. Whether the payer earns the discount is passed on, because
  // the fee is worked out with it.
  const fees = invoice.shares.filter((share) => feeOf(share, earnsDiscount(invoice)));
  // Read once before the loop, so keys that are stored while it runs don't show up in `own`.
  const entries = fees.length ? entriesOfInvoice(services, database, invoice.db_id).filter(isFee) : [];
  for (const share of fees) {
    const { contact, account } = share;
    const own = entries.filter((entry) => entry.account === account);
    // Skip fees that were already billed from the landlord's account.
    if (own.some((entry) => entry.nota_fiscal_key)) continue;
    // The prefix is used only if the settings have no service description of their own.
    issue(
      contact,
      feeFrom(invoice, share, own),
      settings.descricaoServico ? invoice.description : `Taxa de administração: ${invoice.description}`,
      own.map((entry) => String(entry.db_id)),
    );
  }
  // Without landlords the whole invoice is the agency's service, so the payer is billed, unless
  // the invoice is free. There are no entries to link, hence the empty list.
  if (!invoice.shares.length && !isFree(invoice))
    issue(invoice.payer, priceBeforeTaxes(invoice.items), invoice.description, [], invoice.items.some(isWithheldTax));
  // Read again, because `linkNota` may have stored a key in the invoice. Callers should go on with
  // this record instead of the one they passed.
  return invoiceRecords(services).get(database, invoice.db_id)!;
}
