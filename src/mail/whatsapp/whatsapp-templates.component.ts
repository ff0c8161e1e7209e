/*
 * Shows the WhatsApp templates it is given as a list and closes its screen with the one the user
 * taps. The link below the list opens the settings for text templates in a modal. A template
 * picked there closes this screen with it too, and otherwise the list is read again, since it may
 * have been edited meanwhile.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { TemplateSummaryComponent } from '../templates/template-summary.component';
import { pickFromGroup, type TextTemplate } from '../text-template';
import { TextTemplateService } from '../text-template.service';

/** Picks a WhatsApp template, and links to the screen where they are edited. */
@Component({
  selector: 'whatsapp-templates',
  imports: [SeparateLineComponent, TemplateSummaryComponent, TranslatePipe],
  template: `
    <header>
      <h2>{{ 'texts_and_templates' | translate }}</h2>
      @if (showLoading()) {
        <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
      }
      <button type="button" class="icon-button" [attr.aria-label]="'close' | translate" (click)="screen.close()">
        <i class="icon" aria-hidden="true">add_circle_outline</i>
      </button>
    </header>
    <div>
      @for (template of shown(); track template.db_id) {
        <button type="button" (click)="screen.close(template)"><template-summary [template]="template" /></button>
        <separate-line />
      } @empty {
        <p>{{ 'text_templates_empty' | translate }}</p>
      }
    </div>
    <button type="button" class="text-link" (click)="editTextTemplates()">
      {{ 'add_or_edit_whatsapp_text_template' | translate }}
    </button>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      inline-size: min(488px, 100vw - 32px);
      max-block-size: min(480px, 70dvh);
    }
    header {
      display: flex;
      align-items: center;
      padding: 4px 4px 4px 16px;
      border-block-end: 1px solid var(--line);
    }
    header .icon {
      rotate: 45deg;
    }
    h2 {
      flex: 1;
      margin: 0;
      font-size: inherit;
    }
    div {
      overflow: auto;
    }
    div > button,
    p,
    .text-link {
      display: block;
      inline-size: 100%;
      margin: 0;
      padding: 12px 16px;
      outline-offset: -2px;
      text-align: start;
    }
    div button:hover {
      background: var(--field);
    }
  `,
})
export class WhatsAppTemplatesComponent {
  readonly whatsappTemplates = input<readonly TextTemplate[]>([]);
  readonly screen = inject<Screen<TextTemplate>>(Screen);
  readonly #navigation = inject(Navigation);
  readonly #service = inject(TextTemplateService);
  /**
   * A writable copy of the input, which itself can't be set from inside. A new value from the
   * parent replaces whatever was read here.
   */
  protected readonly shown = linkedSignal(this.whatsappTemplates);
  protected readonly showLoading = signal(false);

  protected async editTextTemplates(): Promise<void> {
    const template = await this.#navigation.openModal('settings/text-templates', pickFromGroup('whatsapp'), {
      style: LARGE.style,
    });
    // A result means that the user already chose in the modal, so there is no need to read the
    // list again.
    if (template) return this.screen.close(template);
    this.showLoading.set(true);
    // A failed request becomes undefined instead of an exception, so the lines below still run and
    // the spinner goes away.
    const reply = await firstValueFrom(this.#service.getTextTemplates('', undefined, 'whatsapp')).catch(
      () => undefined,
    );
    // Falls back to the current list only if the reply has none. An empty array is kept, so after
    // the last template is deleted the message for an empty list appears.
    this.shown.update((before) => reply?.text_templates.whatsapp?.templates ?? before);
    this.showLoading.set(false);
  }
}
