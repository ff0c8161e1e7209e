/*
 * Lets the user pick a reason and add a comment, and hands both back as the result of the screen.
 * It sends no request itself. Without any reasons to choose from, it shows a text instead of the
 * fields and the frame is read-only.
 */
import { Component, inject, input, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { DealLoss, DealLostReason } from '../../pipelines/deal-lost-reason';

/** Asks why a deal is lost. The caller saves the answer. */
@Component({
  selector: 'lost-reason-form',
  imports: [FormFrameComponent, FormSectionComponent, InputTextareaComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <form-frame [title]="'lost_reason' | translate" [readOnly]="!dealsLostReasons().length" (save)="save()">
      <form-section>
        @if (dealsLostReasons().length) {
          <select-field
            required
            [label]="'deal_reason_input_title' | translate"
            [items]="dealsLostReasons()"
            [(value)]="reason"
          />
          <input-textarea [label]="'deal_lost_comment' | translate" [rows]="3" [maxlength]="1000" [(value)]="comment" />
        } @else {
          {{ 'deal_lost_reasons_none' | translate }}
        }
      </form-section>
    </form-frame>
  `,
})
export class LostReasonFormComponent {
  readonly dealsLostReasons = input.required<readonly DealLostReason[]>();
  readonly screen = inject<Screen<DealLoss>>(Screen);

  readonly #notices = inject(NoticeService);
  /**
   * Undefined while there are no reasons, since the field isn't rendered then.
   */
  private readonly field = viewChild(SelectFieldComponent);

  protected readonly reason = signal<string | null>(null);
  protected readonly comment = signal<string | null>('');

  constructor() {
    // Only a comment counts as typed; a chosen reason can be picked again with little effort.
    keepTyped({ isChanged: () => !!this.comment() });
  }

  protected save(): void {
    const lost_reason = this.reason();
    // The comment is optional: null becomes an empty text, and spaces around it are removed.
    // Without a reason the form stays open and the focus goes to the field that needs an answer.
    if (lost_reason) return this.screen.close({ lost_reason, lost_comment: this.comment()?.trim() ?? '' });
    this.#notices.error('deal_lost_reason_error');
    this.field()?.focus();
  }
}
