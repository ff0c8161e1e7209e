/*
 * Explains the portal of a network and activates it after a confirmation. The button asks the
 * question, and `createPortal` runs only if the answer is yes; it sends the request and closes the
 * screen in the same step. A failure can therefore arrive when the dialog is gone, and is told in
 * a notice instead.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { NetworkService } from '../network.service';

/** Activates a network's public web site, which is charged for. */
@Component({
  selector: 'network-portal-modal',
  imports: [PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'network_portal' | translate" />
    <div>
      <i class="icon" aria-hidden="true">language</i>
      <p>{{ 'network_portal_description' | translate }}</p>
      <button type="button" class="button main" (click)="showMessageConfirmCreate()">
        {{ 'network_portal_activate' | translate }}
      </button>
    </div>
  `,
  styles: `
    div {
      display: grid;
      justify-items: center;
      gap: 16px;
      padding: 32px 24px;
      text-align: center;
    }
    .icon {
      color: var(--brand-second);
      font-size: 48px;
    }
    p {
      max-inline-size: 44ch;
      margin: 0 0 8px;
      color: var(--ink-second);
    }
  `,
})
export class NetworkPortalModalComponent {
  readonly networkDatabase = input.required<string>();

  readonly #screen = inject(Screen);
  readonly #networks = inject(NetworkService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  async showMessageConfirmCreate(): Promise<void> {
    const question = {
      title: 'confirm_activate_portal',
      message: 'activate_portal_payment_value',
      style: 'lease-info-alert',
    };
    // Any other answer sends nothing and leaves this dialog open, so the user can still change
    // their mind.
    if (await this.#dialogs.confirm(question)) this.createPortal();
  }

  /** The dialog doesn't wait for the server. */
  createPortal(): void {
    // The subscription isn't tied to the life of this component, so closing the screen below
    // doesn't end it. Success is silent; an error is taken as a text key and handed to the notice.
    this.#networks
      .addNetworkPortal(this.networkDatabase())
      .subscribe({ error: (key: string) => this.#notices.error(key, { duration: 5000 }) });
    this.#screen.close();
  }
}
