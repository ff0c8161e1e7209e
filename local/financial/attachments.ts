/*
 * Stores the files attached to cash book and landlord entries, and links each to its entry through
 * an owner text made of kind and key. A file can be uploaded before its entry exists; it then has
 * an empty owner until claimAttachments fills it in. The content lies in the shared file store,
 * while the record here holds its address and path, so deleting has to remove both.
 */
import type { EntryAttachment } from '#financial/entry-attachments.service';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { requireKind } from './kinds.ts';
import { transactionRecords } from './transaction-records.ts';

interface StoredAttachment extends Stored {
  /** For example "transaction:7" or "landlord:7". Empty until the entry has been saved. */
  owner: string;
  name: string;
  file_type: string;
  size: string;
  url: string;
  /**
   * The key in the file store. It is kept beside the url because removing a file takes the bare
   * path, without the query that the address carries.
   */
  path: string;
}

type Owner = 'transaction' | 'landlord';

export const attachmentRecords = openOnce<StoredAttachment>({
  name: 'financial_attachment',
  columns: { owner: (file) => file.owner },
  orders: [['owner']],
});

const toAttachment = ({ db_id, name, file_type, size, url }: StoredAttachment): EntryAttachment => ({
  attachment_id: String(db_id),
  name,
  file_type,
  size,
  url,
});

/** The files of the given entries, by the entry's key. */
export function attachmentsOf(
  services: Pick<Services, 'db'>,
  database: string,
  kind: Owner,
  ids: readonly number[],
): (id: number) => EntryAttachment[] {
  // One query covers the files of all entries in a list. The returned function then answers from
  // the grouped result, with an empty array for entries without files.
  const files = attachmentRecords(services).all(database, { owner: ids.map((id) => `${kind}:${id}`) });
  const byOwner = Map.groupBy(files, (file) => file.owner);
  return (id) => (byOwner.get(`${kind}:${id}`) ?? []).map(toAttachment);
}

/** Assigns files to an entry that was saved after them. */
export function claimAttachments(
  services: Pick<Services, 'db'>,
  database: string,
  kind: Owner,
  id: number,
  sent: readonly EntryAttachment[] = [],
): void {
  const records = attachmentRecords(services);
  for (const { attachment_id } of sent) {
    const file = attachment_id && records.get(database, attachment_id);
    // Only files without an owner are assigned, so a file that already belongs to an entry stays
    // there, and saving the same entry again changes nothing.
    if (file && !file.owner) records.update(database, file.db_id, { owner: `${kind}:${id}` });
  }
}

/** Moves the files of a transaction to another one. */
export function moveAttachments(services: Pick<Services, 'db'>, database: string, from: number, to: number): void {
  const records = attachmentRecords(services);
  for (const { db_id } of records.all(database, { owner: `transaction:${from}` }))
    records.update(database, db_id, { owner: `transaction:${to}` });
}

export function registerAttachments(services: Services): void {
  const { api, files } = services;
  const records = attachmentRecords(services);
  /**
   * Users need access to the cash book or the landlord accounts, depending on the entry. For files without an entry
   * yet, either is enough.
   */
  const requireFor = (call: Pick<Call, 'database' | 'level' | 'rules'>, owner: string): void => {
    // An empty owner gives an empty kind, which matches neither case below and so accepts either
    // area.
    const [kind, id = ''] = owner.split(':');
    const areas =
      kind === 'transaction'
        ? (['finances'] as const)
        : kind === 'landlord'
          ? (['lease_management'] as const)
          : (['finances', 'lease_management'] as const);
    if (!areas.some((area) => allows(call.level(area), 'read_write'))) refuse(403, 'notPermitted');
    const transaction = kind === 'transaction' && transactionRecords(services).get(call.database, id);
    if (transaction) requireKind(call, transaction.transaction_type);
  };

  api.postForm('/financial/transaction/attachments', {}, (call) => {
    const { transaction_id, landlord_transaction_id } = call.query;
    // If both keys are sent, the transaction wins.
    const owner = transaction_id
      ? `transaction:${transaction_id}`
      : landlord_transaction_id
        ? `landlord:${landlord_transaction_id}`
        : '';
    // The rights are checked before anything is written, so a refused upload leaves no content
    // behind.
    requireFor(call, owner);
    const file = call.form.files.find(({ field }) => field === 'file') ?? refuse(400, 'File is required');
    const path = `financial/${crypto.randomUUID()}`;
    const url = files.put(path, file.type, file.content);
    return toAttachment(
      records.insert(call.database, {
        owner,
        name: file.name,
        file_type: file.type,
        size: sizeText(file.content.length),
        url,
        path,
      }),
    );
  });
  api.delete('/financial/transaction/attachments', {}, (call) => {
    const file = records.get(call.database, call.query['attachment_id'] ?? '') ?? refuse(404, 'Not found');
    // The owner comes from the stored record, not from the request, so the rights checked are
    // those for the entry the file belongs to.
    requireFor(call, file.owner);
    files.remove(file.path);
    records.remove(call.database, file.db_id);
    return {};
  });
}

/** The same format as in the client: "2 MB". */
function sizeText(bytes: number): string {
  // Each step is a factor of 1024, and the cap at 2 keeps larger files in MB. For 1,572,864 bytes,
  // log2 is about 20.6, which gives step 2, and 1.5 rounds to "2 MB". The minimum of 1 avoids the
  // logarithm of 0, so an empty file shows "0 bytes".
  const step = Math.min(2, Math.floor(Math.log2(Math.max(bytes, 1)) / 10));
  return `${Math.round(bytes / 1024 ** step)} ${['bytes', 'KB', 'MB'][step]}`;
}
