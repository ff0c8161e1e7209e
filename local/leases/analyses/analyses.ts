/*
 * Serves credit analyses over the API and carries them from draft to report. A save merges the
 * request with the stored record, checks links and requirements, and on sending books the fee in
 * the same transaction. No timer belongs to a single analysis: whoever reads first calls
 * finishAnalyses, which stores reports that are due, tells the history and notifies the user. The
 * status and the sending time in the records therefore drive the whole flow. Everything sent to
 * clients passes through toAnalysis, which blanks what the caller may not see.
 */
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import type { AccessLevel } from '#core/user/user-rules';
import { isCnpj, isCpf } from '#core/validation/validation-rules';
import { providerRefusals } from '#leases/analysis/server-refusals';
import { contactRecords } from '#local/contacts/contact-records';
import { requireLinkable } from '#local/contacts/contact-rights';
import { seesDeal } from '#local/deals/deal-access';
import { dealRecords } from '#local/deals/deal-records';
import { usualAccount } from '#local/financial/account-records';
import { bookTransaction } from '#local/financial/cash-book';
import { notify } from '#local/notifications/notifications';
import { propertyRecords } from '#local/properties/property-records';
import { hiddenFrom, requireLinkableProperties } from '#local/properties/property-rights';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import { refuseField } from '#local/rest/shapes';
import type { Services } from '#local/services';
import { sayFor } from '#local/settings/parameters';
import type { Conditions } from '#local/store/conditions';
import { type HistoryEntry, tellHistory } from '#local/timeline/history';
import { registerHandOverStep } from '#local/users/hand-over';
import {
  type AnalysisPage,
  AnalysisStatus,
  type CfAnalysis,
  type CfAnalysisSuitor,
  fillAnalysis,
} from '#leases/analysis';
import { analyse, analysisFees, chargeable } from './analysis-provider.ts';
import { analysisRecords, type StoredAnalysis, type StoredSuitor } from './analysis-records.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

/** The provider answers after a minute. */
const ANSWER_DELAY = 60_000;

/**
 * An admin has the highest level. Others get the level for their own or for other users' analyses,
 * and a missing rule means no permission.
 */
function levelOn({ user, rules }: Caller, { user: owner }: Pick<StoredAnalysis, 'user'>): AccessLevel {
  return rules.admin ? 'admin' : (rules.analysis?.[owner === user.uid ? 'own' : 'other'] ?? 'without_permission');
}

/**
 * Adds the routes, and the step that gives a user's analyses to another user. Routes for a single
 * analysis check rights in "found", since the level depends on who owns the record.
 */
export function registerAnalyses(services: Services): void {
  const { api } = services;
  const records = analysisRecords(services);
  registerHandOverStep(services, 'analyses', ({ database, from, to }) => {
    const own = records.all(database).filter((analysis) => analysis.user === from);
    for (const { db_id } of own) records.update(database, db_id, { user: to });
    // The step reports how many analyses changed hands.
    return own.length;
  });
  // Due reports are stored first, so callers see the current status. A wrong id gives 404 before
  // any rights are looked at, and too low a level gives 403.
  const found = (call: Caller & Pick<Call, 'params'>, needed: AccessLevel): StoredAnalysis => {
    finishAnalyses(services, call.database);
    const analysis = records.get(call.database, call.params['id'] ?? '') ?? refuse(404, 'Analysis not found');
    return allows(levelOn(call, analysis), needed) ? analysis : refuse(403, 'notPermitted');
  };

  api.get('/analysis-fee', { area: 'analysis' }, () => analysisFees);
  api.get('/cf-analysis', { area: 'analysis' }, (call): AnalysisPage => {
    finishAnalyses(services, call.database);
    const { type = 'all', status = 'all', order_by = 'created_at', sort_by = 'desc', cursor = '' } = call.query;
    // Callers who may not read the analyses of others get the list narrowed to their own, whatever
    // filters they ask for.
    const where: Conditions = {
      ...(type !== 'all' && { type }),
      ...(status !== 'all' && { status }),
      ...(!allows(levelOn(call, { user: '' }), 'read') && { user: call.user.uid }),
    };
    // Only these names are accepted for sorting; anything else falls back to the creation time.
    const order = ['type', 'status', 'name'].includes(order_by) ? order_by : 'created_at';
    const { rows, ...page } = records.page(call.database, {
      where,
      order: [order],
      descending: sort_by === 'desc',
      cursor,
      limit: 50,
    });
    return { analyses: rows.map((row) => toAnalysis(services, call, row)), ...page };
  });
  api.get('/cf-analysis/:id', {}, (call) => toAnalysis(services, call, found(call, 'read')));
  api.post<Partial<CfAnalysis>>('/cf-analysis', { area: 'analysis' }, (call) => save(services, call, call.body));
  // The argument "found" runs before "save", so a missing or forbidden analysis is refused before
  // anything is merged.
  api.post<Partial<CfAnalysis>>('/cf-analysis/:id', {}, (call) =>
    save(services, call, call.body, found(call, 'read_write')),
  );
  api.delete('/cf-analysis/:id', {}, (call) => {
    const analysis = found(call, 'read_write_delete');
    // An analysis that was sent has a fee and history entries that refer to it, so it has to stay.
    if (analysis.status !== 'draft') refuse(400, 'Only drafts can be deleted');
    records.remove(call.database, analysis.db_id);
    return {};
  });
}

