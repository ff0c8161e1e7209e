import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { FormMode } from '#core/utils/enumerations';

/**
 * The footer of a wizard, with its steps and buttons. The wizard changes `viewIndex` itself. In the last step the save
 * button emits `nextAction` and `saveReport`; a wizard listens to the one that it needs.
 */
@Component({
  selector: 'wizard-footer',
  imports: [TranslatePipe],
  template: `
    <button type="button" class="button" [disabled]="viewIndex() <= 0 || showLoading()" (click)="previous()">
      {{ 'previous' | translate }}
    </button>
    <ol [attr.aria-label]="'step_of' | translate: { step: viewIndex() + 1, total: stepsTotal() }">
      @for (step of steps(); track step) {
        <li [class.done]="step < viewIndex()" [attr.aria-current]="step === viewIndex() ? 'step' : null">
          <span class="visually-hidden">{{ step + 1 }}</span>
        </li>
      }
    </ol>
    @if (saves()) {
      <button
        id="conclude-btn"
        type="button"
        class="button"
        [class.main]="last()"
        [class.conclude-btn_edit]="editMode() && !last()"
        [class.hide-on-mobile]="phonesSaveLast() && !last()"
        [disabled]="showLoading() || waiting()"
        [attr.aria-busy]="showLoading()"
        (click)="finish()"
      >
        @if (showLoading()) {
          <span class="spinner"></span>
        }
        {{ saveText() | translate }}
      </button>
    }
    @if (!last()) {
      <button
        id="next-btn"
        type="button"
        class="button main"
        [disabled]="showLoading() || waiting() || pausing()"
        (click)="next()"
      >
        {{ 'next' | translate }}
      </button>
    }
  `,
  styleUrl: './wizard-footer.component.css',
  host: { '[class.one-step]': 'stepsTotal() === 1', '[attr.data-key]': 'viewIndex()' },
})
export class WizardFooterComponent {
  readonly stepsTotal = input(3);
  /** The current step, from 0. */
  readonly viewIndex = input(0);
  readonly formType = input<FormMode>(FormMode.New);
  /** The form is being saved. */
  readonly showLoading = input(false);
  /** The screen is calculating, and the user can't go on yet. */
  readonly waiting = input(false);
  /** Disables only "next". */
  readonly pausing = input(false);
  /** The translation key of the save button; empty hides the button. */
  readonly saveText = input('save');
  /** On phones, only the last step has the save button. */
  readonly phonesSaveLast = input(false);
  readonly nextAction = output<true>();
  readonly previousAction = output<true>();
  readonly saveReport = output<true>();

  protected readonly steps = computed(() => Array.from({ length: this.stepsTotal() }, (_, step) => step));
  protected readonly last = computed(() => this.viewIndex() >= this.stepsTotal() - 1);
  /** An existing record can be saved at any step. */
  protected readonly editMode = computed(() => this.formType() === FormMode.Edit);
  protected readonly saves = computed(() => {
    if (!this.saveText() || this.formType() === FormMode.ReadOnly) return false;
    return this.last() || (this.editMode() && !(this.phonesSaveLast() && screenType() === ScreenType.phone));
  });

  next(): void {
    if (this.viewIndex() < this.stepsTotal()) this.nextAction.emit(true);
  }

  previous(): void {
    if (this.viewIndex() > 0) this.previousAction.emit(true);
  }

  save(): void {
    this.saveReport.emit(true);
  }

  protected finish(): void {
    // Before saving, which may lead back to a step with a mistake.
    if (this.last()) this.next();
    this.save();
  }
}
