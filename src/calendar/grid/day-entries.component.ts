/*
 * Draws a button for each entry in the order received, or a translated text when there are none. A
 * click goes out through `opened`, and the parent decides what to do with the entry. An entry
 * without a key stays visible, but its button is disabled.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type CalendarEntry, hourOf } from '../calendar-entry';

/** The list of a day's entries. */
@Component({
  selector: 'day-entries',
  imports: [TranslatePipe],
  template: `
    @for (entry of entries(); track $index) {
      <button
        type="button"
        class="schedule-item"
        [id]="entry.key"
        [class]="'entry-' + entry.kind"
        [class.entry-settled]="entry.settled"
        [disabled]="!entry.key"
        (click)="opened.emit(entry)"
      >
        {{ hourOf(entry) }} <b>{{ entry.title }}</b>
      </button>
    } @empty {
      <p>{{ 'without_events' | translate }}</p>
    }
  `,
  styleUrl: './entry-colors.css',
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: 4px;
    }
    button {
      block-size: calc(var(--button) - 4px);
      padding: 0 8px;
      border-inline-start: 3px solid var(--entry-edge, currentcolor);
      border-radius: 4px;
      background: var(--entry-ground, var(--chip));
      color: var(--entry-ink, var(--brand));
      overflow: hidden;
      font-size: 0.93em;
      text-align: start;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    b {
      font-weight: 550;
    }
    p {
      margin: 0;
      color: var(--ink-second);
      text-align: center;
    }
  `,
})
export class DayEntriesComponent {
  /**
   * Shown as they come, neither sorted nor filtered here. Rows are tracked by position, so entries
   * with missing or equal keys cause no clash.
   */
  readonly entries = input.required<readonly CalendarEntry[]>();
  readonly opened = output<CalendarEntry>();
  /**
   * A template reaches only members of its class, so the imported function needs a field.
   */
  protected readonly hourOf = hourOf;
}