/**
 * Turns a record into what the client gets: ids become strings, the sending time is dropped, and
 * the owners and the user's profile are looked up at each read. Blanking happens only in this
 * answer, and the record keeps the full data.
 */
function toAnalysis(services: Services, call: Caller, stored: StoredAnalysis): CfAnalysis {
  const { database } = call;
  const { sent_at: _sent, db_id, user, deal, property, ...analysis } = stored;
  const profile = services.documents.get<UserProfile>('usersProfile', user);
  const home = property && propertyRecords(services).get(database, property.db_id);
  const owners = home?.owners;
  // Stays empty if the property no longer exists; the address stored with the analysis is then
  // shown.
  const hidden = home && hiddenFrom(call, home);
  // The title is blanked only if the deal still exists and the caller may not see it.
  const agreed = deal && dealRecords(services).get(database, deal.deal_key);
  const { firstname = '', lastname = '', email = '', profile_image_url } = profile ?? {};
  return {
    ...analysis,
    db_id: String(db_id),
    deal: deal && { ...deal, ...(agreed && !seesDeal(services, call, agreed) && { title: '' }) },
    property: property && {
      ...property,
      ...(hidden?.address && { address: '' }),
      ...(owners && {
        owners: owners.map(({ id, percentage }) => {
          // A missing contact still yields a row, so the owners' percentages stay complete.
          const contact = contactRecords(services).get(database, id);
          return {
            id: String(id),
            type: contact?.type ?? 'person',
            code: hidden?.owners ? '' : (contact?.code ?? ''),
            name: hidden?.owners ? '' : (contact?.name ?? 'contact_not_found'),
            rate: '0',
            percentage,
          };
        }),
      }),
    },
    user: profile ? { firstname, lastname, email, ...(profile_image_url && { profile_image_url }) } : null,
  };
}

/**
 * Creates an analysis, or updates "before" if it is given. All refusals come before the
 * transaction, so a refused request writes nothing.
 */
