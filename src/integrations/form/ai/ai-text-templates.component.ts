/*
 * Lists the text templates handed in by the opener and closes its screen with the one the user
 * clicks, so the opener receives the whole template as the result. The footer leads to the
 * template settings in a second modal. A template chosen there is passed straight on as this
 * screen's own result. If that modal ends without a choice, the list is read again from the
 * service, because the user may have changed templates there, and a reading note stands in for the
 * list meanwhile.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import type { UserProfile } from '#core/user/user-profile';
import { pickFromGroup, type TextTemplate } from '#mail/text-template';
import { TextTemplateService } from '#mail/text-template.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';

/** Chooses a text template. */
@Component({
  selector: 'ai-text-templates',
  imports: [ItemEmptyMessageComponent, PageHeaderComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <page-header [title]="'text_template_choose' | translate" />
    @if (showLoading()) {
      <reading-note />
    } @else {
      <div class="templates">
        @for (template of templates(); track template.db_id) {
          <button type="button" (click)="screen.close(template)">
            {{ template.title }}
            @if (template.user.db_id !== user()?.uid) {
              <small>{{ template.user.name }}</small>
            }
          </button>
        } @empty {
          <item-empty-message icon="article" message="openai_templates_empty" />
        }
      </div>
    }
    <footer>
      <button type="button" class="button" (click)="editTextTeamplates()">
        <i class="icon" aria-hidden="true">edit</i>{{ 'openai_templates_edit' | translate }}
      </button>
    </footer>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .templates {
      display: grid;
      overflow: auto;
    }
    .templates button {
      min-block-size: var(--row);
      padding: 8px 16px;
      border-block-end: 1px solid var(--line);
      font-weight: 550;
      text-align: start;
      outline-offset: -2px;
    }
    .templates button:hover {
      background: var(--field);
    }
    small {
      display: block;
      color: var(--ink-second);
      font-weight: 400;
    }
    footer {
      padding: 12px 16px;
    }
  `,
})
export class AiTextTemplatesComponent {
  readonly openaiTemplates = input<TextTemplate[]>([]);
  /** Templates of other users show their owner. */
  readonly user = input<UserProfile>();
  /**
   * The type parameter ties the result of `close` to a template, which is what the opener awaits.
   */
  readonly screen = inject<Screen<TextTemplate>>(Screen);

  readonly #navigation = inject(Navigation);
  readonly #service = inject(TextTemplateService);
  /**
   * Starts as the list from the input but can be replaced here after a new read. A new value of
   * the input would overwrite that replacement.
   */
  protected readonly templates = linkedSignal(this.openaiTemplates);
  protected readonly showLoading = signal(false);

  protected async editTextTeamplates(): Promise<void> {
    const chosen = await this.#navigation.openModal('settings/text-templates', pickFromGroup('ai'), LARGE);
    // Closing here skips the new read below, since the list is about to disappear.
    if (chosen) return this.screen.close(chosen);
    this.showLoading.set(true);
    // A failed read becomes undefined. The list then stays as it was, and the code still reaches
    // the line that takes the reading note away.
    const read = await firstValueFrom(this.#service.getTextTemplates('', null, 'ai')).catch(() => undefined);
    const own = read?.text_templates.ai?.templates;
    if (own) this.templates.set(own);
    this.showLoading.set(false);
  }
}
