/*
 * Shows the bank's fees, which can't be edited here, and edits the receiver of the money: a Pix
 * key, a name, a tax number and a linked account. All edits go directly into the form tree passed
 * in by the parent. The chosen key type decides which field edits the Pix key, and choosing a type
 * empties the key, since a phone number would make no sense as an email address. Asking the bank
 * for approval is left to the parent: the button emits a request, and the entry's status decides
 * whether the button appears and can be pressed.
 */
import { Component, computed, input, output } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import type { KavoriBankSlip } from '../../integration';
import { SECTION_PARTS } from '../section-parts';
import { LinkedAccountComponent } from './linked-account.component';
import { brazilianPhoneMask } from '#widgets/fields/phone/phone-mask';
import { TaxpayerFieldComponent } from './taxpayer-field.component';

/** Bank slips and Pix charges of the product's own bank, which must approve the agency first. */
@Component({
  selector: 'integration-kavori-bank-slip',
  imports: [InputValueCurrencyComponent, LinkedAccountComponent, SECTION_PARTS, TaxpayerFieldComponent],
  template: `
    @let entry = kavoriBankSlip();
    <form-section heading="integration_fees">
      <div class="row">
        <input-value-currency
          readonly
          name="transference_fee"
          [label]="'bank_slip_fee' | translate"
          [value]="entry.bank_slip_fee().value()"
        />
        <input-value-currency
          readonly
          name="transference_split"
          [label]="'bank_slip_split' | translate"
          [value]="entry.bank_slip_split().value()"
        />
      </div>
    </form-section>
    <form-section heading="kavori_bank_slip_receiver">
      <div class="row">
        <select-field
          [label]="'integration_pix_key_type' | translate"
          [items]="pixKeyTypes"
          [formField]="entry.pix.pix_key_type"
          (chosen)="entry.pix.pix_key().value.set('')"
        />
        @switch (entry.pix.pix_key_type().value()) {
          @case ('cpf_cnpj') {
            <taxpayer-field label="integration_pix_key" [number]="entry.pix.pix_key" />
          }
          @case ('phone') {
            <input-field
              [mask]="phoneMask"
              [label]="'integration_pix_key' | translate"
              [formField]="entry.pix.pix_key"
            />
          }
          @case ('email') {
            <input-field
              type="email"
              validation="email"
              [label]="'integration_pix_key' | translate"
              [formField]="entry.pix.pix_key"
            />
          }
          @default {
            <input-field [label]="'integration_pix_key' | translate" [formField]="entry.pix.pix_key" />
          }
        }
      </div>
      <div class="row">
        <input-field [label]="'name_or_company_name' | translate" [formField]="entry.name_or_company_name" />
        <taxpayer-field [number]="entry.cpf_cnpj" />
      </div>
      <linked-account [account]="entry.account" />
      @if (status() !== 'active' && !entry().disabled()) {
        <button
          type="button"
          class="button"
          [disabled]="status() !== 'inactive'"
          (click)="onSave.emit({ request_authorization: true })"
        >
          <i class="icon" aria-hidden="true">verified</i>{{ 'kavori_bank_slip_btn' | translate }}
        </button>
      }
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationKavoriBankSlipComponent {
  /**
   * The form tree belongs to the parent. Fields bound to it change the parent's entry at once,
   * without an output.
   */
  readonly kavoriBankSlip = input.required<FieldTree<KavoriBankSlip>>();
  /** Saves the entry with this request. */
  readonly onSave = output<Pick<KavoriBankSlip, 'request_authorization'>>();

  protected readonly phoneMask = brazilianPhoneMask;
  protected readonly pixKeyTypes = ['cpf_cnpj', 'phone', 'email', 'key_random'];
  /**
   * Drives the approval button. With 'active' it is hidden, with 'inactive' it can be pressed, and
   * with another status it shows but is disabled, so a request can't be repeated from there. A
   * disabled entry hides it whatever the status.
   */
  protected readonly status = computed(() => this.kavoriBankSlip().status().value());
}
