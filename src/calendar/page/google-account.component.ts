/*
 * Offers one action in a popover: linking an account when there is a consent address, unlinking
 * when the address is empty. In the installed app the consent page opens outside and the component
 * waits for the app to become visible again; in a browser the page itself goes to that address.
 * After unlinking or such a return it emits changed, so that the parent can read the state again.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { isSafeAddress } from '#platform/device/safe-address';
import { Device } from '#platform/device/device';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { CalendarService } from '../calendar.service';

/** Links or unlinks the user's Google Calendar account. */
@Component({
  selector: 'google-account',
  imports: [TranslatePipe],
  template: `
    <button type="button" class="icon-button" [attr.aria-label]="'actions' | translate" (click)="showSubmenu($event)">
      <i class="icon" aria-hidden="true">more_vert</i>
    </button>
  `,
  host: { '(document:visibilitychange)': 'onReturn()' },
})
export class GoogleAccountComponent {
  /** The page where the user gives consent; empty while an account is linked. */
  readonly credentialGoogleUrl = input.required<string>();
  /** Emits when an account may have been linked or unlinked. */
  readonly changed = output();

  readonly #navigation = inject(Navigation);
  readonly #calendar = inject(CalendarService);
  readonly #notices = inject(NoticeService);
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  /**
   * Set once the consent page was opened from the installed app. Returning doesn't reset it, so
   * later returns emit too.
   */
  #linksOutside = false;

  protected async showSubmenu(event: Event): Promise<void> {
    // Read once before waiting, so the action taken matches the text that the user chose, even if
    // the input changes meanwhile.
    const address = this.credentialGoogleUrl();
    const name = address ? 'associate_google_account' : 'disassociate_google_account';
    const items = [{ name, type: 'image', icon: './assets/icon/btn_google.webp', enabled: true }];
    const options = { event, style: 'google-calendar-popover' };
    if (!(await this.#navigation.openPopover(PopoverMenuComponent, { items, showImage: true }, options))) return;
    if (!address) return this.#unlink();
    if (!isSafeAddress(address)) return;
    // Set before the address is opened, so that it is in place when the app is hidden and shown
    // again.
    this.#linksOutside = this.#platform.isInstalledApp;
    if (this.#linksOutside) this.#device.openInSystem(address);
    else location.assign(address);
  }

  /**
   * The event fires on hiding as well as on showing; only showing counts.
   */
  protected onReturn(): void {
    if (this.#linksOutside && !document.hidden) this.changed.emit();
  }

  #unlink(): void {
    this.#calendar.googleDisassociateAccount().subscribe({
      next: () => {
        this.#notices.show('google_calendar_account_disassociate');
        this.changed.emit();
      },
      // Nothing is emitted on failure, since the account is still treated as linked.
      error: () => this.#notices.error('google_calendar_account_disassociate_error'),
    });
  }
}
