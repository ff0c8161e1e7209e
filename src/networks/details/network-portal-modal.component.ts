import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { Memberships } from '../inputs/memberships.service';
import { NetworkService } from '../network.service';

/**
 * Activates a network's public web site. This is charged for, so the dialog stays open until the server has confirmed
 * it.
 */
@Component({
  selector: 'network-portal-modal',
  imports: [PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'network_portal' | translate" />
    <div>
      <i class="icon" aria-hidden="true">language</i>
      <p>{{ 'network_portal_description' | translate }}</p>
      <button type="button" class="button main" [attr.aria-busy]="sending()" (click)="showMessageConfirmCreate()">
        @if (sending()) {
          <span class="spinner"></span>
        }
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
  readonly #memberships = inject(Memberships);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  protected readonly sending = signal(false);

  constructor() {
    this.#screen.mayClose = () => !this.sending();
  }

  async showMessageConfirmCreate(): Promise<void> {
    const question = {
      title: 'confirm_activate_portal',
      message: 'activate_portal_payment_value',
      style: 'lease-info-alert',
    };
    if (!this.sending() && (await this.#dialogs.confirm(question))) await this.createPortal();
  }

  async createPortal(): Promise<void> {
    this.sending.set(true);
    try {
      await firstValueFrom(this.#networks.addNetworkPortal(this.networkDatabase()));
    } catch (key) {
      this.#notices.error(String(key), { duration: 5000 });
      return;
    } finally {
      this.sending.set(false);
    }
    this.#notices.show('network_portal_active');
    this.#memberships.changed.next();
    this.#screen.close();
  }
}
