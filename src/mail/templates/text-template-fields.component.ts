/*
 * Loads the insertable fields for a template group and closes with the one that is clicked. The
 * group name drives the request, and the displayed groups are computed from its result, the
 * account type and the translated names. As long as there is no value, a note takes their place
 * and offers to read again after a failure.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { TextTemplateField, TextTemplateGroup } from '../text-template';
import { TextTemplateService } from '../text-template.service';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { getFieldsOrdered } from './template-rules';

/** Lists the fields that can be inserted into texts of a group. Closes with the chosen one. */
@Component({
  selector: 'text-template-fields',
  imports: [PageHeaderComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <page-header [title]="'text_template_insert_field' | translate" />
    <div>
      @for (group of groups(); track group.title) {
        <details class="card">
          <summary>
            {{ group.title | translate }}
            <i class="icon" aria-hidden="true">expand_more</i>
          </summary>
          @for (field of group.fields; track field.text_template_parameter) {
            <button type="button" (click)="screen.close(field)">
              {{ field.name | translate }}
              <small>{{ field.text_template_parameter }}</small>
            </button>
          }
        </details>
      }
      @if (!read.hasValue()) {
        <reading-note
          [failure]="read.error() && !read.isLoading() ? 'text_template_fields_get_error' : ''"
          (again)="read.reload()"
        />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      background: var(--ground);
    }
    div {
      padding: 16px 16px 8px;
      overflow: auto;
    }
    details {
      margin-block-end: 8px;
      overflow: hidden;
    }
    summary,
    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      inline-size: 100%;
      min-block-size: 44px;
      padding: 4px 16px;
      outline-offset: -2px;
      text-align: start;
      cursor: pointer;
    }
    summary {
      font-weight: 550;
    }
    button {
      border-block-start: 1px solid var(--line);
    }
    button:hover {
      background: var(--field);
    }
    [open] .icon {
      rotate: 180deg;
    }
    small,
    .icon {
      color: var(--ink-quiet);
    }
  `,
})
export class TextTemplateFieldsComponent {
  readonly group_name = input.required<TextTemplateGroup>();
  /**
   * The empty default counts as an agency with properties, so no group is left out.
   */
  readonly accountType = input('');
  /**
   * The type argument is the type of the result, so close accepts a field here.
   */
  readonly screen = inject<Screen<TextTemplateField>>(Screen);
  readonly #service = inject(TextTemplateService);
  readonly #texts = inject(TranslateUtils);
  readonly #notices = inject(NoticeService);

  /**
   * The input signal itself serves as params, so a changed group name starts a new request and
   * drops the one still running.
   */
  protected readonly read = rxResource({
    params: this.group_name,
    // Using tap only adds the notice. The error still reaches the resource, where the template
    // needs it to show the failure and the way to retry.
    stream: ({ params }) =>
      this.#service.getTextTemplateFields(params).pipe(tap({ error: (key: string) => this.#notices.error(key) })),
  });
  /**
   * The check with hasValue comes first because reading value of a failed resource throws. Until
   * the fields are there, the empty object yields no groups. For the account type 'saas' the group
   * property is left out and deal gets the title 'deal_or_card'. Fields are sorted by their
   * translated names, so their order depends on the language.
   */
  protected readonly groups = computed(() =>
    getFieldsOrdered(this.read.hasValue() ? this.read.value() : {}, this.accountType(), (key) =>
      this.#texts.getTranslation(key),
    ),
  );
}
