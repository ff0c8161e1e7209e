/*
 * Frames the four segments of the integrations area and holds what the page shows around them. The
 * chosen segment decides the description text. A summary of the automation platform goes through
 * loadOperations into the signals for usage, administrator and team, and the team then forms part
 * of the address that createScenario opens. These signals belong to the page, so they outlast a
 * change of segment.
 */
import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { TextsService } from '#core/language/texts.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { IntegrationsSegmentEnum } from '../integration-kinds';
import type { MakeScenarios } from '../make.service';
import { ApiKeysComponent } from './api-keys.component';
import { MakeScenariosComponent } from './make-scenarios.component';
import { NativeIntegrationsComponent } from './native-integrations.component';
import { WebhooksComponent } from './webhooks.component';

/**
 * The tabs in their order of display. A value is also the start of a description key, so renaming
 * one requires renaming its translation too.
 */
const SEGMENTS: (Tab & { value: keyof typeof IntegrationsSegmentEnum })[] = [
  { value: 'natives', name: 'native_integrations' },
  { value: 'make', name: 'via_make' },
  { value: 'apiKeys', name: 'api_keys' },
  { value: 'webhooks', name: 'webhooks' },
];

/** All connections of the agency to external services. */
@Component({
  selector: 'integrations-page',
  imports: [
    AddButtonComponent,
    ApiKeysComponent,
    DecimalPipe,
    LocalizedDatePipe,
    MakeScenariosComponent,
    NativeIntegrationsComponent,
    PageHeaderComponent,
    SupportHelperComponent,
    TabBarComponent,
    TranslatePipe,
    WebhooksComponent,
  ],
  templateUrl: './integrations.page.html',
  styleUrl: '../tabbed-page.css',
  styles: `
    .about .notice {
      margin-block-start: 12px;
      padding: 10px 14px;
      border-radius: var(--corner);
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    :host {
      /* The footer's height. */
      --add-button-lift: 64px;
    }
    @media (max-width: 1023px) {
      /* Room to scroll above the floating button. */
      make {
        padding-block-end: 64px;
      }
    }
    footer {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: 0 16px;
      padding: 12px 32px max(12px, env(safe-area-inset-bottom));
      border-block-start: 1px solid var(--line);
      background: var(--card);
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class IntegrationsPage {
  readonly #user = inject(CurrentUserService).user;
  readonly #device = inject(Device);
  protected readonly segments = SEGMENTS;
  /**
   * The type accepts any string, while editors still suggest the known segments. The initial value
   * must be one of those in SEGMENTS.
   */
  protected readonly integrationSegment = signal<keyof typeof IntegrationsSegmentEnum | (string & {})>('natives');
  /**
   * Read once while the page is created; a later change of the user's profile doesn't reach it.
   */
  protected readonly accountType = getAccountType(this.#user()?.profile);
  /**
   * Builds a translation key. The native segment has a second text for accounts without
   * properties: natives gives natives_text_description_saas for them and natives_text_description
   * for others, while make gives make_text_description for both.
   */
  protected readonly description = computed(() => {
    const segment = this.integrationSegment();
    return `${segment}_text_description${segment === 'natives' && !hasProperties(this.accountType) ? '_saas' : ''}`;
  });
  protected readonly locale = inject(TextsService).locale;
  /**
   * Starts with the present time and zero operations, so there is a valid date to format before a
   * summary arrives.
   */
  protected readonly usage = signal({ last_reset_operations: new Date().toISOString(), operations_total: 0 });
  protected readonly administrator = signal<MakeScenarios['user_admnistrator']>(undefined);

  /** The agency's team on the automation platform. */
  protected readonly team = signal('');

  /**
   * Takes over a summary whose fields may all be missing. The team is replaced each time, by an
   * empty text if there is none. Date and total change only as a pair: a missing date or a total
   * of 0 leaves the earlier pair in place. A missing administrator likewise leaves the earlier
   * one.
   */
  protected loadOperations(summary: MakeScenarios): void {
    const { team_id = '', last_reset_operations, operations_total, user_admnistrator } = summary;
    this.team.set(team_id);
    if (last_reset_operations && operations_total) this.usage.set({ last_reset_operations, operations_total });
    if (user_admnistrator) this.administrator.set(user_admnistrator);
  }

  /**
   * Needs a team from loadOperations, as it is a part of the path. Encoding keeps it a single
   * part: a/b becomes a%2Fb.
   */
  protected createScenario(): void {
    this.#device.openInSystem(`${settings.automationUrl}/${encodeURIComponent(this.team())}/scenarios/add`);
  }
}
