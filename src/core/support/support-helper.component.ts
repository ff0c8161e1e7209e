import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { SupportChat } from '#platform/support-chat/support-chat';

/** The help button in a page's header. It opens and closes the support chat, if the agency has one. */
@Component({
  selector: 'support-helper',
  imports: [TranslatePipe],
  template: `
    @if (ready()) {
      <button type="button" class="icon-button" [attr.aria-label]="'support' | translate" (click)="openHelp()">
        <i class="icon" aria-hidden="true">help_outline</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class SupportHelperComponent {
  /** The name of the page, which the support team sees next to the conversation. */
  readonly pageType = input('');
  readonly #chat = inject(SupportChat);
  protected readonly ready = toSignal(this.#chat.ready, { initialValue: false });

  protected openHelp(): void {
    if (this.pageType()) this.#chat.setSessionData([['Pagina', this.pageType()]]);
    this.#chat.toggle();
  }
}
