/*
 * Builds the heading of a property from its record and lets a unit lead to its building. When the
 * action reports a building, it is kept in local state and merged into the unit, so the link works
 * before the record is read again. The merged unit decides whether the link is shown and is also
 * what the action receives. The badges and the headline depend on the record alone.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Property } from '../../property';
import type { SavedProperty } from '../../properties-server.service';
import { PropertyActions } from '../property-actions.service';
import { stateOf } from '../../buildings/sales-mirror';
import { UnitStatusComponent } from '../../buildings/unit-status.component';
import { markOf } from './property-facts';

/** A property's type, codes and state, with a link from a unit to its building. */
@Component({
  selector: 'property-label',
  imports: [TranslatePipe, UnitStatusComponent],
  template: `
    @let record = property();
    <div>
      <h2>
        {{ headline() }}
        @if (leadsToBuilding()) {
          @let name = 'property_open_building' | translate;
          <button type="button" class="icon-button" [title]="name" [attr.aria-label]="name" (click)="openBuilding()">
            <i class="icon" aria-hidden="true">open_in_new</i>
          </button>
        }
      </h2>
      <p>
        @if (record.member_register_code; as code) {
          <span>{{ 'advertise_code' | translate }} {{ code }}</span>
          @if (record.site_url_member) {
            <span>{{ 'portal_code' | translate }} {{ record.code }}</span>
          }
        } @else {
          @if (record.address_complement) {
            <span>{{ record.address_complement }}</span>
          }
          <span>Cód: {{ record.code }}</span>
          @if (record.alternative_code) {
            <span>{{ 'alternative_code' | translate }}: {{ record.alternative_code }}</span>
          }
        }
      </p>
    </div>
    <ul>
      <li><unit-status [status]="stateOf(record)" /></li>
      @for (badge of badges(); track badge) {
        <li class="badge" [class]="badge">{{ badge | translate }}</li>
      }
    </ul>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      justify-content: space-between;
      gap: 8px 16px;
    }
    h2 {
      margin: 0;
      font-size: 22px;
    }
    button {
      margin-block: -8px;
      vertical-align: middle;
    }
    p {
      margin: 2px 0 0;
      color: var(--ink-second);
    }
    span + span::before {
      content: ' · ';
    }
    ul {
      display: flex;
      flex-wrap: wrap;
      gap: 6px;
      margin: 2px 0 0;
      padding: 0;
      list-style: none;
    }
    .badge {
      padding: 2px 10px;
      border-radius: 12px;
      background: var(--chip);
      color: var(--brand);
      font-size: 12px;
      font-weight: 600;
      line-height: 20px;
    }
    .high_standard {
      background: color-mix(in srgb, var(--chart-4) 20%, var(--card));
      color: color-mix(in srgb, var(--chart-4) 55%, #000);
    }
  `,
})
export class PropertyLabelComponent {
  readonly property = input.required<Property>();
  /**
   * Matters only for a unit with a building name but no building record: it then hides the link,
   * as a press could create a building. An existing building stays linked.
   */
  readonly readonly = input(false);

  readonly #actions = inject(PropertyActions);
  /**
   * Templates reach only members of their class, so the imported function is exposed as a field.
   */
  protected readonly stateOf = stateOf;

  /**
   * A building leads with its name, a unit with its type: 'Solar' and 'Apartment' give "Solar -
   * Apartment" for the building and "Apartment - Solar" for a unit in it. Empty parts are removed
   * before joining, so no dash is left over.
   */
  protected readonly headline = computed(() => {
    const { building, building_name, property_type } = this.property();
    return (building ? [building_name, property_type] : [property_type, building_name]).filter(Boolean).join(' - ');
  });
  /** The building that was made from this unit, until the unit is read again with its building. */
  readonly #made = linkedSignal<Property, SavedProperty | undefined>({
    source: this.property,
    // Runs for each new record. The kept building is dropped when the record brings its own
    // building_id, or when another property is shown, which would otherwise inherit the wrong
    // building. On the first run there is no earlier state, so the ids differ and the result is
    // undefined. Only a re-read of the same unit, still without a building, keeps the value.
    computation: (now, before) => (now.building_id || now.db_id !== before?.source.db_id ? undefined : before.value),
  });
  /**
   * Readers use this merged view instead of the raw record. The key is converted because
   * building_id is numeric, and the copy leaves the input object untouched.
   */
  readonly #unit = computed(() => {
    const [unit, made] = [this.property(), this.#made()];
    return made ? { ...unit, building_id: Number(made.db_id), building_code: made.code } : unit;
  });
  /** Whether to link the building. To create one without a record needs write access. */
  protected readonly leadsToBuilding = computed(() => {
    const { building, building_name, building_id } = this.#unit();
    // A building never links to itself, and a unit without a building name has nothing to open.
    // With a name, either an existing record or write access is enough.
    return !building && !!building_name && (!!building_id || !this.readonly());
  });
  /**
   * Each entry is at once a translation key and a CSS class, so 'high_standard' gets its own
   * colors. An inactive property shows no badges, and an empty stage is filtered out rather than
   * drawn as an empty chip.
   */
  protected readonly badges = computed(() => {
    const { active, stage } = this.property();
    const highStandard = markOf(this.property(), 'high_standard')?.value ? 'high_standard' : '';
    return active ? [highStandard, stage].filter(Boolean) : [];
  });

  protected openBuilding(): void {
    // Passes the merged unit, so after a building was made, the next press carries its id. The
    // callback stores the building, which updates the link at once.
    void this.#actions.openBuilding(this.#unit(), (building) => this.#made.set(building));
  }
}
