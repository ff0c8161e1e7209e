/*
 * Shows one section as a card: the header switches it on and off, and the body, drawn only while
 * the card is open, edits its settings. The section is a two-way model, so the switch and the
 * fields both replace it with a new object that the parent receives. Title, subtitle, sketch and
 * the faulty class are derived from that object and follow each edit without further calls.
 * Deletion is only requested through an output; the parent has to carry it out.
 */
import { Component, computed, effect, inject, input, model, output, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { type HomeSection, sectionKinds } from '../site-configuration';
import { SiteSketchComponent } from '../drawings/site-sketch.component';
import { SectionFieldsComponent } from './section-fields.component';
import { drawingOf, isFaulty, sectionWords } from './section-rules';

/** A section of the home page, with a switch to show it on the site. Clicking it opens its settings. */
@Component({
  selector: 'card-section',
  imports: [SectionFieldsComponent, SiteSketchComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    @let title = words().title;
    <header [class.off]="!section().active">
      <button type="button" class="open" [attr.aria-expanded]="modalIsOpen()" (click)="modalIsOpen.set(!modalIsOpen())">
        <site-sketch class="framed" [of]="drawingOf(section())" />
        <span>
          <b>{{ title }}</b>
          <small>{{ words().subtitle }}</small>
        </span>
        <i class="icon" aria-hidden="true">{{ modalIsOpen() ? 'expand_less' : 'expand_more' }}</i>
      </button>
      @if (isDeletable()) {
        @let label = ('site_section_delete' | translate) + ': ' + title;
        <button
          type="button"
          class="icon-button"
          [title]="label"
          [attr.aria-label]="label"
          (click)="deleteSection.emit()"
        >
          <i class="icon" aria-hidden="true">delete</i>
        </button>
      }
      <switch-field [checked]="section().active" (checkedChange)="setActive($event)">
        <span class="visually-hidden">{{ 'site_section_show' | translate: { title } }}</span>
      </switch-field>
    </header>
    @if (modalIsOpen()) {
      <div class="body">
        @defer (on immediate) {
          <section-fields [showsFaults]="attempts() > 0" [(section)]="section" />
        } @error {
          <p role="alert">{{ 'page_load_error' | translate }}</p>
        }
      </div>
    }
  `,
  styleUrl: './card-section.component.css',
  host: { '[class.faulty]': 'isFaulty(section())' },
})
export class CardSectionComponent {
  readonly section = model.required<HomeSection>();
  /** The number of saves that were stopped by a mistake. When it changes, cards with a mistake open. */
  readonly attempts = input(0);
  readonly deleteSection = output<void>();

  readonly #texts = inject(TranslateUtils);
  protected readonly modalIsOpen = signal(false);
  protected readonly drawingOf = drawingOf;
  protected readonly isFaulty = isFaulty;
  protected readonly words = computed(() => sectionWords(this.section(), (key) => this.#texts.getTranslation(key)));
  /**
   * Only the highlights and custom kinds are marked as own. A brokers section, for example, can be
   * hidden with the switch but gets no delete button.
   */
  protected readonly isDeletable = computed(() => sectionKinds[this.section().type].own);

  constructor() {
    effect(() => {
      // The section is read untracked, so the effect runs again for a new number of attempts but
      // not for an edit. Otherwise a faulty card that the user has closed would open again as soon
      // as its switch is used. With 0 attempts nothing opens; a change from 1 to 2 reopens a
      // faulty card closed in between.
      if (this.attempts() && isFaulty(untracked(this.section))) this.modalIsOpen.set(true);
    });
  }

  protected setActive(active: boolean): void {
    // A copy is needed because signals compare objects by identity: changing the old object in
    // place would notify neither the parent nor the computed values.
    this.section.update((section) => ({ ...section, active }));
  }
}
