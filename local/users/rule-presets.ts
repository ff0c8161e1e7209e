/*
 * Builds the ready-made sets of access rules that users can be given. One function fills all areas
 * with a single level, and the presets spread its result and replace the areas that differ. The
 * spread is shallow: an area named in a preset replaces the whole area, so it must list all the
 * fields it needs. Areas taken from BROKER are the same objects in several presets, so changing
 * one in place would change the others too.
 */
import { type RuleLevel, transactionTypes, type UserRules } from '#core/user/user-rules';

const ALL: RuleLevel = 'read_write_delete';
const NONE: RuleLevel = 'without_permission';

/** Rules with the same level everywhere. The presets change them where needed. */
function everything(level: RuleLevel): UserRules {
  // Not every field follows the level. Adverts are on only at full rights, so 'read' gives false,
  // and the flags that hide or hold back something are off even at 'without_permission'. The
  // transaction types are copied, so that each result has a list of its own.
  return {
    admin: false,
    adverts: level === ALL,
    property: {
      own: level,
      other: level,
      without_link: level,
      hide_property_address: false,
      hide_property_owner: false,
      pending: false,
    },
    contact: { own: level, without_link: level, other: level, other_private: level },
    lead: { own: level, without_link: level, other: level },
    calendar: { own: level, other: level },
    deal: { own: level, other: level, commission: level },
    document: { own: level, other: level },
    analysis: { own: level, other: level },
    reserve: { own: level },
    lease: { lease_management: level },
    finances: { finances: level, accounts_and_banks: level, transaction_type: [...transactionTypes] },
    deal_rotation: { other: level },
    site: { contents: level, pages: level, settings: level, popups: level, menus: level },
  };
}

/**
 * Starts from no rights, so areas not named here, such as lease, finances and site, stay closed.
 * An area added to everything() is therefore closed to brokers until it is listed here.
 */
const BROKER: UserRules = {
  ...everything(NONE),
  property: {
    own: 'read_write',
    other: 'read',
    without_link: 'read',
    hide_property_address: false,
    hide_property_owner: true,
    pending: false,
  },
  contact: { own: 'read_write', without_link: 'read', other: 'read', other_private: NONE },
  lead: { own: 'read_write', without_link: 'read', other: NONE },
  calendar: { own: ALL, other: 'read' },
  deal: { own: 'read_write', other: 'read', commission: 'read' },
  document: { own: 'read_write', other: NONE },
  analysis: { own: ALL, other: NONE },
  reserve: { own: 'read_write', extend_limit: 1440, new_reserve_after: 1440, time_limit: 4320, max_reserves_active: 3 },
};

/** The access profiles that an administrator gives to users, in the order in which they are offered. */
export const rulePresets: Record<string, UserRules> = {
  administrator: { ...everything(ALL), admin: true },
  manager: everything(ALL),
  broker: BROKER,
  rentals: {
    ...BROKER,
    property: {
      own: ALL,
      other: 'read_write',
      without_link: 'read_write',
      hide_property_address: false,
      hide_property_owner: false,
      pending: false,
    },
    contact: { own: ALL, without_link: ALL, other: 'read_write', other_private: NONE },
    document: { own: ALL, other: ALL },
    lease: { lease_management: ALL },
  },
  financial: {
    ...everything('read'),
    adverts: false,
    // The rules' editor offers no read-only level for a user's own calendar and deals, nor for the site.
    calendar: BROKER.calendar!,
    deal: BROKER.deal!,
    reserve: BROKER.reserve!,
    site: BROKER.site!,
    lease: { lease_management: 'read_write' },
    finances: { finances: ALL, accounts_and_banks: ALL, transaction_type: [...transactionTypes] },
  },
};
