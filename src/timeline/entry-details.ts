import type { ActivityDetails, TimelineItem } from './timeline-item';
import type { NoteDetails } from './timeline-note';

interface DealEvent {
  deal_key: string;
  deal_title: string;
  deal_description: string;
  deal_pipeline_group_name: string;
  deal_status: string;
  deal_lost_reason: string;
}

interface Mailing {
  user_mail_key: string;
  email_status: string;
  email_subject: string;
  /** Markup. */
  email_body: string;
  email_address_to: string[];
  email_address_from: string[];
  email_delivered: boolean;
  /** How many recipients have opened it. */
  email_seen: number;
  email_error: string;
  /** Folders and recipients, only in a user's log. */
  label: string[];
  delivered_to: string[];
}

interface WhatsAppMessage {
  /** Markup. Also used for the message that a lead has sent through the site. */
  message: string;
  /** Shortened with "..." if the user may not see it. */
  whatsapp_number: string;
  whatsapp_status: string;
  message_error: string;
}

interface Association {
  /** "association" if the other contact belongs to this one. */
  cast_type: string;
  association_type: string;
  contact_type: string;
  contact_code: string;
  contact_name: string;
}

interface SiteLead {
  property_code: string;
  property_address: string;
  database: string;
  /** True if the entry records that the privacy policy was acknowledged. */
  title_privacy_policy: boolean;
  date_privacy_policy: string;
  /** Set if a user has entered the lead, and not the site. */
  origin_lead_id: string;
}

interface OwnerReview {
  has_change: boolean | null;
  property_status: string;
  property_sale_value: string;
  property_rent_value: string;
  property_observation: string;
}

/** The details of reserves and leases. */
interface Term {
  reserve_id: string | number;
  lease_code: string;
  final_date: string;
  canceled: boolean;
}

interface Paper {
  document_id: string;
  document_name: string;
  analysis_id: string;
  analysis_name: string;
  invoice_id: string;
}

/** The record of an entry in a user's log. */
interface Logged {
  code: string;
  db_id: string;
  link_name: string;
}

/** Each type of entry has some of these fields, and the server may omit any. */
export type EntryDetails = Partial<
  ActivityDetails &
    NoteDetails &
    DealEvent &
    Mailing &
    WhatsAppMessage &
    Association &
    SiteLead &
    OwnerReview &
    Term &
    Paper &
    Logged
>;

export type Entry = TimelineItem<EntryDetails>;
