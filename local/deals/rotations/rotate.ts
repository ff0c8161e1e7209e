/*
 * Hands contacts and deals to the users of a rotation in turn. Leads enter through the first
 * matching rotation, which makes the next user the contact's manager and gives them an open or a
 * new deal; due redistributions take idle deals from their user and give them to the next. Both
 * ways draw from the same turn-taking, which stores the last user in the rule, and both first add
 * invited users so that newcomers can be chosen. Reassigning a deal also shares its people with
 * the new user and renews its date.
 */
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import { priceOf } from '../asked-price.ts';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { notify } from '#local/notifications/notifications';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { accountIn, rulesIn } from '#local/users/user-records';
import { addressLine } from '#properties/address-line';
import { takeNumber } from '../deal-codes.ts';
import { dealRecords, newDeal, type StoredDeal } from '../deal-records.ts';
import { tellOfDeal } from '../deal-saving.ts';
import { passOn } from '../pass-on.ts';
import { pipelineGroups, pipelineStages, stagesOf } from '../pipelines/pipeline-records.ts';
import { lastActivities, plannedActivities } from '../planned.ts';
import { reserveRecords } from '../reserves/reserve-records.ts';
import { addInvitedUsers } from './joining.ts';
import { dealRotations, type StoredRotation } from './rotation-records.ts';
import { interestOfLead, nextUser, takesDeal, takesLead } from './rotation-rules.ts';
import { nextRun } from './rotation-times.ts';

const DAY = 86_400_000;

/**
 * Returns the user whose turn it is. If no user of the rule works at the agency anymore, notifies the administrator
 * once.
 */
function takeTurn(services: Services, database: string, id: number, except = ''): string | undefined {
  const rule = dealRotations(services).get(database, id)!;
  // A user can take a turn only with a profile that isn't pending and an active account at this
  // agency. The excepted user is passed over, so a deal doesn't go back to the person it is taken
  // from.
  const works = (uid: string): boolean => {
    if (uid === except) return false;
    const profile = services.documents.get<UserProfile>('usersProfile', uid);
    return !!profile && profile.status !== 'pending' && accountIn(profile, database)?.active === true;
  };
  const users = rule.users.map((user) => user.db_id);
  const next = nextUser(users, rule.last, works);
  // Storing the user moves the turn on, and clearing told_empty lets a later shortage be reported
  // again.
  if (next) dealRotations(services).update(database, id, { last: next, told_empty: false });
  else if (!rule.told_empty && !users.some((uid) => works(uid) || uid === except)) {
    dealRotations(services).update(database, id, { told_empty: true });
    notify(services, database, '', {
      type: 'system',
      action: 'custom',
      title: 'rotation_without_users',
      description: escapeHtml(pipelineGroups(services).get(database, rule.group)?.name ?? ''),
    });
  }
  return next;
}

/**
 * Finds the property through the code noted in the contact's values; without a code there is none.
 */
const propertyOf = (services: Services, database: string, contact: StoredContact): StoredProperty | undefined => {
  const code = String(contact.values['property_code'] ?? '');
  return code ? propertyRecords(services).byCode(database, code) : undefined;
};

/** Properties that the deal's contact has asked about, was shown or has reserved. */
function propertiesOf(services: Services, database: string, deal: StoredDeal): StoredProperty[] {
  const contact = deal.contact_id ? contactRecords(services).get(database, deal.contact_id) : undefined;
  const reserves = reserveRecords(services).all(database, { deal: deal.db_id });
  // Presented properties and reserves both carry a property_id, so one lookup serves them. A
  // property that was shown and also reserved appears twice.
  const known = [...deal.properties_presented, ...reserves].map(({ property_id }) =>
    propertyRecords(services).get(database, property_id),
  );
  return [contact && propertyOf(services, database, contact), ...known].filter((property) => !!property);
}

/**
 * Assigns a contact to a rotation: its next user becomes the manager, and gets a deal with the contact in the
 * rotation's stage.
 */
export function enterRotation(
  services: Services,
  database: string,
  contactId: number,
  rotationId: number | string,
): StoredDeal | undefined {
  const rule = dealRotations(services).get(database, rotationId);
  const contact = contactRecords(services).get(database, contactId);
  // Inactive rules and redistributions take no contacts; undefined lets distributeLead go on to
  // the next rotation.
  if (!rule?.active || rule.type !== 'rotation' || !contact) return undefined;
  return services.db.transaction(() => {
    addInvitedUsers(services, database);
    const uid = takeTurn(services, database, rule.db_id);
    if (!uid) return undefined;
    contactRecords(services).update(database, contact.db_id, { manager: uid });
    // An open deal of the contact in the same group is reassigned rather than doubled. Deals in
    // other groups, or already closed, don't count.
    const [known] = dealRecords(services).all(database, {
      contact: contact.db_id,
      group: rule.group,
      status: 'in progress',
    });
    const deal = known ? assignTo(services, database, known, uid) : openDeal(services, database, rule, contact, uid);
    // The former user is an empty string for a new deal, as nobody had it before.
    if (deal) passOn(services, database, deal, known?.user ?? '');
    return deal;
  });
}

/** Assigns a lead from another system to the first rotation that accepts it. */
export function distributeLead(services: Services, database: string, contactId: number): StoredDeal | undefined {
  const contact = contactRecords(services).get(database, contactId);
  if (!contact) return undefined;
  const property = propertyOf(services, database, contact);
  const rules = dealRotations(services).all(database, { type: 'rotation', active: true }, ['priority']);
  // Tries the accepting rules in order of priority. A rotation in which nobody can take the turn
  // yields undefined, and the lead moves on to the next one.
  for (const rule of rules.filter((one) => takesLead(one, contact.media_source ?? '', property))) {
    const deal = enterRotation(services, database, contactId, rule.db_id);
    if (deal) return deal;
  }
  return undefined;
}

