/*
 * Lets the user set the current media source of a contact and prune the list of earlier ones. The
 * two are separate fields of the form: the select is bound to `media_source`, while the expandable
 * list is derived from `media_sources`. Removing an entry asks for confirmation and then marks it
 * in the form, and the derived list drops it as a result.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, of } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { MediaSourceService } from '#settings/media-source.service';
import type { ContactForm } from '../contact-rules';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';

/** The media source of the contact, with its history. */
@Component({
  selector: 'media-sources',
  imports: [
    FormField,
    FormSectionComponent,
    LocalizedDatePipe,
    SelectFieldComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  template: `
    <form-section>
      <select-field [label]="'media_source' | translate" [items]="sources()" [formField]="contact().media_source" />
      <button type="button" class="history" [attr.aria-expanded]="expanded()" (click)="expanded.set(!expanded())">
        {{ 'media_sources' | translate }}
        <i class="icon" aria-hidden="true">{{ expanded() ? 'expand_less' : 'expand_more' }}</i>
      </button>
      @if (expanded()) {
        <ul>
          @for (entry of history(); track entry.index) {
            <li class="historic-container">
              <span>
                {{ entry.name | translateKnown }}
                <small>{{ entry.date | localizedDate: 'dd MMM y, H:mm' }}h</small>
              </span>
              <button
                type="button"
                class="icon-button"
                [attr.aria-label]="('remove' | translate) + ' ' + entry.name"
                (click)="removeHistoric(entry.index)"
              >
                <i class="icon" aria-hidden="true">remove_circle_outline</i>
              </button>
            </li>
          }
        </ul>
      }
    </form-section>
  `,
  styles: `
    .history {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-block-size: 28px;
      font-weight: 550;
    }
    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding-block: 4px;
      border-block-start: 1px solid var(--line);
    }
    small {
      display: block;
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
  `,
  host: { class: 'media-sources' },
})
export class MediaSourcesComponent {
  readonly contact = input.required<ContactForm>();
  readonly #dialogs = inject(Dialogs);
  protected readonly expanded = signal(false);
  /**
   * Inactive sources aren't offered, and the select gets plain names rather than objects. If the
   * request fails the list stays empty, and the history can still be used.
   */
  protected readonly sources = toSignal(
    inject(MediaSourceService)
      .getMediaSources()
      .pipe(
        map((sources) => sources.filter((source) => source.active).map((source) => source.name)),
        catchError(() => of([])),
      ),
    { initialValue: [] },
  );
  /**
   * Each entry gets its index before the filter runs, so the index refers to the full array in the
   * form. If entry 0 is marked as deleted, the first visible entry still carries 1, and
   * `removeHistoric` hits the right one. Numbering after the filter would mark the wrong entry.
   */
  protected readonly history = computed(() =>
    this.contact()
      .media_sources()
      .value()
      .map((entry, index) => ({ ...entry, index }))
      .filter((entry) => entry.action !== 'delete'),
  );

  protected async removeHistoric(index: number): Promise<void> {
    // Nothing has been changed yet, so declining the question needs no undo.
    if (!(await this.showMessageRemoveHistoric())) return;
    const { value } = this.contact().media_sources();
    // The entry is marked, not taken out, so it stays in the form's value and the other entries
    // keep their positions. The lower-case spelling must match the filter in `history`; contact
    // links use "DELETE" instead. Copying the array and the entry gives the signal a new value,
    // which makes `history` compute again.
    value.update((entries) => entries.map((entry, i) => (i === index ? { ...entry, action: 'delete' } : entry)));
  }

  protected showMessageRemoveHistoric(): Promise<boolean> {
    // Both texts are translation keys. The promise resolves to the user's answer, which
    // `removeHistoric` waits for.
    return this.#dialogs.confirm({ title: 'attention_with_exclamation', message: 'remove_historic_media_source' });
  }
}
