/*
 * Turns a contact and landlord transactions into a filled nota fiscal, without sending or storing
 * it: the contact's data and the agency's settings are laid over the defaults of `fillNotaFiscal`.
 */
import type { Contact } from '#contacts/contact';
import { findField } from '#core/fields/custom-field';
import { sumMoney } from '#core/money/money';
import type { LandlordTransaction } from '#financial/landlords/landlord-account';
import type { ENotas } from '#integrations/integration';
import { plainTaxNumber } from '#core/validation/tax-number';
import { documentOf } from '#leases/inputs/parties/parties';
import { addressFrom, fillNotaFiscal, type NotaFiscal, type NotaFiscalAddress, usualService } from '../nota-fiscal';

/** A nota fiscal for the fees that a contact has paid, with the agency's settings. */
export function newNotaFiscal(
  contact: Pick<Contact, 'db_id' | 'type' | 'name'> & Partial<Contact>,
  entries: readonly LandlordTransaction[],
  endereco: Partial<NotaFiscalAddress> | undefined,
  settings: ENotas | undefined,
): NotaFiscal {
  const blank = fillNotaFiscal();
  // A custom field that is missing or has no value becomes an empty string, so `addressFrom`
  // always gets text.
  const field = (name: string): string => String(findField(contact.fields, name)?.value ?? '');
  const about = entries.map((entry) => entry.property_address || entry.description).join('; ');
  // The signed values are summed before the sign is dropped: -100 and -50 give 150, but -100 and
  // 30 give 70.
  const valorTotal = Math.abs(sumMoney(entries.map((entry) => entry.value)));
  // Keys in `endereco` win over the address from the contact's fields. A contact without `fields`
  // gets an empty `cpfCnpj`.
  return fillNotaFiscal({
    valorTotal,
    transactions: entries.map((entry) => entry.landlord_transaction_id!),
    cliente: {
      ...blank.cliente,
      db_id: contact.db_id,
      type: contact.type,
      nome: contact.fullname || contact.name,
      email: contact.email || (contact.emails?.[0] ?? ''),
      cpfCnpj: contact.fields ? plainTaxNumber(documentOf({ type: contact.type, fields: contact.fields })) : '',
      endereco: { ...addressFrom(field), ...endereco },
    },
    enviarPorEmail: settings?.enviarEmailCliente ?? true,
    servico: usualService(settings, about, contact.type, valorTotal),
  });
}