function save(services: Services, call: Caller, sent: Partial<CfAnalysis>, before?: StoredAnalysis): CfAnalysis {
  const { database, user } = call;
  const records = analysisRecords(services);
  // Sent fields win over stored ones, and fields that weren't sent keep their stored value. A
  // request with only a status can therefore send a complete draft.
  const {
    name,
    type,
    status,
    lease_value,
    iptu_value,
    condominium_value,
    total_value,
    lease,
    deal,
    property,
    suitors,
  } = fillAnalysis({
    ...before,
    ...sent,
  } as Partial<CfAnalysis>);
  if (!(status in AnalysisStatus)) refuse(400, 'Invalid request');
  // Both statuses are requests, not states to store: they become "waiting_analysis" below.
  const sends = status === 'send_to_analysis' || status === 'reanalyze';
  // An outdated copy must neither be charged again nor change what the provider is analyzing.
  if (sends && before?.status === 'waiting_analysis') refuse(400, 'analysisIsSent');
  // Once an analysis has left the draft stage, a plain save changes its name and silently drops
  // the rest.
  if (!sends && before && before.status !== 'draft')
    return toAnalysis(services, call, records.update(database, before.db_id, { name })!);
  // The user may not see all linked data, so take the titles and addresses from the stored records.
  const agreed = deal && dealRecords(services).get(database, deal.deal_key);
  const home = property && propertyRecords(services).get(database, property.db_id);
  // Applicants are replaced only if the request has a list. Without one the stored applicants
  // stay, which differs from sending an empty list.
  const changes = {
    name,
    type,
    // Only the provider's answer sets "analysis_done".
    status: sends ? ('waiting_analysis' as const) : ('draft' as const),
    lease_value,
    iptu_value,
    condominium_value,
    total_value,
    lease,
    deal: deal && { ...deal, title: agreed?.title ?? deal.title },
    property: property && {
      db_id: String(property.db_id),
      code: property.code,
      address: home?.address ?? property.address,
    },
    suitors: sent.suitors ? suitorsOf(suitors, before?.suitors ?? []) : (before?.suitors ?? []),
  };
  const applicants = (list: StoredSuitor[] = []): string[] => list.map((suitor) => suitor.contact_id);
  // The ids linked before are passed too, so that the checks can tell them from newly added ones.
  requireLinkableProperties(services, call, [changes.property?.db_id], [before?.property?.db_id]);
  requireLinkable(services, call, applicants(changes.suitors), applicants(before?.suitors));
  // Drafts may be incomplete; the requirements count only on sending.
  if (sends) requireSendable(services, database, changes);
  // The record, the fee and the history entry belong together, so that no analysis is marked as
  // sent without its charge.
  return services.db.transaction(() => {
    const now = new Date().toISOString();
    // Saving a draft keeps an earlier sending time. Sending sets a new one, and the wait for the
    // answer counts from it.
    const whole = { ...changes, sent_at: sends ? now : (before?.sent_at ?? null) };
    // An update leaves the old report and the owner alone, so after a new request the former
    // report stays until the next answer replaces it.
    const stored = before
      ? records.update(database, before.db_id, whole)!
      : records.insert(database, { ...whole, report: null, user: user.uid, created_at: now });
    if (sends) charge(services, database, stored, user.uid);
    return toAnalysis(services, call, stored);
  });
}

/** Keeps the status and scores of applicants who were analyzed, unless the user asks for a new analysis. */
function suitorsOf(sent: readonly CfAnalysisSuitor[], before: readonly StoredSuitor[]): StoredSuitor[] {
  // Applicants marked "DELETE" are left out of the new list, and that is how they are removed.
  return sent
    .filter((suitor) => suitor.action !== 'DELETE')
    .map(({ action: _, document_valid: _valid, ...suitor }) => {
      if (!suitor.suitor) refuseField('suitors.suitor');
      // Made a string, because applicants are matched by strict equality with the stored id.
      const contact_id = String(suitor.contact_id ?? suitor.suitor.contact_id ?? suitor.suitor.db_id);
      const known = before.find((one) => one.contact_id === contact_id);
      // A stored "analyzed" survives a plain save. If "reanalyze" is sent, that status is stored
      // instead, and the applicant is charged again.
      const status =
        known?.status === 'analyzed' && suitor.status !== 'reanalyze' ? 'analyzed' : (suitor.status ?? 'for_analysis');
      // A new applicant sent as "analyzed" becomes "for_analysis" and so is charged. Scores come
      // from the stored applicant, not from the request.
      return {
        ...suitor,
        contact_id,
        status: !known && status === 'analyzed' ? 'for_analysis' : status,
        score_fc: known?.score_fc ?? null,
        score_serasa: known?.score_serasa ?? null,
      };
    });
}

/** Refuses analyses that the provider wouldn't accept. */
function requireSendable(
  services: Services,
  database: string,
  { property, suitors, lease_value }: Pick<StoredAnalysis, 'property' | 'suitors' | 'lease_value'>,
): void {
  // A link to a property that no longer exists is refused like a missing one.
  const home = property && propertyRecords(services).get(database, property.db_id);
  if (!home) refuse(400, 'homeMissing');
  if (!suitors.length) refuse(400, 'applicantMissing');
  // Written as a negation so that NaN is refused too.
  if (!(lease_value > 0)) refuse(400, 'rentMissing');
  if (!home.owners.length) refuse(400, 'landlordMissing');
  if (!home.zipcode) refuse(400, `${providerRefusals.zipcodeUnknown}: O campo é obrigatório`);
  for (const suitor of suitors) {
    // The contact's own tax number goes before the one sent with the applicant, which only fills
    // in when the contact has none.
    const { values = {} } = contactRecords(services).get(database, suitor.contact_id) ?? {};
    const [cpf, cnpj] = [
      String(values['cpf'] ?? suitor.suitor.cpf ?? ''),
      String(values['cnpj'] ?? suitor.suitor.cnpj ?? ''),
    ];
    if (suitor.contact_type === 'organization' ? !isCnpj(cnpj) : !isCpf(cpf))
      refuse(400, suitor.contact_type === 'organization' ? 'cnpjInvalid' : 'cpfInvalid');
  }
}

