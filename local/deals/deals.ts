/*
 * Wires the deal area into the local services: it registers the REST routes, the hooks that other
 * areas call, and the minute task. Reads are put together here and shaped by DealView or
 * readBoard, while creating, changing and deleting go through the saving functions after the deal
 * has been looked up with the access level needed. Expiring reserves and redistributing deals
 * happen each minute and again before a board is read, so a board does not depend on when the task
 * last ran. The rest hands a user's work to another user and builds the search query.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { FieldGroups } from '#core/fields/custom-field';
import type { UserProfile } from '#core/user/user-profile';
import type { Deal, DealDetails } from '#deals/deal';
import type { DealsGroup, FoundDeals } from '#deals/deal-board';
import { contactRecords } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { makesClients } from '#local/contacts/new-clients';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { LocalArea, Services } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import type { ListQuery } from '#local/store/collection';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { accountIn } from '#local/users/user-records';
import { type HandOver, registerHandOverStep } from '#local/users/hand-over';
import { restrictedToTeam } from '#local/users/teams';
import { readBoard, rolesOf } from './board/board.ts';
import { registerCommissionStatements } from './commission-statement.ts';
import { dealFor, inAgency, onOpenBoards, seesDeal } from './deal-access.ts';
import type { SentDeal } from './deal-changes.ts';
import { dealByCode, findDeal } from './deal-codes.ts';
import { registerDealFilters } from './board/deal-filters.ts';
import { dealRecords } from './deal-records.ts';
import { onlyOwn } from './deal-rights.ts';
import { changeDeal, createDeal, deleteDeal } from './deal-saving.ts';
import { DealView } from './deal-view.ts';
import { writeDemoDeals } from './demo/demo-deals.ts';
import { registerLostReasons } from './pipelines/lost-reasons.ts';
import { registerMatches } from './matches.ts';
import { pipelineGroups } from './pipelines/pipeline-records.ts';
import { registerPipelines } from './pipelines/pipelines.ts';
import { expireReserves, passOnReserves } from './reserves/reserve-changes.ts';
import { HOLDING, reserveRecords } from './reserves/reserve-records.ts';
import { registerReserves } from './reserves/reserves.ts';
import { redistribute } from './rotations/rotate.ts';
import { dealRotations } from './rotations/rotation-records.ts';
import { registerRotations } from './rotations/rotations.ts';
import { networkDeals } from './deal-hooks.ts';
import { registerHookHandlers } from './hook-handlers.ts';
import { registerDealRenames } from './renamed.ts';
import { registerDealFigures } from './won-deals.ts';

/**
 * The limit of one page of search results; the cursor in the answer goes back in the next request
 * to continue.
 */
const PAGE = 30;

