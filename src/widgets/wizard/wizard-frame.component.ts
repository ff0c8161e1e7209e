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
import { keepTyped } from '#widgets/forms/keep-typed';
import { countFields, isRefusal, SaveAttempts, showFirstMistake } from '#widgets/forms/save-attempts';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { WizardStepComponent } from './wizard-step.component';

let nextId = 0;

/**
 * What a form of several `<wizard-step>`s stands in. Nobody gets past a step that has a mistake, and
 * `save` comes only when no step has one; otherwise the person stands at the first, on its own step.
 * It asks before changes are lost. Buttons marked `headerAction` stand beside the title.
 */
@Component({
  selector: 'wizard-frame',
  imports: [NgTemplateOutlet, PageHeaderComponent, TranslatePipe, WizardFooterComponent],
  templateUrl: './wizard-frame.component.html',
  styleUrl: './wizard-frame.component.css',
  // The title is the header's, and no tooltip.
  host: { '[attr.title]': 'null' },
})
export class WizardFrameComponent<T> {
  /** Already in the user's language. */
  readonly title = input.required<string>();
  /** It stands in another screen, which has the title. */
  readonly embedded = input(false);
  readonly form = input.required<FieldTree<T>>();
  /** What exists already can be saved at any step; what is only read can be paged through. */
  readonly formType = input<FormMode>(FormMode.New);
  /** The step that is shown, from 0. */
  readonly step = model(0);
  /** Something would be lost by leaving. */
  readonly changed = input.required<boolean>();
  /** What the opener hears when the wizard is left without saving; by default nothing. */
  readonly leftWith = input<unknown>();
  /** What the steps need hasn't arrived yet. */
  readonly loading = input(false);
  /** Why it didn't arrive: a translation key. `retry` asks for it again. */
  readonly loadFailure = input('');
  /** Another try would end the same way. */
  readonly failureIsFinal = input(false);
  /** Something is being worked out that the next step needs. */
  readonly waiting = input(false);
  readonly saving = input(false);
  /** The word on the button that saves; without one there is no such button. */
  readonly saveText = input('save');
  /** The step with this index has passed its check and is left for the next one. */
  readonly passed = output<number>();
  readonly save = output<void>();
  readonly retry = output<void>();

  protected readonly id = `wizard-${nextId++}`;
  protected readonly steps = contentChildren(WizardStepComponent);
  /** A step may go while the wizard is open, when the record no longer needs it. */
  protected readonly shown = computed(() => Math.max(0, Math.min(this.step(), this.steps().length - 1)));
  protected readonly ready = computed(() => !this.loading() && !this.loadFailure());
  protected readonly readOnly = computed(() => this.formType() === FormMode.ReadOnly);
  private readonly body = viewChild.required<ElementRef<HTMLElement>>('body');
  readonly #injector = inject(Injector);
  readonly #attempts = computed(() => new SaveAttempts(this.form(), this.id, () => this.#showRefused()));
  /** The step at which somebody was held back; only that one speaks of its mistakes. */
  readonly #held = signal<WizardStepComponent | undefined>(undefined);

  protected readonly complaint = computed(() => {
    const step = this.steps()[this.shown()];
    const held = step === this.#held() ? step : undefined;
    const errors = held?.errors() ?? [];
    // A rule over a list or a group has no field under which its words could stand.
    const homeless = errors.find((error) => error.message && !error.fieldTree().formFieldBindings().length);
    const count = countFields(errors) || (this.#held() ? 0 : this.#attempts().faults());
    const faults = count && (count === 1 ? 'form_fault' : 'form_faults');
    return { text: held?.problem() || homeless?.message || this.#attempts().failure() || faults || '', count };
  });

  constructor() {
    keepTyped({ isChanged: this.changed, isSaving: this.saving, leftWith: this.leftWith });
  }

  next(): void {
    this.goTo(this.shown() + 1);
  }

  /** Back at once; forward as far as the steps on the way allow. */
  goTo(index: number): void {
    const from = this.shown();
    if (index === from || !this.steps()[index] || this.saving() || (index > from && this.waiting())) return;
    for (let at = from; at < index && !this.readOnly(); at++) {
      if (!this.#passes(at)) return;
      this.passed.emit(at);
    }
    this.step.set(index);
    afterNextRender(() => this.#startStep(), { injector: this.#injector });
  }

  /** Checks every step, and has the record saved. A step's own button may call it too. */
  finish(): void {
    if (this.saving() || this.readOnly() || !this.steps().every((_, at) => this.#passes(at))) return;
    this.#held.set(undefined);
    if (this.#attempts().check()) this.save.emit();
  }

  /** The server didn't take the record. The word stands at its field, on that field's step, or else above the buttons. */
  refuse(message: string, field?: FieldTree<unknown>): void {
    this.#attempts().refuse(message, field);
  }

  #passes(index: number): boolean {
    const step = this.steps()[index]!;
    if (!step.problem() && step.errors().every(isRefusal)) return true;
    for (const field of step.fields()) (field as FieldTree<unknown>)().markAsTouched();
    this.#holdAt(index);
    showFirstMistake(`${this.id}-${index}`);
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

  /** The keyboard and screen readers go on at the head of the new step. */
  #startStep(): void {
    const body = this.body().nativeElement;
    body.scrollTop = 0;
    body.querySelector<HTMLElement>(`#${this.id}-${this.shown()}`)?.focus({ preventScroll: true });
  }
}
