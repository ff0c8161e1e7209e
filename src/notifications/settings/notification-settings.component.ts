import { Component, computed, inject, type OnInit, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PUSH_KINDS, type PushPermissions, type PushPreferenceFlags } from '#core/push/push-notification';
import { PushNotificationService } from '#core/push/push-notification.service';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';

/** Whether the settings of both channels or of one are edited. */
type Scope = 'all' | 'web' | 'mobile';

const SCOPES = (['all', 'web', 'mobile'] as const).map((reference) => ({
  name: `notification_alert_${reference}`,
  reference,
}));

/** Lets the user choose which push messages they get in browsers and on phones. */
@Component({
  selector: 'notification-settings',
  imports: [PageHeaderComponent, SelectFieldComponent, SeparateLineComponent, SwitchFieldComponent, TranslatePipe],
  templateUrl: './notification-settings.component.html',
  styleUrl: './notification-settings.component.css',
})
export class NotificationSettingsComponent implements OnInit {
  readonly #service = inject(PushNotificationService);
  readonly #notices = inject(NoticeService);
  protected readonly screen = inject(Screen);

  protected readonly kinds = PUSH_KINDS;
  protected readonly scopes = SCOPES;
  protected readonly formType = signal<Scope>('all');
  protected readonly pushNotification = signal<PushPermissions | undefined>(undefined);
  protected readonly showLoading = signal(false);
  /** For both channels, the form shows the settings of browsers. */
  readonly #channel = computed(() => (this.formType() === 'mobile' ? 'mobile_permissions' : 'web_permissions'));
  protected readonly flags = computed(() => this.pushNotification()?.[this.#channel()]);

  ngOnInit(): void {
    this.#service.getToken().subscribe({
      next: (known) => this.#take(known),
      error: () => this.#take({}),
    });
  }

  protected setFlag(kind: keyof PushPreferenceFlags, wanted: boolean): void {
    this.pushNotification.update(
      (known) => known && { ...known, [this.#channel()]: { ...known[this.#channel()], [kind]: wanted } },
    );
  }

  protected savePermissions(): void {
    const known = this.pushNotification();
    if (!known || this.showLoading()) return;
    const permissions = this.formType() === 'all' ? { ...known, mobile_permissions: known.web_permissions } : known;
    this.showLoading.set(true);
    this.#service.updatePermissions(permissions).subscribe({
      next: () => this.screen.close(),
      error: () => {
        this.showLoading.set(false);
        this.#notices.error('notification_settings_update_error', { duration: 2000 });
      },
    });
  }

  #take({ web_permissions, mobile_permissions }: Partial<PushPermissions>): void {
    this.pushNotification.set({
      web_permissions: web_permissions ?? defaultPushNotifications(),
      mobile_permissions: mobile_permissions ?? defaultPushNotifications(),
    });
  }
}

/** By default, all messages are on. */
function defaultPushNotifications(): PushPreferenceFlags {
  return Object.fromEntries(PUSH_KINDS.map((kind) => [kind, true])) as PushPreferenceFlags;
}
