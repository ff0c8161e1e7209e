/*
 * Shows the progress of a checklist and, when unfolded, a box for each step. Data runs in a
 * circle: the list comes in as an input, a tick emits a changed copy, and the display moves on
 * only when the host passes a new list back. Progress, completion and folding all derive from that
 * input, and only the folding can also be set by the user.
 */
import { afterNextRender, Component, computed, inject, Injector, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ProgressRingComponent } from '#widgets/display/progress-ring.component';
import type { LeaseChecklistItem } from '../../lease';
import { progressPercentage } from './checklist';

/**
 * Translation keys by `kind`. `hint` stands below `left` while steps are open; once the list is
 * complete, both kinds share one second line that is set in the template.
 */
const TEXTS = {
  lease: {
    done: 'successful_lease',
    left: 'lease_almost_over',
    hint: 'review_and_complete_lease',
  },
  contract: {
    done: 'successful_contract',
    left: 'contract_almost_over',
    hint: 'review_and_complete_contract',
  },
};

/** The checklist of a lease or contract. The host stores the ticks: the card shows only what `checkList` says. */
@Component({
  selector: 'lease-checklist, contract-checklist',
  imports: [DetailsCardComponent, ProgressRingComponent, TranslatePipe],
  template: `
    <details-card [class.wrapper__expand]="expanded()" [class.wrapper__complete]="completed()">
      <div class="head">
        <progress-ring grows label="Checklist" [value]="progress()" [rounded]="false" />
        <span>
          <b>{{ (completed() ? texts().done : texts().left) | translate }}</b>
          <small>{{ (completed() ? 'all_contract_items_finish' : texts().hint) | translate }}</small>
        </span>
      </div>
      @if (expanded()) {
        <div class="columns" [class.boxes-last]="kind() === 'lease'">
          @for (step of checkList(); track $index) {
            <label>
              <input
                #box
                type="checkbox"
                [checked]="step.checked"
                [disabled]="disabled()"
                (change)="tick($index, box)"
              />
              {{ step.name }}
            </label>
          }
        </div>
      }
      <button type="button" class="text-link" [attr.aria-expanded]="expanded()" (click)="expanded.set(!expanded())">
        {{ (expanded() ? 'retract' : 'expand') | translate }}
        <i class="icon" aria-hidden="true">keyboard_arrow_down</i>
      </button>
    </details-card>
  `,
  styleUrl: './cards.css',
  styles: `
    /* The button stands beside the head where there is room, and below the open list. */
    details-card {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
    }
    .head {
      display: flex;
      flex: 1 1 300px;
      align-items: center;
      gap: 16px;
      padding: 12px 16px;
    }
    button {
      display: flex;
      align-items: center;
      gap: 4px;
      min-block-size: var(--button);
      margin-inline: auto 12px;
    }
    .wrapper__expand .icon {
      rotate: 180deg;
    }
    .columns {
      flex: 1 0 100%;
      grid-template-columns: repeat(auto-fit, minmax(min(max(200px, 40%), 100%), 1fr));
      row-gap: 0;
      padding-block: 8px;
      border-block-start: 1px solid var(--line);
    }
    label {
      display: flex;
      align-items: center;
      gap: 10px;
      min-block-size: var(--button);
    }
    .boxes-last input {
      order: 1;
      margin-inline-start: auto;
    }
    label:has(:enabled) {
      cursor: pointer;
    }
  `,
})
export class ChecklistCardComponent {
  readonly kind = input.required<'lease' | 'contract'>();
  /**
   * Pass a new array for every change. Signals compare by identity, so a list altered in place
   * would update neither the progress nor the folding.
   */
  readonly checkList = input.required<readonly LeaseChecklistItem[]>();
  readonly disabled = input(false);
  /** Emits the whole list with the changed step. */
  readonly updateChecklist = output<LeaseChecklistItem[]>();

  /**
   * Needed by `tick`, which runs from a DOM event and so outside an injection context, where
   * `afterNextRender` can't find an injector by itself.
   */
  readonly #injector = inject(Injector);
  protected readonly texts = computed(() => TEXTS[this.kind()]);
  /**
   * A rounded percentage: 2 of 3 ticked steps give 67, 3 of 3 give 100. An empty list gives 0 and
   * so doesn't count as completed.
   */
  protected readonly progress = computed(() => progressPercentage(this.checkList()));
  protected readonly completed = computed(() => this.progress() >= 100);
  /** Folds when the last step is ticked. */
  protected readonly expanded = linkedSignal<boolean, boolean>({
    source: this.completed,
    // Runs at first use and whenever `completed` flips. There is no earlier value at first, so the
    // card starts folded. Turning complete folds it; turning incomplete again keeps whatever state
    // the user had left, including one set by the button.
    computation: (completed, before) => !completed && !!before?.value,
  });

  /**
   * The browser has already changed the box when this runs. If the host keeps the old list, the
   * `checked` binding sees no new value and writes nothing, so the box would stay wrong without
   * the reset after rendering. A step that is gone by then counts as unticked.
   */
  protected tick(place: number, box: HTMLInputElement): void {
    const steps = this.checkList();
    const step = steps[place]!;
    // `with` and the spread copy the list and the step, so the host's own objects stay unchanged
    // and it can still compare old and new.
    this.updateChecklist.emit(steps.with(place, { ...step, checked: box.checked }));
    // Reset the box if the host didn't accept the change.
    afterNextRender(() => (box.checked = !!this.checkList()[place]?.checked), { injector: this.#injector });
  }
}
