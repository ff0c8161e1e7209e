import { inject, Injectable } from '@angular/core';
import { catchError, filter, from, type Observable, of, switchMap, tap, throwError } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { NoticeService } from '#core/notices/notice.service';
import { answerInTime } from '#core/offline/answer-in-time';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import type { UploadReply } from '#core/offline/settle-upload';
import { SyncService } from '#core/offline/sync.service';
import { whileConnected } from '#core/offline/while-connected';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { failWith, RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import { toItem, withDeviceNotes } from './device-notes';
import { TimelineDevice } from './timeline-device.service';
import type { Timeline, TimelineItem } from './timeline-item';
import type { NoteChanges, TimelineNote } from './timeline-note';

/** The error for a new note whose record was deleted in the meantime. */
export const PARENT_GONE = 'note_record_gone';
const NOTHING: Timeline = { timeline_items: { future: [], history: [] }, cursor: '' };

type SavedNote = Pick<UploadReply, 'untold'>;

/**
 * The histories of the agency's records. The installed app stores notes on the device, shows them at once and uploads
 * them later. Requests fail with a translation key.
 */
@Injectable({ providedIn: 'root' })
export class TimelineService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #device = inject(TimelineDevice);
  readonly #platform = inject(PlatformService);
  readonly #sync = inject(SyncService);
  readonly #stores = inject(DeviceDatabases);
  readonly #notices = inject(NoticeService);
  /** The pages that the installed app has read, for use without a connection. */
  readonly #known = new Map<string, Timeline>();

  constructor() {
    this.#sync.uploaded
      .pipe(filter(({ kind }) => kind === 'timeline'))
      .subscribe(({ reply }) => this.#tellUntold(reply));
  }

  /** A page of a record's history, or of the part for one of its deals. The first page includes planned activities. */
  getTimeline(parentId: string, parentType: string, filter: string, cursor = '', dealId = ''): Observable<Timeline> {
    const query = toQueryText({
      parent_id: parentId,
      parent_type: parentType,
      filter,
      ...(cursor && { cursor }),
      ...(dealId && { deal_id: dealId }),
    });
    const page = this.#requests.read<Timeline>(`${this.#api.apiUrl()}/timeline`, query);
    if (!this.#platform.isInstalledApp) return page.pipe(failWith('timeline_get_error'));
    // The record isn't uploaded yet, so the server has no history of it.
    if (!isStored(parentId)) return of(NOTHING);
    const key = `${JSON.stringify(this.#stores.owner())} ${query}`;
    const reply = this.#known.has(key) ? page.pipe(answerInTime()) : page;
    const hasNotes = !cursor && ['all', 'note'].includes(filter);
    const withNotes = (timeline: Timeline): Observable<Timeline> =>
      hasNotes ? from(this.#withDevice(timeline, parentId, dealId)) : of(timeline);
    return whileConnected(
      this.#platform,
      () =>
        reply.pipe(
          switchMap(withNotes),
          tap((timeline) => this.#known.set(key, timeline)),
        ),
      () => {
        const known = this.#known.get(key);
        return withNotes(known ?? NOTHING).pipe(
          tap(({ timeline_items }) => {
            if (!known && !timeline_items.history.length) throw new Error('This history has never been read.');
          }),
        );
      },
    ).pipe(failWith('timeline_get_error'));
  }

  /** Reads a whole entry. */
  getTimelineItem(dbKey: string): Observable<TimelineItem> {
    const stored = this.#platform.isInstalledApp ? from(this.#device.get(dbKey)) : of(undefined);
    return stored.pipe(
      switchMap((note) => (note ? of(toItem(note)) : this.#requests.read<TimelineItem>(this.#one(dbKey)))),
      failWith('note_get_error'),
    );
  }

  insertNote(note: TimelineNote): Observable<unknown> {
    // The record isn't uploaded yet, so the server couldn't assign the note.
    if (!isStored(note.parent_id)) return throwError(() => 'contact_not_sync');
    if (this.#platform.isInstalledApp) return this.#write(this.#device.insert(note), 'note_insert_error');
    return this.#requests
      .new_post<SavedNote>(`${this.#api.apiUrl()}/timeline`, JSON.stringify({ timeline: note }))
      .pipe(
        tap(this.#tellUntold),
        catchError((error: unknown) =>
          throwError(() => (RequestError.from(error).status === 404 ? PARENT_GONE : 'note_insert_error')),
        ),
      );
  }

  updateNote(item: TimelineItem<TimelineNote>, changes: NoteChanges): Observable<unknown> {
    if (this.#platform.isInstalledApp) return this.#write(this.#device.update(item, changes), 'note_update_error');
    return this.#requests
      .new_post<SavedNote>(this.#one(item.db_id), JSON.stringify({ timeline: changes }))
      .pipe(tap(this.#tellUntold), failWith('note_update_error'));
  }

  /** Only notes can be deleted. Other entries follow from changes of records. */
  deleteTimelineItem(dbId: string, _type: string, item: TimelineItem): Observable<unknown> {
    if (this.#platform.isInstalledApp)
      return this.#write(
        this.#device.delete({ ...item, db_id: dbId }, item.details as unknown as TimelineNote),
        'note_delete_error',
      );
    return this.#requests.new_delete(this.#one(dbId)).pipe(failWith('note_delete_error'));
  }

  readonly #tellUntold = ({ untold = [] }: SavedNote): void => {
    if (untold.length)
      this.#notices.show('note_mention_untold', { params: { names: untold.join(', ') }, duration: 6000 });
  };

  async #withDevice({ timeline_items, cursor }: Timeline, parentId: string, dealId: string): Promise<Timeline> {
    const notes = await this.#device.notesOf(parentId, dealId).catch(() => []);
    return {
      timeline_items: { ...timeline_items, history: withDeviceNotes(timeline_items.history, notes, Date.now()) },
      cursor,
    };
  }

  #write(written: Promise<unknown>, failure: string): Observable<unknown> {
    return from(written).pipe(
      tap(() => this.#sync.dataSync()),
      failWith(failure),
    );
  }

  #one(id: string): string {
    return `${this.#api.apiUrl()}/timeline/${encodeURIComponent(id)}`;
  }
}

/** False for records that this device hasn't uploaded yet. */
const isStored = (parentId: string): boolean => !!parentId && parentId !== '0';
