/*
 * Connects leases to the local server: it registers the routes and does the work that recurs each
 * minute. The handlers stay thin: they find the lease, pass it to the functions that save, show or
 * calculate, and shape the answer. Routes that show one lease bring readjustments up to date
 * first. Calculations for the wizard share one route and are chosen by the `type` in the query.
 */
import { makesClients, tagsPeople } from '#local/contacts/new-clients';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { shapeOf } from '#local/rest/shapes';
import type { LocalArea, Services } from '#local/services';
import { sendLeaseNotices } from './lease-notices.ts';
import { registerAnalyses, finishAllAnalyses } from './analyses/analyses.ts';
import {
  endDate,
  generateNextInvoiceNow,
  leaseEnd,
  nextInvoice,
  startDate,
  stayInstallments,
} from './billing/calculations.ts';
import type { CalculationBody } from './calculation-body.ts';
import { writeDemoLeases } from './demo/demo-leases.ts';
import type { SentLease } from './lease-changes.ts';
import { listLeases, searchLeases } from './lease-lists.ts';
import { leaseRecords, type StoredLease } from './lease-records.ts';
import { changeLease, createLease, removeLease } from './lease-saving.ts';
import { LeaseView } from './lease-view.ts';
import { defaultChecklist, itemDescriptions } from './lease-words.ts';
import { partnerQuotes, registerHiring } from './partners.ts';
import { ownersOf } from './billing/next-invoice.ts';
import { writeDueInvoices } from './billing/invoice-writing.ts';
import { readjustLeases, readjustmentHistory, readjustmentIndexes } from './billing/readjustment.ts';
import { registerHookHandlers } from './hook-handlers.ts';

/**
 * The right that most routes below ask for. Routes with `{}` name no area; of these, the
 * calculations check the right in their own handler.
 */
const AREA = { area: 'lease_management' } as const;

export const leases: LocalArea = {
  register(services) {
    const { api } = services;
    const records = leaseRecords(services);
    // Gives the ids of the people in a lease: tenants, beneficiaries, owners and sponsors. An id
    // can occur twice if someone has two roles.
    makesClients(services, records, (lease, database) => [
      ...[...lease.tenants, ...lease.beneficiaries, ...ownersOf(services, database, lease)].map(({ id }) => id),
      ...lease.guarantee.sponsors,
    ]);
    tagsPeople(services, records, 'renter', ({ tenants }) => tenants.map(({ id }) => id));
    // For other kinds, the sponsor is the tenant who pays the deposit, or an insurer.
    tagsPeople(services, records, 'guarantor', ({ guarantee }) =>
      guarantee.guarantee_type === 'guarantor' ? guarantee.sponsors : [],
    );
    // Shared by the routes with `:id`. For changes and removals it runs as an argument, so an
    // unknown id ends in a 404 before anything is saved.
    const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredLease =>
      records.get(database, params['id'] ?? '') ?? refuse(404, 'leaseNotFound');

    api.get('/leases', AREA, (call) => listLeases(services, call));
    api.get('/leases/search', AREA, (call) => searchLeases(services, call));
    api.get('/leases/checklist', AREA, () => defaultChecklist);
    api.get('/leases/item-descriptions', {}, ({ query }) => itemDescriptions(query['kind'], query['language']));
    api.get('/lease/code/:code', AREA, (call) => {
      // Has to come before the lease is read, or the answer would show the rent from before a
      // yearly date that has just passed.
      readjustLeases(services, call.database);
      const lease = records.byCode(call.database, call.params['code'] ?? '') ?? refuse(404, 'leaseNotFound');
      return new LeaseView(services, call).whole(lease);
    });
    api.get('/lease/:id', AREA, (call) => {
      readjustLeases(services, call.database);
      return new LeaseView(services, call).whole(found(call));
    });
    // The id can differ from the one in the path: a lease with invoices continues as a new one if
    // its landlords change. Clients have to go on with the id returned here.
    const answer = ({ db_id, code }: StoredLease): object => ({ db_id: String(db_id), code });
    api.post<SentLease>('/leases', AREA, (call) => answer(createLease(services, call, call.body)));
    api.post<SentLease>('/lease/:id', AREA, (call) => answer(changeLease(services, call, found(call), call.body)));
    api.delete('/lease/:id', AREA, (call) => {
      removeLease(services, call, found(call));
      return {};
    });

    registerHiring(services);
    api.post<CalculationBody>('/lease/calculate', {}, (call) => calculate(services, call));

    api.get('/annual-readjustments', {}, () => readjustmentIndexes);
    // Without a name, the history covers each index in the list.
    api.get('/annual/readjustment', {}, ({ query }) =>
      readjustmentHistory(query['name'] ? [query['name']] : readjustmentIndexes.map((index) => index.name)),
    );
    registerAnalyses(services);
    registerHookHandlers(services);
  },
  everyMinute(services) {
    // The ids of the 'parameters' documents serve as database names, so due invoices are written
    // per database. No day is passed here, unlike in the tests.
    for (const { id } of services.documents.find('parameters')) writeDueInvoices(services, id);
    finishAllAnalyses(services);
    sendLeaseNotices(services);
  },
  demo: writeDemoLeases,
};

/** The parts of a lease that calculations read as they are. */
const leaseShape =
  shapeOf<
    Pick<
      SentLease,
      | 'first_rental_installment'
      | 'items'
      | 'management_fee'
      | 'next_invoice_end_at'
      | 'next_invoice_start_at'
      | 'owners'
      | 'property'
      | 'tenants'
    >
  >('lease');

/**
 * The body comes first, so calculations that need nothing else can ignore the other arguments.
 */
type Calculation = (body: CalculationBody, services: Services, database: string) => unknown;

/** Calculations for the wizard, by the `type` that the client sends. */
const CALCULATIONS = new Map<string, Calculation>([
  ['invoice', (body, services, database) => nextInvoice(services, database, body)],
  ['generate_next_invoice_now', (body, services, database) => generateNextInvoiceNow(services, database, body)],
  ['vacation_rental_installments', (body) => stayInstallments(body)],
  ['lease_rescission_value', (body, services, database) => leaseEnd(services, database, body)],
  ['end_date', endDate],
  ['start_date', startDate],
]);

/**
 * Tries partner quotes first, so they're answered before the check of rights. `Object.hasOwn`
 * keeps a type such as 'toString' from matching an inherited member; the Map further down needs no
 * such guard.
 */
function calculate(services: Services, call: Call<CalculationBody>): unknown {
  const { database, query, body } = call;
  const type = query['type'] ?? '';
  // Prices for a deal need no rights on leases.
  const quote = Object.hasOwn(partnerQuotes, type) && partnerQuotes[type];
  if (quote) return quote(services, call);
  call.require('lease_management', 'read');
  const calculation = CALCULATIONS.get(type) ?? refuse(400, 'Invalid request');
  // The body is checked against the lease shape first. The calculation then gets a shallow copy,
  // so setting a top-level field doesn't alter the checked object.
  return calculation({ ...leaseShape.check(body) }, services, database);
}