export const deals: LocalArea = {
  register(services) {
    const { api } = services;
    const records = dealRecords(services);
    makesClients(services, records, ({ contact_id }) => [contact_id]);
    registerPipelines(services);
    registerLostReasons(services);
    registerDealFilters(services);
    registerRotations(services);
    registerReserves(services);
    registerMatches(services);
    registerCommissionStatements(services);
    registerDealFigures(services);
    registerHookHandlers(services);
    registerDealRenames(services);

    api.get('/deals', { area: 'deal' }, (call) => readDeals(services, call));
    api.get('/deals/search', { area: 'deal' }, (call) => searchDeals(services, call));
    api.get('/deal/:id', {}, (call) => readDeal(services, call));
    api.get('/deal-fields', {}, (call) => readFields(services, call));
    api.post<{ deal?: SentDeal }>('/deals', {}, (call) => {
      const deal = createDeal(services, call, call.body.deal ?? refuse(400, 'Invalid request'));
      return new DealView(services, call).whole(deal);
    });
    api.post<{ deal?: SentDeal }>('/deal/:id', {}, (call) => {
      // The deal is looked up with the level the action needs before anything is changed:
      // read_write here, read_write_delete in the delete route.
      const { deal } = dealFor(services, call, 'read_write');
      const { db_id } = changeDeal(services, call, deal, call.body.deal ?? refuse(400, 'Invalid request'));
      return { db_id: String(db_id) };
    });
    api.delete('/deal/:id', {}, (call) => {
      deleteDeal(services, call.database, dealFor(services, call, 'read_write_delete').deal, call.user.uid);
      return {};
    });

    registerDeletionGuard(services, 'contact', (database, id) => {
      // A contact can be a deal's main contact, stored as a number, or one of its participants,
      // stored as strings. Contact 7 is therefore looked for as 7 and as "7"; without the
      // conversion the second check would miss participants.
      const roles = [{ contact: id }, { participants: { has: String(id) } }];
      // Only deals in progress block the deletion, so a contact whose deals are all closed passes
      // this check. The returned key is the reason, and deals are reported before reserves.
      if (roles.some((role) => records.count(database, { ...role, status: 'in progress' }))) return 'contactHasDeal';
      return reserveRecords(services).count(database, { contact: id, status: HOLDING })
        ? 'contactHasReserve'
        : undefined;
    });
    // Answers with the names of the pipeline groups that list the team, not with their ids.
    restrictedToTeam.set(services, (database, team) =>
      pipelineGroups(services)
        .all(database)
        .filter((group) => group.teams.includes(team))
        .map((group) => group.name),
    );
    registerHandOverStep(services, 'deals', (change) => handOverDeals(services, change));
  },

  everyMinute(services) {
    // The id of each parameters document doubles as the name of the agency's database.
    for (const { id } of services.documents.find<AgencyParameters>('parameters')) {
      expireReserves(services, id);
      redistribute(services, id);
    }
  },
  demo: writeDemoDeals,
};

function readDeals(services: Services, call: Call): DealsGroup {
  // Both steps can change what the board shows, so they must come before readBoard. They run in
  // the same order as in everyMinute.
  expireReserves(services, call.database);
  redistribute(services, call.database);
  call.answerRules(call.rules.deal ?? {});
  return readBoard(services, call);
}

function searchDeals(services: Services, call: Call): FoundDeals {
  const { rows, cursor, count } = dealRecords(services).page(call.database, searchOf(services, call));
  const view = new DealView(services, call);
  return { deals: rows.map((deal) => view.card(deal) as Deal), cursor, count };
}

function readDeal(services: Services, asked: Call): DealDetails {
  const { database = '' } = asked.query;
  // Applies only when the query names a database in which the user has no account. If no network
  // hook is set, or it returns nothing, the request goes on as an ordinary read below.
  const shared =
    database &&
    !accountIn(asked.user, database) &&
    networkDeals.get(services)?.read(asked.database, database, asked.params['id']!);
  if (shared) {
    // A deal from the network still needs the user's own right to read deals, and the answer
    // states the level read, whatever the user may do at home.
    asked.require('deal', 'read');
    asked.answerLevel('read');
    return shared;
  }
  const call = inAgency(services, asked, database);
  // Done before the lookup, so that the details don't show a reserve that has already run out.
  expireReserves(services, call.database);
  const { deal, level } = dealFor(services, call, 'read');
  call.answerLevel(level);
  call.answerRules(call.rules.deal ?? {});
  return new DealView(services, call).details(deal);
}

function readFields(services: Services, call: Call): FieldGroups {
  const { database, query } = call;
  const deal = query['deal_id'] ? findDeal(services, database, query['deal_id']) : undefined;
  // Field values are added only for a deal the user may see. For other deals, or without deal_id,
  // the definitions still go out, without values.
  const seen = deal && seesDeal(services, call, deal);
  return fieldDefinitions(services).grouped(database, 'deals_and_cards', {
    withInactives: query['with_inactives'] === 'true',
    ...(query['pipelines_group_id'] && { pipelineGroup: query['pipelines_group_id'] }),
    ...(seen && { values: deal.values }),
  });
}

