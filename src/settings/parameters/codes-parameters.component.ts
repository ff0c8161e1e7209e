/*
 * Shows switches for automatic codes and for two options of the agency, and saves without a save
 * button. `change` updates `shown` at once and appends a write to the chain in `#writes`. There,
 * `store` of the base class reads the latest parameters, applies the same change to them and sends
 * the result. Afterwards the changed groups in `shown` take the confirmed value, which turns a
 * failed switch back.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { ParametersEditor } from './parameters-editor';

/** Records whose forms let users type a code. Others always get one from the server. */
const TYPABLE = ['lease', 'property'];

/**
 * Which records get their codes from the server, and two switches for the whole agency. Each change is saved at once.
 */
@Component({
  selector: 'codes-parameters',
  imports: [FormFrameComponent, FormSectionComponent, ReadingNoteComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    <form-frame [title]="'codes_and_others' | translate" [readOnly]="true">
      @if (stored()) {
        <form>
          @if (codes().length) {
            <form-section heading="codes">
              @for (code of codes(); track code.code_type) {
                @let kind = code.code_type | translate;
                <div role="group" [attr.aria-label]="kind">
                  <h3>{{ kind }}</h3>
                  <switch-field
                    name="auto-generate"
                    [label]="'automatic' | translate"
                    [description]="
                      (code.fixed ? 'codes_always' : code.auto_generate ? 'codes_counted' : 'codes_typed') | translate
                    "
                    [disabled]="code.fixed"
                    [checked]="code.auto_generate"
                    (checkedChange)="updateCodes(code.code_type, $event)"
                  />
                </div>
              }
            </form-section>
          }
          <form-section heading="others">
            <switch-field
              [label]="'block_duplicate_title' | translate"
              [description]="'block_duplicate_contacts_info_text' | translate"
              [checked]="!!shown().block_duplicate_contacts"
              (checkedChange)="set({ block_duplicate_contacts: $event })"
            />
            <switch-field
              [label]="'save_calendar_when_send_whatsapp' | translate"
              [checked]="shown().save_calendar_when_send_whatsapp !== false"
              (checkedChange)="set({ save_calendar_when_send_whatsapp: $event })"
            />
          </form-section>
        </form>
      } @else {
        <reading-note [failure]="read.error() ? 'parameters_error_get' : ''" (again)="read.reload()" />
      }
    </form-frame>
  `,
  styleUrl: '../inputs/field-grid.css',
  styles: 'h3 { margin: 4px 0; color: var(--ink-second); font-size: 13px }',
})
export class CodesParametersComponent extends ParametersEditor {
  /**
   * Decides through `hasProperties` whether the list of codes has a row for properties.
   */
  readonly accountType = input('');

  /**
   * What the switches display: the stored parameters with the changes that are still on their way.
   * A new value of `stored()` replaces all of it.
   */
  protected readonly shown = linkedSignal(() => this.stored() ?? {});
  /** The state that the server has confirmed. */
  #saved: AgencyParameters = {};
  /**
   * The end of the queue of writes. Without the queue, a second quick change would reach `store`
   * while `showLoading` is still set, and `store` would return undefined without saving it.
   */
  #writes: Promise<unknown> = Promise.resolve();

  /** Properties come last. Agencies with properties can always set how their codes are created. */
  protected readonly codes = computed(() => {
    const { codes = [] } = this.shown();
    const property = codes.find(({ code_type }) => code_type === 'property');
    const others = codes.filter((code) => code !== property);
    // Without a stored entry for properties, a row that is switched off stands in for it. Accounts
    // without properties get no such row, even if an entry is stored.
    const last = !hasProperties(this.accountType())
      ? []
      : [property ?? { code_type: 'property', auto_generate: false }];
    // `fixed` locks the switch: it is false for "lease" and "property" and true for other types,
    // whatever their `auto_generate` says.
    return [...others, ...last].map((code) => ({ ...code, fixed: !TYPABLE.includes(code.code_type) }));
  });

  constructor() {
    super();
    // Close only after the last change was saved, because the opener reads the parameters again.
    this.screen.mayClose = () => this.#writes.then(() => true);
  }

  protected updateCodes(code_type: string, auto_generate: boolean): void {
    // This function runs twice, first on the displayed parameters and then on the latest stored
    // ones. The two lists can differ, so the place is looked up in the list at hand.
    this.change(({ codes = [] }) => {
      const place = codes.findIndex((code) => code.code_type === code_type);
      // With lease and property stored, a change to property replaces the entry at place 1. A type
      // that isn't there yet gets place 2, where nothing is removed, and is appended. `toSpliced`
      // returns a new array, which the comparison in `change` relies on.
      return { codes: codes.toSpliced(place < 0 ? codes.length : place, 1, { code_type, auto_generate }) };
    });
  }

  protected set(groups: AgencyParameters): void {
    this.change(() => groups);
  }

  /** Sends changes one by one, and undoes a failed one. */
  protected change(switched: (parameters: AgencyParameters) => AgencyParameters): void {
    // These groups serve the display and the comparison below. What is sent is worked out again
    // from the server's latest state.
    const groups = switched(this.shown());
    this.shown.update((shown) => ({ ...shown, ...groups }));
    this.#writes = this.#writes.then(async () => {
      const saved = await this.store(switched);
      // The failure is read here, before the next write in the queue clears it.
      if (saved) this.#saved = saved;
      else this.notices.error(this.failure());
      // The last successful save wins over what was read at first. If a switch was stored as off
      // and turning it on fails, the agreed value is still off, so the switch goes back.
      const agreed: AgencyParameters = { ...this.stored(), ...this.#saved };
      const keys = Object.keys(groups) as (keyof AgencyParameters)[];
      // Don't undo a switch that was changed again since.
      const settled = keys.filter((key) => this.shown()[key] === groups[key]).map((key) => [key, agreed[key]]);
      // `codes` is compared as one array. A later change to any code makes a new array, so the
      // older write then leaves the whole list alone.
      this.shown.update((shown) => ({ ...shown, ...Object.fromEntries(settled) }));
    });
  }
}
