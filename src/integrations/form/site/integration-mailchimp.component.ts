/*
 * Lays out the MailChimp part of the integration form: the partner's key, then the audience id and
 * server prefix side by side. It works directly on the form fields that its parent passes in, so
 * it keeps no values of its own and has no save step.
 */
import { Component, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { MailChimp } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

@Component({
  selector: 'integration-mailchimp',
  imports: [SECTION_PARTS],
  template: `
    <form-section heading="integration_access">
      <partner-key [key]="mailChimp().api_key" />
      <div class="row">
        <input-field [label]="'mailchimp_audience_id' | translate" [formField]="mailChimp().audience_id" />
        <input-field
          [label]="'mailchimp_server_prefix' | translate"
          [helperText]="'mailchimp_server_prefix_hint' | translate"
          [formField]="mailChimp().server_prefix"
        />
      </div>
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationMailchimpComponent {
  /**
   * A field tree rather than a plain entry, so that children such as audience_id can be bound as
   * fields.
   */
  readonly mailChimp = input.required<FieldTree<MailChimp>>();
}
