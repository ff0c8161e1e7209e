/*
 * Edits the partner's key, two switches for identity checks and the method of authentication, all
 * directly in the given field tree. The method is bound by hand through value, disabled and
 * chosen, because the list holds objects while the field stores only their reference: choosing
 * "SMS" stores "sms".
 */
import { Component, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { D4sign } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

/** How signers of documents prove their identity. */
@Component({
  selector: 'integration-d4sign',
  imports: [SECTION_PARTS],
  template: `
    <form-section heading="integration_access"><partner-key [key]="d4sign().api_key" /></form-section>
    <form-section heading="signatory_options">
      <switch-field [label]="'d4sign_docauth' | translate" [formField]="d4sign().docauth" />
      <switch-field [label]="'d4sign_docauthandselfie' | translate" [formField]="d4sign().docauthandselfie" />
      @let method = d4sign().embed_methodauth();
      <select-field
        [label]="'authentication_method' | translate"
        [items]="methods"
        [disabled]="method.disabled()"
        [value]="method.value()"
        (chosen)="method.value.set($event.reference)"
      />
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationD4signComponent {
  readonly d4sign = input.required<FieldTree<D4sign>>();
  /**
   * The const assertion keeps each reference a literal type, so a chosen value is "email", "sms"
   * or "whats" and not just any string.
   */
  protected readonly methods = [
    { name: 'Email', reference: 'email' },
    { name: 'SMS', reference: 'sms' },
    { name: 'WhatsApp', reference: 'whats' },
  ] as const;
}
