/*
 * Sets up the HTTP routes for timeline entries and calls the registration functions of the
 * neighbouring modules for user logs and revisions. The handlers leave listing, writing, changing
 * and deleting to functions in sibling files. They look up the entry, check the body or the read
 * access, and shape the response. The routes that take an id share one lookup, so an unknown id
 * ends in a 404 before anything else is checked.
 */
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { LocalArea } from '#local/services';
import type { TimelineNote } from '#timeline/timeline-note';
import { historyRecords, type StoredEntry } from './history.ts';
import { changeNote, deleteNote, mayChangeNote, writeNote } from './notes.ts';
import { registerContactRevisions } from './revised-contacts.ts';
import { registerDealRevisions } from './revised-deals.ts';
import { registerParameterRevisions } from './revised-parameters.ts';
import { registerPropertyRevisions } from './revised-properties.ts';
import { registerRevisions } from './revision-lists.ts';
import { readTimeline } from './timeline-lists.ts';
import { parentOf } from './timeline-parents.ts';
import { TimelineView } from './timeline-view.ts';
import { registerUserLogs } from './user-logs.ts';

export const timeline: LocalArea = {
  register(services) {
    const { api } = services;
    const records = historyRecords(services);
    registerUserLogs(services);
    registerRevisions(services);
    registerContactRevisions(services);
    registerPropertyRevisions(services);
    registerDealRevisions(services);
    registerParameterRevisions(services);

    api.get('/timeline', {}, (call) => readTimeline(services, call));
    const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredEntry =>
      records.get(database, params['id']!) ?? refuse(404, 'Not found');
    api.get('/timeline/:id', {}, (call) => {
      const entry = found(call);
      // An entry can belong to several places, each written as "kind:id", so "deal:7" gives kind
      // "deal" and id "7". Read access to the parent of one place is enough. An entry without
      // places is refused, because `some` is false for an empty list.
      const seen = entry.of.some((place) => {
        const [kind = '', id = ''] = place.split(':');
        return allows(parentOf(services, call, kind, id)?.level, 'read');
      });
      if (!seen) refuse(403, 'notPermitted');
      return { ...new TimelineView(services, call).item(entry), editable: mayChangeNote(services, call, entry) };
    });
    api.post<{ timeline?: TimelineNote }>('/timeline', {}, (call) => {
      // The body is checked while the arguments are evaluated, so `writeNote` doesn't run without
      // a note.
      const { entry, untold } = writeNote(services, call, call.body.timeline ?? refuse(400, 'Invalid request'));
      return { db_id: entry.db_id, code: entry.code, untold };
    });
    api.post<{ timeline?: TimelineNote }>('/timeline/:id', {}, (call) => {
      const entry = found(call);
      const untold = changeNote(services, call, entry, call.body.timeline ?? refuse(400, 'Invalid request'));
      return { db_id: entry.db_id, code: entry.code, untold };
    });
    api.delete('/timeline/:id', {}, (call) => {
      deleteNote(services, call, found(call));
      return {};
    });
  },
};
