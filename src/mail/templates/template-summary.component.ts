/*
 * Renders one template as a list entry. Owner and excerpt are derived from the template input, so
 * a new template updates them without further calls.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CurrentUserService } from '#core/user/current-user.service';
import type { TextTemplate } from '../text-template';
import { excerptOf } from './template-rules';

/** A template in a list: its title, owner and first words. */
@Component({
  selector: 'template-summary',
  imports: [TranslatePipe],
  template: `
    <b>{{ template().title }}</b>
    <small>
      {{ 'created_by' | translate }}
      <span [class.you]="isOwn()">{{ isOwn() ? ('you' | translate) : template().user.name }}</span>
      @if (template().private) {
        · {{ 'private' | translate }}
      }
    </small>
    <span class="excerpt">{{ excerpt() }}</span>
  `,
  styles: `
    :host {
      display: grid;
      align-content: start;
      overflow-wrap: anywhere;
    }
    b {
      padding-inline-end: var(--beside-title, 0);
      font-weight: 550;
    }
    small {
      color: var(--ink-quiet);
      font-size: 12px;
    }
    .you {
      color: var(--brand);
      font-weight: 550;
    }
    .excerpt {
      margin-block-start: 6px;
      color: var(--ink-second);
    }
  `,
})
export class TemplateSummaryComponent {
  readonly template = input.required<TextTemplate>();
  readonly #user = inject(CurrentUserService).user;
  /**
   * Compares ids rather than names, since two users can share a name. Until a user is known the
   * right side is undefined, and the owner's name is shown.
   */
  protected readonly isOwn = computed(() => this.template().user.db_id === this.#user()?.uid);
  /**
   * Computed once per template and then reused, which matters because excerptOf parses the body as
   * HTML unless the group is plain.
   */
  protected readonly excerpt = computed(() => excerptOf(this.template()));
}
