/*
 * Shows an address in a read-only field and copies it to the clipboard on request. Focusing the
 * field selects its whole text, so that it can also be copied by hand. The outcome is told in a
 * notice, and the screen closes after a successful copy or on cancel.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { copyToClipboard } from '#core/utils/app-utils';

/** A property's public address with a button to copy it. */
@Component({
  selector: 'share-link',
  imports: [TranslatePipe],
  template: `
    <h2>{{ 'share' | translate }}</h2>
    <input
      #field
      id="share_property"
      name="property_share"
      readonly
      [attr.aria-label]="'share_link' | translate"
      [value]="address()"
      (focus)="field.select()"
    />
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="copy(field)">{{ 'copy' | translate }}</button>
    </footer>
  `,
  styles: `
    :host {
      display: grid;
      gap: 16px;
      padding: 20px 24px;
    }
    h2 {
      margin: 0;
      font-size: 17px;
    }
    input {
      min-inline-size: 0;
      block-size: 44px;
      padding-inline: 12px;
      border: 0;
      border-radius: var(--corner);
      background: var(--field);
    }
    footer {
      display: flex;
      justify-content: end;
      gap: 8px;
    }
  `,
})
export class ShareLinkComponent {
  readonly address = input.required<string>();

  protected readonly screen = inject(Screen);
  readonly #notices = inject(NoticeService);

  /** Copies the address. If the browser refuses, the text stays selected for the user to copy. */
  protected async copy(field: HTMLInputElement): Promise<void> {
    // Selects before trying, so that the text is already marked if the copying fails.
    field.select();
    // Returns early and leaves the screen open, because the user still needs the field.
    if (!(await copyToClipboard(this.address()))) return this.#notices.error('property_link_not_copied');
    this.#notices.show('property_link_copied');
    // Comes last, once the copy is known to have worked.
    this.screen.close();
  }
}
