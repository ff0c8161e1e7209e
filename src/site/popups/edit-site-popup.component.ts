/*
 * Provides the form for a pop-up, whether new or stored. The instants of its period are shown as
 * calendar days, and result() turns the days back into instants once the editor has settled. The
 * opener passes in the function that stores the pop-up, so the form doesn't depend on a particular
 * request.
 */
import { Component, computed, inject, input, linkedSignal, viewChild } from '@angular/core';
import { form, FormField, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { isSame } from '#core/offline/changed-parts';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { PAGE_TOOLBAR } from '#widgets/editor/toolbars';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { ResultForm } from '#widgets/forms/result-form';
import { FileManagerService } from '../files/file-manager.service';
import type { SitePopup } from './site-popup';
import { daysOf, periodOf } from './popup-period';

/** Edits the title, period and text of a pop-up. */
@Component({
  selector: 'edit-site-popup',
  imports: [DayFieldComponent, FormField, FormFrameComponent, InputFieldComponent, RichEditorComponent, TranslatePipe],
  templateUrl: './edit-site-popup.component.html',
  styles: `
    .card {
      display: grid;
      grid-template: auto 1fr / repeat(2, minmax(0, 1fr));
      gap: 12px;
      min-block-size: 100%;
      padding: 16px;
    }
    .period {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 12px;
    }
    rich-editor {
      grid-column: 1 / -1;
      --editor-toolbar-top: -16px;
    }
    @media (max-width: 1023px) {
      .card {
        grid-template: auto auto 1fr / minmax(0, 1fr);
        padding: 12px;
      }
    }
    @media (max-width: 719px) {
      rich-editor {
        --editor-toolbar-top: -8px;
      }
    }
  `,
})
export class EditSitePopupComponent extends ResultForm<SitePopup> {
  readonly store = input.required<(result: SitePopup) => Observable<unknown>>();
  readonly sitePopup = input.required<SitePopup>();
  /** The pop-up is a template that hasn't been stored. */
  readonly isNew = input(false);

  /**
   * Read once, so that instants become days and days become instants in the same zone while the
   * form is open.
   */
  readonly #timeZone = inject(Dates).style().timeZone;
  readonly #given = computed(() => {
    const popup = this.sitePopup();
    return { title: popup.title, content: popup.content, ...daysOf(popup, this.#timeZone) };
  });
  /**
   * The writable copy that the fields edit. The given values stay untouched, so that isChanged can
   * compare both.
   */
  readonly #typed = linkedSignal(this.#given);

  protected readonly editor = viewChild.required(RichEditorComponent);
  protected readonly editorConfig = { toolbar: PAGE_TOOLBAR, upload: inject(FileManagerService).uploadPicture };
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly fields = form(this.#typed, ({ title, content, first, last }) => {
    for (const field of [title, content, first, last]) required(field);
    // A title made of spaces passes `required`, but result() would trim it to nothing. The pattern
    // therefore asks for at least one visible character.
    pattern(title, /\S/, { message: 'field_required' });
    // Days are texts such as "2026-03-02", so comparing them as strings orders them by date. Equal
    // days pass and give a period of one day. Without a first day nothing sorts before the empty
    // string, so only `required` complains.
    validate(last, ({ value, valueOf }) =>
      value() && value()! < (valueOf(first) ?? '')
        ? { kind: 'period', message: 'site_popup_period_invalid' }
        : undefined,
    );
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'site-popup-form');
  protected readonly failedText = 'site_popup_save_error';

  protected isChanged(): boolean {
    return !isSame(this.#typed(), this.#given());
  }

  protected async result(): Promise<SitePopup | undefined> {
    // A picture that couldn't be stored was removed from the text. The user can then decide whether to save without it.
    if (!(await this.editor().settled())) return undefined;
    // Read after the wait, because the text can change while pictures are being stored.
    const { title, content, first, last } = this.#typed();
    // Both days must be filled in by now. A new pop-up passes no stored period: its template is
    // dated from the current time until the same time tomorrow, and these instants would be kept
    // instead of the full days the form shows.
    const period = periodOf(first!, last!, this.#timeZone, this.isNew() ? undefined : this.sitePopup());
    return { ...this.sitePopup(), title: title.trim(), content, ...period };
  }
}
