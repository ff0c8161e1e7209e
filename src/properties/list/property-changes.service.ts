import { inject, Injectable } from '@angular/core';
import { debounceTime, filter, merge, type Observable, skip, Subject } from 'rxjs';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { SyncService } from '#core/offline/sync.service';
import type { Property } from '../property';

/** Debounce: lists read once after several changes. */
const PAUSE = 50;

/** Tells open lists and pages below the present one that properties have changed. */
@Injectable({ providedIn: 'root' })
export class PropertyChanges {
  readonly #sync = inject(SyncService);
  readonly #told = new Subject<unknown>();
  /** Properties that the user has deleted in a list. A page that shows one of them closes it. */
  readonly deletedInList = new Subject<readonly Property[]>();
  /** Emits what was passed to `tell`. */
  readonly changes: Observable<unknown> = merge(
    this.#told,
    this.#sync.uploaded.pipe(filter(({ kind }) => kind === 'property')),
    this.#sync.refused,
    inject(ConnectionStatusService).isConnected().pipe(skip(1)),
  ).pipe(debounceTime(PAUSE));

  /** `shownBy` is the opened property that already shows the change. */
  tell(shownBy?: object): void {
    this.#told.next(shownBy);
  }
}