/** Gives a user's deals, reserves and places in rotations to another user. Returns the number of deals. */
function handOverDeals(services: Services, { database, from, to, everything }: HandOver): number {
  const [records, reserves] = [dealRecords(services), reserveRecords(services)];
  const own = records.all(database, { user: from, ...(!everything && { status: 'in progress' }) });
  // The update comes first, so passOnReserves receives the deal with its new user, along with the
  // user it had before.
  for (const { db_id } of own) passOnReserves(services, database, records.update(database, db_id, { user: to })!, from);
  // Picks up the reserves still in the old user's name, whichever deal they belong to. Unless
  // everything is handed over, only those that still hold move.
  for (const { db_id } of reserves.all(database, { user: from, ...(!everything && { status: HOLDING }) }))
    reserves.update(database, db_id, { user: to });
  // When an administrator withdraws an invitation, nobody takes the invited user's place in rotations.
  const isInvited = services.documents.get<UserProfile>('usersProfile', from)?.status === 'pending';
  for (const { db_id, users } of dealRotations(services).all(database)) {
    if (!users.some((user) => user.db_id === from)) continue;
    // Prevents a duplicate when the new user is already in the rotation. With users A, B, C and a
    // hand-over from A to B, B's own entry is dropped and A's becomes B's, giving B, C, with A's
    // position and other settings kept. For an invited A, A's entry is dropped instead and the
    // step below finds nothing to rename.
    const others = users.filter((user) => user.db_id !== (isInvited ? from : to));
    dealRotations(services).update(database, db_id, {
      users: others.map((user) => (user.db_id === from ? { ...user, db_id: to } : user)),
    });
  }
  return own.length;
}

/** The most contacts that a search considers. */
const MANY = 300;

/** Searches titles, codes such as "VND-12", and the contacts that the user may see. */
function searchAnywhere(services: Services, call: Call, text: string): ListQuery['search'] {
  // The limit applies before the rights filter, so a user who may see few of the matching contacts
  // can end up with far fewer than MANY.
  const { rows } = contactRecords(services).page(call.database, { search: text, limit: MANY });
  const contact = rows.filter((one) => seesContact(call, one)).map(({ db_id }) => db_id);
  // Text that is a deal's code adds that deal by id; any other text adds no such entry.
  const coded = dealByCode(services, call.database, text);
  const people = [{ contact }, { participants: { has: contact.map(String) } }];
  return [
    text,
    ...people.map((where) => ({ words: '', where })),
    ...(coded ? [{ words: '', where: { db_id: coded.db_id } }] : []),
  ];
}

/** The query of a deal search. By default it finds deals in progress, without cards. */
function searchOf(services: Services, call: Call): ListQuery {
  const { database, query } = call;
  const { contact_id: contact, status = 'in progress', pipeline_type: type, search_text: search, cursor } = query;
  // Without a type, groups of every type but cards count; "all" includes cards too, and any other
  // value must match exactly.
  const groups = pipelineGroups(services)
    .all(database)
    .filter((group) => (type ? type === 'all' || group.pipeline_type === type : group.pipeline_type !== 'cards'));
  // Without a contact, one empty role stands in, because an empty list would make the flatMap
  // below yield no alternatives at all.
  const roles = contact ? rolesOf(contact, query) : [{}];
  // Pairs each place with each role, so two places and two roles give four alternatives. The
  // status "all" leaves the status condition out.
  return {
    where: { ...onlyOwn(call), group: groups.map((group) => group.db_id), ...(status !== 'all' && { status }) },
    either: onOpenBoards(services, call).flatMap((place) => roles.map((role) => ({ ...place, ...role }))),
    ...(search && { search: searchAnywhere(services, call, search) }),
    ...(cursor && { cursor }),
    order: ['touched'],
    limit: PAGE,
  };
}
