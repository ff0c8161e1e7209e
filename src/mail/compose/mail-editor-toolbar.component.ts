/*
 * Offers the actions for an e-mail in progress and leaves their work to the parent, to which it
 * reports them through outputs. Most buttons just emit; the attach button first opens a menu and
 * then emits according to what the user chose there. The toolbar holds no state of the draft, and
 * learns through `sending` whether it is being sent.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { Navigation } from '#core/navigation/navigation.service';
import { getAccountType } from '#core/user/current-agency';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';

/** The buttons below an e-mail that is being written. */
@Component({
  selector: 'mail-editor-toolbar',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      class="button"
      aria-haspopup="menu"
      [attr.aria-label]="'mail_attach' | translate"
      (click)="showSubmenu($event)"
    >
      <i class="icon" aria-hidden="true">attach_file</i>
      <span class="hide-on-mobile">{{ 'mail_attach' | translate }}</span>
    </button>
    <button
      type="button"
      class="button"
      [attr.aria-label]="'text_template' | translate"
      (click)="clickTextTemplateButton.emit()"
    >
      <i class="icon" aria-hidden="true">article</i>
      <span class="hide-on-mobile">{{ 'text_template' | translate }}</span>
    </button>
    <button
      type="button"
      class="icon-button"
      [title]="'mail_show_formatting' | translate"
      [attr.aria-label]="'mail_show_formatting' | translate"
      (click)="clickEditorButton.emit()"
    >
      <i class="icon" aria-hidden="true">text_format</i>
    </button>
    <button
      type="button"
      class="icon-button discard"
      [title]="'mail_discard' | translate"
      [attr.aria-label]="'mail_discard' | translate"
      (click)="clickCleanFieldButton.emit()"
    >
      <i class="icon" aria-hidden="true">delete</i>
    </button>
    <button id="submit" type="submit" class="button main" [attr.aria-busy]="sending()" (click)="emitToSend($event)">
      <i class="icon" [class.turning]="sending()" aria-hidden="true">{{ sending() ? 'autorenew' : 'send' }}</i>
      {{ 'send' | translate }}
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    .discard {
      margin-inline-start: auto;
    }
    @media (max-width: 719px) {
      .button:not(.main) {
        inline-size: var(--button);
        padding: 0;
      }
    }
  `,
})
export class MailEditorToolbarComponent {
  /**
   * Changes only the icon and `aria-busy`. The button stays enabled and goes on emitting clicks,
   * so the parent decides what a click during sending does.
   */
  readonly sending = input(false);
  /**
   * Just the files of the latest choice, not all that the e-mail has; the parent adds them to its
   * own list.
   */
  readonly attachments = output<File[]>();
  readonly clickCleanFieldButton = output<void>();
  readonly clickEditorButton = output<void>();
  readonly clickPropertyButton = output<void>();
  readonly clickSendButton = output<void>();
  readonly clickTextTemplateButton = output<void>();
  readonly #navigation = inject(Navigation);

  protected async showSubmenu(event: Event): Promise<void> {
    // The entry for properties appears only for account types that have them. Otherwise the menu
    // offers files alone.
    const items: PopoverMenuItem[] = [
      { icon: 'description', name: 'file', type: 'input', enabled: true },
      ...(hasProperties(getAccountType()) ? [{ icon: 'home', name: 'property', enabled: true }] : []),
    ];
    // The result is `unknown` because it takes several forms: a `FileList` from the file entry,
    // another value for the property entry, or nothing.
    const chosen: unknown = await this.#navigation.openPopover(
      PopoverMenuComponent,
      { items },
      { event, style: 'popover-mails' },
    );
    // The `FileList` test must come first, since a list is truthy too and would otherwise count as
    // the property entry. The spread makes a real array of it. A falsy result, as from a menu
    // closed without a choice, emits nothing.
    if (chosen instanceof FileList) this.attachments.emit([...chosen]);
    else if (chosen) this.clickPropertyButton.emit();
  }

  protected emitToSend(event: Event): void {
    // The button has the type `submit`, so without this a form around it would also be submitted
    // natively. Pressing Enter in a field of that form clicks the button too, and so ends up here.
    event.preventDefault();
    this.clickSendButton.emit();
  }
}
