/*
 * Builds the groups of message settings that apply to a type of contract. Each notice ties a key
 * of the contract's notification settings to a label and, for WhatsApp messages, to the
 * integration's option. The lists are built anew on each call, and the type decides both the
 * wording and whether the last group is there.
 */
import type { WhatsAppOption } from '#leases/inputs/parties/whatsapp-check.service';
import type { ContractNotificationSettings } from './contract';
import type { ContractType } from './contract-enums';

export interface ContractNotice {
  field: keyof ContractNotificationSettings;
  label: string;
  /** The option that must be active in the WhatsApp integration. */
  option?: WhatsAppOption;
}

/** The automatic messages for a type of contract, grouped by title. Daily contracts have none about readjustments. */
export function noticeGroups(type: ContractType): { title: string; notices: ContractNotice[] }[] {
  // Daily contracts also get "monthly" here, which has no effect, because only the readjustment
  // notices use it and these are left out for them.
  const kind = type === 'sale' ? 'sale' : 'monthly';
  const invoices: ContractNotice[] = [
    { field: 'send_overdue_notification_to_contact', label: 'contract_notification_contact_invoice_late' },
    { field: 'send_invoice_to_contact', label: 'contract_notification_contact_invoice_email' },
    {
      field: 'send_invoice_to_contact_whatsapp',
      label: 'contract_notification_contact_invoice_whatsapp',
      option: 'send_invoice_to_tenant',
    },
  ];
  const insurances: ContractNotice[] = [
    { field: 'send_insurance_close_due_date_to_contact', label: 'contract_notification_contact_guarantee_renovation' },
  ];
  // For a sale the WhatsApp option becomes "notification_readjustment_sale_contract", for a
  // monthly contract "notification_readjustment_monthly_contract".
  const readjustments: ContractNotice[] = [
    { field: 'send_notification_readjustment', label: 'send_contract_readjustment_notification' },
    {
      field: 'send_whatsapp_notification_readjustment',
      label: `send_${kind}_contract_readjustment_whatsapp_notification`,
      option: `notification_readjustment_${kind}_contract`,
    },
  ];
  return [
    { title: 'invoices', notices: invoices },
    { title: 'guarantee_and_insurances', notices: insurances },
    ...(type === 'daily_signature' ? [] : [{ title: 'readjustments', notices: readjustments }]),
  ];
}
