/*
 * Shows one formatted text of the form under a header button that opens its editor. A text higher
 * than the folding limit starts folded, with a link to unfold it; whether it is that high can only
 * be measured once it is rendered. The editor gets the form's present value, and its result goes
 * back into the one field, which renders and measures the text again.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FULL_SCREEN } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import type { PropertyForm } from '../property-form-rules';

/** The height in pixels above which a text is folded. */
const FOLDED_HEIGHT = 350;

/** Shows a formatted text of the property, and opens the editor for it. */
@Component({
  selector: 'markup-text',
  imports: [SafeHtmlPipe, TranslatePipe],
  template: `
    <header>
      <button type="button" class="open" [class.filled]="text()" (click)="openEditor()">
        <span>{{ label() || field() | translate }}</span>
        <i class="icon" aria-hidden="true">edit</i>
      </button>
      <ng-content />
    </header>
    @if (text()) {
      <div #shown [class.folded]="folded()" [innerHTML]="text() | safeHtml"></div>
      @if (isLong()) {
        <button type="button" class="text-link" [attr.aria-expanded]="!folded()" (click)="folded.set(!folded())">
          {{ (folded() ? 'view_more' : 'view_less') | translate }}
        </button>
      }
    }
  `,
  styles: `
    :host {
      display: block;
      border-block-end: 1px solid color-mix(in srgb, var(--ink-quiet) 55%, var(--field));
      border-radius: var(--corner) var(--corner) 0 0;
      background: var(--field);
    }
    header {
      display: flex;
      align-items: center;
      padding-inline-end: 6px;
    }
    .open {
      display: flex;
      flex: 1;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
      min-block-size: var(--field-height);
      padding-inline: 12px 8px;
      color: var(--ink-quiet);
      text-align: start;
    }
    .filled {
      min-block-size: 44px;
      font-size: 12px;
    }
    div {
      padding: 0 12px 10px;
      overflow-wrap: anywhere;
    }
    .folded {
      max-block-size: 350px;
      overflow: hidden;
    }
    .text-link {
      min-block-size: var(--button);
      padding-inline: 12px;
    }
    div ::ng-deep p {
      margin: 0 0 6px;
    }
  `,
})
export class MarkupTextComponent {
  readonly property = input.required<PropertyForm>();
  readonly field = input.required<'site_description' | 'house_rules'>();
  /** A translation key; by default the field's name. */
  readonly label = input('');
  readonly #navigation = inject(Navigation);
  protected readonly text = computed(() => this.property()[this.field()]().value());
  private readonly shown = viewChild<ElementRef<HTMLElement>>('shown');
  protected readonly folded = signal(true);
  protected readonly isLong = signal(false);

  constructor() {
    afterRenderEffect(() => {
      // Read only to be tracked. When one text replaces another, the element stays the same, so
      // the query alone wouldn't trigger a new measurement.
      this.text();
      // The scroll height includes content hidden by the folding, so folding doesn't change the
      // result. The limit has to match the max-block-size of .folded: a height of 300 gets no
      // link, 500 does. Without a text there is no element, and the height counts as 0.
      this.isLong.set((this.shown()?.nativeElement.scrollHeight ?? 0) > FOLDED_HEIGHT);
    });
  }

  protected async openEditor(): Promise<void> {
    // Kept for the time the modal is open, so the result goes to the field that was opened even if
    // the input changes.
    const field = this.field();
    const edited = await this.#navigation.openModal(
      'PropertyDescriptionEditorComponent',
      { property: this.property()().value(), field },
      FULL_SCREEN,
    );
    // Takes only the edited field from the returned property, leaving the form's other values
    // alone. A text that was emptied is stored too, because the check is on the object.
    if (edited) this.property()[field]().value.set(edited[field]);
  }
}
