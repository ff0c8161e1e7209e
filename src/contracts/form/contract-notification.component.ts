/*
 * Shows a switch for each automatic message, in the groups that noticeGroups gives for the type of
 * contract. A switch finds its state in the draft's notification object under the field of its
 * notice, and set() writes it back there, so the component has no state of its own. Notices with
 * an option use the WhatsApp switch, which can also refuse. In that case switchOff() clears both
 * WhatsApp fields.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { WhatsAppCheck } from '#leases/inputs/parties/whatsapp-check.service';
import { WhatsAppSwitchComponent } from '#leases/inputs/parties/whatsapp-switch.component';
import { settings } from '#platform/settings';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { type ContractNotice, noticeGroups } from '../contract-notices';
import { ContractDraft } from './contract-draft.service';

/** The automatic messages to the customers. */
@Component({
  selector: 'contract-notification',
  imports: [FormSectionComponent, SwitchFieldComponent, TranslatePipe, WhatsAppSwitchComponent],
  template: `
    <form-section heading="notifications">
      @for (group of groups(); track group.title) {
        <div class="halves">
          <h3>{{ group.title | translate }}</h3>
          @for (notice of group.notices; track notice.field) {
            @let on = draft.contract().notification[notice.field];
            @if (notice.option; as option) {
              <whatsapp-switch
                [label]="notice.label"
                [option]="option"
                [adminsOnly]="group.title === 'readjustments'"
                [checked]="on"
                (checkedChange)="set(notice, $event)"
                (refused)="switchOff()"
              />
            } @else if (notice.field === 'send_overdue_notification_to_contact') {
              <div>
                <switch-field [label]="notice.label | translate" [checked]="on" (checkedChange)="set(notice, $event)" />
                <p class="note">
                  {{ 'sub_description_send_overdue_invoice' | translate }}
                  <a class="text-link" target="_blank" rel="noopener" [href]="billingFlowUrl"
                    >{{ 'analytics_email_integration_click_here' | translate }}!</a
                  >
                </p>
              </div>
            } @else {
              <switch-field [label]="notice.label | translate" [checked]="on" (checkedChange)="set(notice, $event)" />
            }
          }
        </div>
      }
      @if (!draft.isDailySignature()) {
        <p class="note">
          {{ 'contract_notification_whatsapp_terms' | translate }}
          @if (whatsApp.loader()) {
            <span class="spinner"></span>
          } @else {
            <button type="button" class="text-link" (click)="whatsApp.checkValues()">
              {{ 'check_values_here' | translate }}
            </button>
          }
        </p>
      }
    </form-section>
  `,
  styleUrl: '../../leases/inputs/blocks.css',
  styles: `
    h3 {
      grid-column: 1 / -1;
      margin: 0;
      color: var(--ink-second);
      font-size: 12px;
      font-weight: 550;
    }
    .note .spinner {
      display: inline-block;
      inline-size: 12px;
      block-size: 12px;
      border-width: 2px;
      vertical-align: middle;
    }
    /* The second column. */
    whatsapp-switch {
      grid-area: 2 / 2 / span 2;
      align-self: start;
    }
    @media (max-width: 1023px) {
      :host .halves {
        grid-template-columns: minmax(0, 1fr);
      }
      whatsapp-switch {
        grid-area: auto;
      }
    }
  `,
})
export class ContractNotificationComponent {
  protected readonly draft = inject(ContractDraft);
  /**
   * While its loader is on, a spinner takes the place of the button, so the check can't be started
   * again from here.
   */
  protected readonly whatsApp = inject(WhatsAppCheck);

  /**
   * A template reaches only the members of its component, so the imported setting needs a field.
   */
  protected readonly billingFlowUrl = settings.billingFlowUrl;
  /**
   * Kept apart from groups on purpose: each switch changes the contract, but a computed whose
   * value stays equal doesn't notify its readers, so the groups aren't built again.
   */
  readonly #type = computed(() => this.draft.contract().contract_type);
  /**
   * The template tracks groups by title and notices by field, so both should be unique in their
   * lists.
   */
  protected readonly groups = computed(() => noticeGroups(this.#type()));

  protected set({ field }: ContractNotice, on: boolean): void {
    // The whole object is copied with one field replaced. Passing the field alone would hand over
    // a notification object that lacks the other notices.
    this.draft.change({ notification: { ...this.draft.contract().notification, [field]: on } });
  }

  /** Both notices need the integration. */
  protected switchOff(): void {
    // The names are fixed and don't depend on the switch that was refused, so a refusal of one
    // also turns off the other, even if it was on before.
    const off = { send_invoice_to_contact_whatsapp: false, send_whatsapp_notification_readjustment: false };
    // Both fields go into one change, so the draft never has just one of them turned off by a
    // refusal. The other notices keep their state.
    this.draft.change({ notification: { ...this.draft.contract().notification, ...off } });
  }
}