function openDeal(
  services: Services,
  database: string,
  rule: StoredRotation,
  contact: StoredContact,
  user: string,
): StoredDeal | undefined {
  const stages = stagesOf(services, database, rule.group);
  // Falls back to the first stage of the group if the rule's stage isn't among them. A group
  // without stages gets no deal, and this is settled before takeNumber is called, so no number is
  // used up.
  const stage = stages.find((one) => one.db_id === rule.stage) ?? stages[0];
  if (!stage) return undefined;
  const property = propertyOf(services, database, contact);
  const interest = interestOfLead(rule, property);
  const deal = newDeal(
    {
      group: rule.group,
      stage: stage.db_id,
      number: takeNumber(services, database, rule.group),
      title: property ? `${property.property_type} em ${property.neighborhood}` : `Contato de ${contact.name}`,
      contact_id: contact.db_id,
      user,
      interest,
      value: property ? priceOf(property, interest) : 0,
      properties_presented: property ? [askedFor(property, contact)] : [],
    },
    user,
  );
  const stored = dealRecords(services).insert(database, deal);
  tellOfDeal(services, database, stored, 'deal_created', '');
  return stored;
}

/** The property that the contact has asked about, so that the user knows which one it is. */
const askedFor = (
  property: StoredProperty,
  { media_source }: StoredContact,
): StoredDeal['properties_presented'][0] => ({
  date: new Date().toISOString(),
  property_id: property.db_id,
  property_code: property.code,
  property_address: addressLine(property),
  property_situation: property.property_situation ?? '',
  source: media_source || 'Site',
  seen: true,
});

function assignTo(services: Services, database: string, deal: StoredDeal, user: string): StoredDeal {
  // The new updated_at starts the idle time afresh, so the new user gets the stage's full number
  // of days before the deal can be passed on again.
  shareContacts(services, database, deal, user);
  return dealRecords(services).update(database, deal.db_id, { user, updated_at: new Date().toISOString() })!;
}

/** Shares the deal's people with its new user, who else might not see whom to call. */
function shareContacts(services: Services, database: string, deal: StoredDeal, uid: string): void {
  const user = services.documents.get<UserProfile>('usersProfile', uid);
  if (!user) return;
  // Builds just enough of a call to test the rights as the new user would have them, not as
  // whoever started the assignment.
  const call = { user, rules: rulesIn(services, user, database) };
  // Participant ids are converted to numbers for the lookup. A missing contact becomes 0 below,
  // and people who aren't found are skipped.
  const people = [deal.contact_id, ...deal.participants.map(({ participant_id }) => Number(participant_id))];
  for (const contact of people.map((id) => contactRecords(services).get(database, id ?? 0)))
    if (contact && !seesContact(call, contact))
      contactRecords(services).update(database, contact.db_id, { shared: [...contact.shared, uid] });
}

/**
 * Runs the redistributions that are due. They assign deals without recent or planned activities to the next user.
 */
export function redistribute(services: Services, database: string, now = new Date()): void {
  const due = dealRotations(services).all(database, {
    type: 'redistribution',
    active: true,
    next: { to: now.toISOString() },
  });
  if (!due.length) return;
  addInvitedUsers(services, database);
  const planned = plannedActivities(services, database, now.getTime());
  // Maps each stage to its limit in milliseconds: 10 days become 864,000,000.
  const patience = new Map(
    pipelineStages(services)
      .all(database)
      .map((stage) => [stage.db_id, stage.stagnant_after * DAY]),
  );
  // Reaches back as far as the most patient stage, so one reading of the activities serves all
  // stages. The 0 keeps Math.max from giving -Infinity when there are no stages.
  const longest = new Date(now.getTime() - Math.max(0, ...patience.values())).toISOString();
  const lastActivity = lastActivities(services, database, longest);
  const isIdle = (deal: StoredDeal): boolean => {
    const limit = patience.get(deal.stage);
    // With a limit of 10 days and a run on the 31st, this is the 21st: both the last save and the
    // last activity must be from then or earlier.
    const since = new Date(now.getTime() - (limit ?? 0)).toISOString();
    // A stage without a limit, or with 0, has no idle deals. ISO strings compare in order of time,
    // and a planned activity protects the deal however old it is.
    return !!limit && deal.updated_at <= since && lastActivity(deal) <= since && !planned.has(String(deal.db_id));
  };
  services.db.forEach(due, (rule) => {
    // Read anew for each rule, so a deal that an earlier rule has just passed on is no longer idle
    // here. A rule without a stage covers its whole group. The properties are passed as a
    // function, to be looked up only if takesDeal asks for them.
    const idle = dealRecords(services)
      .all(database, { status: 'in progress', group: rule.group, ...(rule.stage && { stage: rule.stage }) })
      .filter((deal) => isIdle(deal) && takesDeal(rule, deal, () => propertiesOf(services, database, deal)));
    for (const deal of idle) {
      // Each deal takes its own turn, which spreads several idle deals over the rule's users. If
      // nobody else can take it, the deal stays where it is.
      const uid = takeTurn(services, database, rule.db_id, deal.user);
      if (uid) passOn(services, database, assignTo(services, database, deal, uid), deal.user);
    }
    // Set even if no deal was passed on, or the rule would remain due and run again at every call.
    dealRotations(services).update(database, rule.db_id, { next_schedule: nextRun(rule.end_time, now) });
  });
}
