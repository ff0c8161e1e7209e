/*
 * Shows a row of radio buttons for each kind of room, to set the least number a property must
 * have. It keeps no choice of its own: the selected button is derived from the bound search, and a
 * click writes a new search back. The type parameter lets a host bind its own type of search, as
 * long as its `fields` can hold these numbers.
 */
import { Component, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * These are the keys in `fields` and, with an "s" added, the translation keys: `suite` is labeled
 * with `suites`.
 */
const ROOMS = ['bedroom', 'suite', 'garage', 'bathroom'] as const;
type Room = (typeof ROOMS)[number];

/**
 * Counts the instances, so that their radio groups differ, as in `rooms-0-suite` and
 * `rooms-1-suite`. With a shared name, the browser would treat both rows as one group and a choice
 * in one would clear the other.
 */
let nextId = 0;

/** The minimum number of rooms and parking spaces, in the `fields` of a search: `[(search)]`. */
@Component({
  selector: 'property-accommodations',
  imports: [TranslatePipe],
  template: `
    @for (room of rooms(); track room) {
      <div role="radiogroup" [attr.aria-label]="room + 's' | translate">
        <span aria-hidden="true">{{ room + 's' | translate }}</span>
        @for (least of choices; track least) {
          @let chosen = least === (search().fields?.[room] ?? 0);
          <label class="touch-area" [class.selected]="chosen">
            <input
              type="radio"
              class="visually-hidden"
              [name]="id + room"
              [checked]="chosen"
              (change)="choose(room, least)"
            />
            {{ least ? least + '+' : ('filter-all' | translate) }}
          </label>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
    }
    div {
      display: grid;
      grid-template-columns: auto repeat(5, minmax(0, var(--button)));
      gap: 6px;
    }
    span {
      grid-column: 1 / -1;
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
    label {
      position: relative;
      display: grid;
      place-items: center;
      block-size: var(--button);
      border: 1px solid var(--line);
      border-radius: calc(var(--button) / 2);
      cursor: pointer;
    }
    label:first-of-type {
      padding-inline: 12px;
    }
    label:hover {
      background: var(--field);
    }
    label.selected {
      border-color: var(--brand);
      background: var(--brand);
      color: var(--on-brand);
    }
    label:has(:focus-visible) {
      outline: 2px solid var(--brand-second);
      outline-offset: 2px;
    }
  `,
})
export class PropertyAccommodationsComponent<Search extends { fields?: Partial<Record<Room, number | null>> }> {
  readonly search = model.required<Search>();
  readonly rooms = input<readonly Room[]>(ROOMS);

  protected readonly id = `rooms-${nextId++}-`;
  /**
   * 0 means no minimum. It has the text for "all" and is also selected when the field is missing
   * or null; the others read "1+" to "5+". The grid has one column for the first and five for the
   * rest, so another number of choices needs other styles.
   */
  protected readonly choices = [0, 1, 2, 3, 4, 5];

  protected choose(room: Room, least: number): void {
    // Copies both levels, which keeps the other fields and gives the model a new object to report.
    // Choosing "all" stores 0 and doesn't remove the field.
    this.search.update((search) => ({ ...search, fields: { ...search.fields, [room]: least } }));
  }
}
