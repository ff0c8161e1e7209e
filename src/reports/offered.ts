import { computed, inject, type Signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, type Observable, of } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';

/** The choices of a field, read when `isWanted` first holds. A failure shows a notice and leaves the list empty. */
export function offered<T>(isWanted: () => boolean, read: () => Observable<T[]>): Signal<T[]> {
  const notices = inject(NoticeService);
  const wanted = computed(isWanted);
  const list = rxResource({
    params: () => wanted() || undefined,
    stream: () =>
      read().pipe(
        catchError(() => {
          notices.error('report_choices_error');
          return of([]);
        }),
      ),
  });
  return computed(() => (list.hasValue() ? list.value() : []));
}
