/*
 * Shows the fields of one stage and binds most of them directly to the form of the group, so
 * typing changes the draft there. The position is the exception: it is held locally and sent to
 * the parent as a request, because moving one stage renumbers others. Deleting and restoring are
 * also only requested, and the look follows from whether the stage in the draft is still live.
 */
import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { type DraftStage, isLive } from './stage-rules';

/** A stage in the form of its group. */
@Component({
  selector: 'stage-editor',
  imports: [FormField, InputFieldComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    @let own = fields();
    <h3>{{ stage().name || ('deal_new_pipeline' | translate) }}</h3>
    <input-field [label]="'pipeline_name' | translate" [formField]="own.name" />
    <div class="pair">
      <input-field
        mask="days"
        [label]="'position' | translate"
        [(value)]="position"
        (blur)="place()"
        (keydown.enter)="place()"
      />
      <input-field
        mask="days"
        [label]="'pipeline_stagnant_after' | translate"
        [title]="'pipeline_stagnant_after_hint' | translate"
        [formField]="own.stagnant_after"
      />
    </div>
    <div>
      <switch-field [label]="'deal_radar_enabled' | translate" [formField]="own.radar_enabled" />
      <switch-field [label]="'deal_network_sync' | translate" [formField]="own.network_sync" />
      <switch-field
        [label]="'deal_digital_real_estate_lease_create' | translate"
        [formField]="own.digital_real_estate_allow_lease_create"
      />
      <switch-field [label]="'deal_not_expires_reserves' | translate" [formField]="own.not_expires_reserves" />
    </div>
    @if (isLive()) {
      <button type="button" class="text-link delete" (click)="deleted.emit($event)">
        <i class="icon" aria-hidden="true">delete</i>{{ 'deal_exclude_pipeline' | translate }}
      </button>
    } @else {
      <button type="button" class="button" (click)="restored.emit()">
        <i class="icon" aria-hidden="true">undo</i>{{ 'restore' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      align-content: start;
      gap: 8px;
      block-size: 100%;
      padding: 12px;
    }
    :host(.marked) {
      background: var(--danger-ground);
    }
    :host(.marked) h3 {
      text-decoration: line-through;
    }
    h3 {
      margin: 0 0 4px;
      overflow: hidden;
      font-size: 1em;
      line-height: 20px;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .pair {
      display: grid;
      grid-template-columns: minmax(0, 2fr) minmax(0, 3fr);
      gap: 8px;
    }
    .delete {
      display: flex;
      align-items: center;
      justify-self: start;
      gap: 6px;
      min-block-size: calc(var(--button) - 8px);
      color: var(--danger);
    }
    @media (min-width: 1024px) {
      h3 {
        padding-inline-start: 32px;
      }
    }
  `,
  host: { '[class.marked]': '!isLive()' },
})
export class StageEditorComponent {
  /**
   * The part of the group's form that belongs to this stage. The parent owns the values, and this
   * component keeps no copy of them except the typed position.
   */
  readonly fields = input.required<FieldTree<DraftStage>>();
  /**
   * The wanted position, counted from 1 and not limited to the number of stages. The parent has to
   * deal with values such as 0 or 99.
   */
  readonly placed = output<number>();
  /**
   * Carries the click, which the parent needs to open its popover.
   */
  readonly deleted = output<Event>();
  readonly restored = output();

  /**
   * The first call reads the input, the second gets the state of the field, and value() reads the
   * stage. The result therefore follows each edit in the form.
   */
  protected readonly stage = computed(() => this.fields()().value());
  protected readonly isLive = computed(() => isLive(this.stage()));
  /** The typed position. The stage moves when the field loses the focus. */
  protected readonly position = linkedSignal<FieldValue>(() => this.stage().position);

  /**
   * Runs on Enter and again when the field loses the focus. After Enter the field holds the
   * stage's own position again, so the later blur finds no difference and asks for no second move.
   */
  protected place(): void {
    const [typed, held] = [this.position(), this.stage().position];
    // Reset before the parent is asked, because the move may change nothing. If 9 is typed for the
    // last of five stages, it stays at 5 and the field must show 5 again.
    this.position.set(held);
    // An empty field has to be sorted out before the conversion, since Number turns both null and
    // '' into 0, which would ask for a move to the front.
    if (typed !== null && typed !== '' && Number(typed) !== held) this.placed.emit(Number(typed));
  }
}
