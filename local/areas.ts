import type { LocalArea } from '#local/services';
import { calendar } from '#local/calendar/calendar';
import { chat } from '#local/chat/chat';
import { contacts } from '#local/contacts/contacts';
import { contracts } from '#local/contracts/contracts';
import { deals } from '#local/deals/deals';
import { documents } from '#local/documents/documents';
import { financial } from '#local/financial/financial';
import { integrations } from '#local/integrations/integrations';
import { invoices } from '#local/invoices/invoices';
import { leases } from '#local/leases/leases';
import { mail } from '#local/mail/mail';
import { networks } from '#local/networks/networks';
import { notifications } from '#local/notifications/notifications';
import { places } from '#local/places/places';
import { properties } from '#local/properties/properties';
import { reports } from '#local/reports/reports';
import { settings } from '#local/settings/settings';
import { site } from '#local/site/site';
import { timeline } from '#local/timeline/timeline';
import { users } from '#local/users/users';

/** Demo records are written in this order, so each area comes after those whose records it uses. */
export const areas: readonly LocalArea[] = [
  settings,
  users,
  integrations,
  timeline,
  contacts,
  properties,
  deals,
  leases,
  contracts,
  financial,
  invoices,
  calendar,
  documents,
  mail,
  notifications,
  places,
  reports,
  site,
  networks,
  chat,
];
