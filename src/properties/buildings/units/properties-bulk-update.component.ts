/*
 * Sends one update per unit as soon as it is shown, and moves a progress bar as the requests end.
 * Each request goes through the same wrapper, which turns an error into a text and counts the unit
 * as done. When all outcomes are in, the screen closes with a map of the failures, which is empty
 * when every unit was saved.
 */
import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, finalize, type Observable, throwError } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import type { RequestError } from '#core/requests/request-error';
import { LoadBarComponent } from '#widgets/display/load-bar.component';
import { runEach } from '#widgets/lists/run-each';
import { HomeHolders } from '../../inputs/home-holders.service';
import type { Property } from '../../property';
import { PropertiesService } from '../../properties.service';

/** Saves all units at once, and closes with the reasons of those that failed, by their keys. */
@Component({
  selector: 'properties-bulk-update',
  imports: [LoadBarComponent, TranslatePipe],
  template: `
    <i class="icon" aria-hidden="true">home</i>
    <h2>{{ 'property_unities_save_loading' | translate }}</h2>
    <load-bar
      [attr.aria-label]="'property_unities_save_loading' | translate"
      [progress]="floor((countPropertiesUpdated() / properties().length) * 100)"
    />
    {{ countPropertiesUpdated() }} / {{ properties().length }}
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      padding: 24px;
      font-variant-numeric: tabular-nums;
      text-align: center;
    }
    .icon {
      justify-self: center;
      color: var(--brand-second);
      font-size: 40px;
    }
    h2 {
      margin: 0;
      font-size: 17px;
    }
  `,
})
export class PropertiesBulkUpdateComponent implements OnInit {
  readonly properties = input.required<readonly Partial<Property>[]>();
  readonly screen = inject<Screen<ReadonlyMap<string, string>>>(Screen);

  readonly #properties = inject(PropertiesService);
  readonly #holders = inject(HomeHolders);
  readonly #notices = inject(NoticeService);
  /**
   * Templates reach only members of the component, so Math.floor needs one. With 1 of 3 units done
   * the bar gets 33.
   */
  protected readonly floor = Math.floor;
  protected readonly countPropertiesUpdated = signal(0);

  ngOnInit(): void {
    // Set before the first request starts, so that mayClose answers false during the whole saving.
    this.screen.mayClose = () => false;
    void this.#updateProperties();
  }

  async #updateProperties(): Promise<void> {
    // The error is replaced by a text, which becomes the unit's reason in the result. Because
    // finalize runs after success and failure alike, the count reaches the total even when some
    // units fail.
    const save = (unit: Partial<Property>): Observable<unknown> =>
      this.#properties.updateProperty(unit).pipe(
        catchError((error: RequestError) => {
          this.#notices.error('update_error');
          return throwError(() => this.#holders.tell(error) ?? 'update_error');
        }),
        finalize(() => this.countPropertiesUpdated.update((done) => done + 1)),
      );
    const outcomes = await runEach(this.properties(), save, false, this.properties().length);
    // Units without an error are left out, so the size of the map is the number of failures.
    this.screen.close(new Map(outcomes.flatMap(({ item, error }) => (error ? [[item.db_id!, error]] : []))));
  }
}
