import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { leaveOpenField } from './catch-up';
import { noticeComplaints } from './notice-complaints';
import { faultsText } from './save-attempts';

/**
 * The frame of record forms: the title above, the cards, and the save button below, near the thumb. While `saving`, the
 * fields can't be edited, because the edits would be lost.
 */
@Component({
  selector: 'form-frame',
  imports: [NgTemplateOutlet, PageHeaderComponent, TranslatePipe],
  template: `
    <ng-template #saveButton>
      <!-- Not disabled while saving, so that it keeps the focus. -->
      <button type="button" class="button main" [attr.aria-busy]="saving()" (click)="trySaving()">
        <i class="icon" [class]="saving() ? 'turning spinner-parameters' : ''" aria-hidden="true">{{
          saving() ? 'autorenew' : 'done'
        }}</i>
        {{ saveLabel() | translate }}
      </button>
    </ng-template>
    @if (!embedded()) {
      <page-header [title]="title()">
        <ng-content select="[toolbar]" />
        @if (savesAbove() && !readOnly()) {
          <ng-container [ngTemplateOutlet]="saveButton" />
        }
      </page-header>
    }
    <!-- Otherwise the save button in the header would have the focus when a form opens. -->
    <div class="cards" [attr.cdkFocusInitial]="savesAbove() && focusesFirst() ? '' : null" [inert]="saving()">
      <ng-content />
    </div>
    @if (!readOnly() && (!savesAbove() || complaint().text)) {
      <footer>
        <p class="complaint">
          @if (complaint().text; as text) {
            {{ text | translate: complaint() }}
          }
        </p>
        @if (!savesAbove()) {
          @if (cancelable()) {
            <button type="button" class="button" [disabled]="saving()" (click)="screen.close()">
              {{ 'cancel' | translate }}
            </button>
          }
          <ng-container [ngTemplateOutlet]="saveButton" />
        }
      </footer>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
      min-block-size: 0;
      background: var(--ground);
    }
    .cards {
      flex: 1;
      min-block-size: 0;
      padding: var(--form-padding, 16px);
      overflow: auto;
      overscroll-behavior: contain;
    }
    footer {
      display: flex;
      align-items: center;
      gap: 8px;
      padding: 12px 16px max(12px, env(safe-area-inset-bottom));
      border-block-start: 1px solid var(--line);
      background: var(--card);
    }
    footer p {
      flex: 1;
      margin: 0;
      color: var(--danger);
    }

    @media (max-width: 719px) {
      .cards {
        padding: var(--form-padding, 8px);
      }
      footer {
        flex-wrap: wrap;
      }
      footer p {
        flex-basis: 100%;
      }
      footer p:empty {
        display: none;
      }
      footer .button.main {
        flex: 1;
      }
    }
  `,
})
export class FormFrameComponent {
  /** Already in the user's language. */
  readonly title = input.required<string>();
  /** The translation key of the save button. */
  readonly saveLabel = input('save');
  readonly saving = input(false);
  /** Hides the save button, for a record that is only shown or still loading. */
  readonly readOnly = input(false);
  /** The form is part of another screen, which has the title. */
  readonly embedded = input(false);
  /** The save button stands in the header instead of below. */
  readonly savesAbove = input(false, { transform: booleanAttribute });
  /** False for a page of the menu, which has no screen to go back to. */
  readonly cancelable = input(true);
  /** How many fields are invalid, after the user has tried to save. */
  readonly faults = input(0);
  /** Why saving failed: a translation key. */
  readonly failure = input('');
  /** How long the notice of a failure shows, in milliseconds. */
  readonly noticeDuration = input(3000);
  /** False if the form itself marks the field that gets the focus. */
  readonly focusesFirst = input(true);
  readonly save = output<void>();
  protected readonly screen = inject(Screen);

  protected readonly complaint = computed(() => ({
    text: this.failure() || faultsText(this.faults()),
    count: this.faults(),
    duration: this.noticeDuration(),
  }));
  readonly #noticeAgain = noticeComplaints(this.complaint, this.saving);
  readonly #leaveField = leaveOpenField();

  protected trySaving(): void {
    if (this.saving()) return;
    this.#leaveField();
    this.save.emit();
    this.#noticeAgain();
  }
}
