import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  contentChildren,
  type ElementRef,
  inject,
  Injector,
  input,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { FormMode } from '#core/utils/enumerations';
import { WizardFooterComponent } from '#widgets/display/wizard-footer.component';
import { leaveOpenField } from '#widgets/forms/catch-up';
import { keepTyped } from '#widgets/forms/keep-typed';
import { noticeComplaints } from '#widgets/forms/notice-complaints';
import {
  countFields,
  faultsText,
  hasUnresolvedText,
  isRefusal,
  ownMessage,
  SaveAttempts,
  showFirstMistake,
} from '#widgets/forms/save-attempts';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { WizardStepComponent } from './wizard-step.component';

let nextId = 0;

/**
 * The frame of a form with several `<wizard-step>`s. Users can't pass a step with errors. `save` is emitted only when
 * all steps are valid; otherwise the first step with an error opens. Asks before unsaved changes are lost. Buttons
 * marked `headerAction` stand beside the title.
 */
@Component({
  selector: 'wizard-frame',
  imports: [NgTemplateOutlet, PageHeaderComponent, TranslatePipe, WizardFooterComponent],
  templateUrl: './wizard-frame.component.html',
  styleUrl: './wizard-frame.component.css',
  // Removes the attribute, which would show a tooltip.
  host: { '[attr.title]': 'null' },
})
export class WizardFrameComponent<T> {
  /** Already in the user's language. */
  readonly title = input.required<string>();
  /** The wizard is part of another screen, which has the title. */
  readonly embedded = input(false);
  readonly form = input.required<FieldTree<T>>();
  /** An existing record can be saved at any step; a read-only one can only be viewed. */
  readonly formType = input<FormMode>(FormMode.New);
  /** The index of the current step. */
  readonly step = model(0);
  /** Whether there are unsaved changes. */
  readonly changed = input.required<boolean>();
  /** The result for the opener when the user leaves without saving; undefined by default. */
  readonly leftWith = input<unknown>();
  /** The data for the steps is loading. */
  readonly loading = input(false);
  /** Why loading failed: a translation key. `retry` is emitted to try again. */
  readonly loadFailure = input('');
  /** Hides the button that tries again. */
  readonly failureIsFinal = input(false);
  /** The screen is calculating something for the next step, so the user must wait. */
  readonly waiting = input(false);
  /** How long "next" is disabled after each press, in milliseconds. The other buttons aren't. */
  readonly nextPause = input(0);
  readonly saving = input(false);
  /** How long the notice of a refusal shows, in milliseconds. */
  readonly noticeDuration = input(3000);
  /** The translation key of the save button; empty hides the button. */
  readonly saveText = input('save');
  /** On phones, only the last step has the save button. */
  readonly phonesSaveLast = input(false);
  /** The step with this index is valid, and the user moves on. */
  readonly passed = output<number>();
  readonly save = output<void>();
  readonly retry = output<void>();

  protected readonly id = `wizard-${nextId++}`;
  protected readonly steps = contentChildren(WizardStepComponent);
  /** A step may be removed while the wizard is open, when the record no longer needs it. */
  protected readonly shown = computed(() => Math.max(0, Math.min(this.step(), this.steps().length - 1)));
  protected readonly ready = computed(() => !this.loading() && !this.loadFailure());
  protected readonly readOnly = computed(() => this.formType() === FormMode.ReadOnly);
  private readonly body = viewChild.required<ElementRef<HTMLElement>>('body');
  readonly #injector = inject(Injector);
  readonly #attempts = computed(() => new SaveAttempts(this.form(), this.id, () => this.#showRefused()));
  /** The step whose errors stopped the user. Only this step shows them. */
  readonly #held = signal<WizardStepComponent | undefined>(undefined);

  protected readonly complaint = computed(() => {
    const step = this.steps()[this.shown()];
    const held = step === this.#held() ? step : undefined;
    const errors = held?.errors() ?? [];
    const problem = held?.problem();
    const count = countFields(errors) || (this.#held() ? 0 : this.#attempts().faults());
    return {
      text: problem || ownMessage(errors) || this.#attempts().failure() || faultsText(count),
      count,
      ...(problem && { duration: held!.noticeDuration() }),
      ...(this.form()().errors().some(isRefusal) && { duration: this.noticeDuration() }),
    };
  });
  protected readonly pausing = signal(false);
  readonly #noticeAgain = noticeComplaints(this.complaint, this.saving);
  readonly #leaveField = leaveOpenField();

  constructor() {
    keepTyped({ isChanged: this.changed, isSaving: this.saving, leftWith: this.leftWith });
  }

  next(): void {
    const pause = this.nextPause();
    this.goTo(this.shown() + 1);
    if (!pause) return;
    this.pausing.set(true);
    setTimeout(() => this.pausing.set(false), pause);
  }

  /** Goes back at once. Going forward stops at the first step with errors. */
  goTo(index: number): void {
    const from = this.shown();
    if (index === from || !this.steps()[index] || this.saving() || (index > from && this.waiting())) return;
    this.#leaveField();
    for (let at = from; at < index && !this.readOnly(); at++) {
      if (!this.#passes(at)) return;
      this.passed.emit(at);
    }
    this.step.set(index);
    afterNextRender(() => this.#startStep(), { injector: this.#injector });
  }

  /** Checks all steps, then emits `save`. Steps may have a button that calls this, too. */
  finish(): void {
    this.#leaveField();
    if (this.saving() || this.readOnly() || !this.steps().every((_, at) => this.#passes(at))) return;
    this.#held.set(undefined);
    if (this.#attempts().check()) this.save.emit();
    else this.#noticeAgain();
  }

  /**
   * Shows an error from the server at `field` and opens its step. Without a field, the error appears above the buttons.
   */
  refuse(message: string, field?: FieldTree<unknown>): void {
    this.#attempts().refuse(message, field);
  }

  #passes(index: number): boolean {
    const step = this.steps()[index]!;
    const id = `${this.id}-${index}`;
    if (!step.problem() && step.errors().every(isRefusal) && !hasUnresolvedText(id)) return true;
    for (const field of step.fields()) (field as FieldTree<unknown>)().markAsTouched();
    this.#holdAt(index);
    this.#noticeAgain();
    showFirstMistake(id);
    return false;
  }

  #showRefused(): void {
    const index = this.steps().findIndex((step) => step.errors().length);
    if (index >= 0) this.#holdAt(index);
  }

  #holdAt(index: number): void {
    this.#held.set(this.steps()[index]);
    this.step.set(index);
  }

  /** Moves the focus to the heading of the new step. */
  #startStep(): void {
    const body = this.body().nativeElement;
    body.scrollTop = 0;
    body.querySelector<HTMLElement>(`#${this.id}-${this.shown()}`)?.focus({ preventScroll: true });
  }
}
