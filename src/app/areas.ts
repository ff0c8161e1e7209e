import type { Area } from '#core/navigation/area';
import { calendar } from '#calendar/pages';
import { chat } from '#chat/pages';
import { contacts } from '#contacts/pages';
import { contracts } from '#contracts/pages';
import { deals } from '#deals/pages';
import { documents } from '#documents/pages';
import { financial } from '#financial/pages';
import { integrations } from '#integrations/pages';
import { invoices } from '#invoices/pages';
import { leases } from '#leases/pages';
import { mail } from '#mail/pages';
import { networks } from '#networks/pages';
import { notifications } from '#notifications/pages';
import { properties } from '#properties/pages';
import { reports } from '#reports/pages';
import { settings } from '#settings/pages';
import { site } from '#site/pages';
import { timeline } from '#timeline/pages';
import { users } from '#users/pages';

/** The areas, each with what its own `pages.ts` offers. */
export const areas: readonly Area[] = [
  reports,
  contacts,
  properties,
  deals,
  leases,
  contracts,
  invoices,
  financial,
  timeline,
  calendar,
  documents,
  mail,
  chat,
  networks,
  notifications,
  users,
  settings,
  integrations,
  site,
];