/** Books the fee for the applicants that haven't been analyzed. */
function charge(services: Services, database: string, analysis: StoredAnalysis, by: string): void {
  const { db_id, name, suitors } = analysis;
  const value = chargeable(suitors);
  // Nothing is booked if all applicants are analyzed already or there is no usual account. The
  // sending is still told to the history below.
  if (value && usualAccount(services, database))
    bookTransaction(services, database, {
      transaction_type: 'expense',
      value,
      description: `${sayFor(services, database)('Análise de crédito')}: ${name}`,
      source: { type: 'CFAnalysis', id: String(db_id) },
      created_by: by,
    });
  tellAnalysis(services, database, analysis, 'analysis_sent', by);
}

/**
 * Writes one history entry that is linked to each applicant and, if present, to the lease and the
 * deal. Without "by" or "at" those fields are left out.
 */
export function tellAnalysis(
  services: Services,
  database: string,
  analysis: StoredAnalysis,
  title: string,
  by?: string,
  at?: string,
): void {
  const of: HistoryEntry['of'] = analysis.suitors.map(({ contact_id, contact_type }) => [contact_type, contact_id]);
  if (analysis.lease) of.push(['lease', analysis.lease.db_id]);
  if (analysis.deal) of.push(['deal', analysis.deal.deal_key]);
  const details = { analysis_id: String(analysis.db_id), analysis_name: analysis.name, title };
  tellHistory(services, database, { of, type: 'analysis', details, ...(by && { by }), ...(at && { at }) });
}

/** Notifies users when a report arrives, without waiting for them to open the list. */
export function finishAllAnalyses(services: Services): void {
  for (const { id: database } of services.documents.find('parameters')) finishAnalyses(services, database);
}

/** Stores the provider's answers that have arrived. Call it before reading analyses. */
function finishAnalyses(services: Services, database: string): void {
  // The indexed sending time is filled only while an analysis waits, and the lower bound skips the
  // blank ones. ISO times sort as text: at 12:01:01 the limit is 12:00:01, so an analysis sent at
  // 12:00:00 is due.
  const due = analysisRecords(services).all(database, {
    sent_at: { from: '1', to: new Date(Date.now() - ANSWER_DELAY).toISOString() },
  });
  // Finishing changes the status, which takes the analysis out of this query, so the next call
  // doesn't announce it again.
  services.db.forEach(due, (waiting) => {
    const analysis = finish(services, database, waiting);
    tellAnalysis(services, database, analysis, 'analysis_done');
    const link = { type: 'CFAnalysis', db_id: analysis.db_id };
    notify(services, database, analysis.user, {
      type: 'system',
      action: 'open_analysis',
      title: 'analysis_done',
      description: escapeHtml(analysis.name),
      link,
    });
  });
}

/** Stores the provider's report. */
export function finish(services: Services, database: string, analysis: StoredAnalysis): StoredAnalysis {
  const { suitors, seem, recommendation, document } = analyse(analysis);
  // The size is rounded up: 1025 bytes are shown as 2 KB.
  const file = {
    name: `Parecer ${analysis.code}.pdf`,
    size: `${Math.ceil(document.length / 1024)} KB`,
    url: services.files.put(`analyses/${crypto.randomUUID()}`, 'application/pdf', document),
    file_type: 'application/pdf',
  };
  // Replaces the applicants with the scored ones, whose status "analyzed" makes them free of
  // charge when the analysis is sent again.
  return analysisRecords(services).update(database, analysis.db_id, {
    status: 'analysis_done',
    suitors,
    report: { seem, recommendation, file, simulated: true },
  })!;
}
