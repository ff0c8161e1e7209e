/*
 * Asks for the user's agreement before an integration that costs money goes on. The kind picks one
 * of three texts: the translated price with optional advice on lowering it, a price as HTML, or a
 * warning looked up by kind. Whatever the text, the result depends on the checkbox alone, and both
 * buttons report it through the screen that shows the popover.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import type { IntegrationKind } from '../integration-kinds';

/**
 * Kinds with a text of their own in the template, `orulo` and `profile_picture`, need no entry
 * here. Any other kind that is left out shows an empty paragraph.
 */
const WARNINGS: Partial<Record<IntegrationKind, string>> = {
  whatsapp: 'warning_integration_whatsapp',
  openai: 'warning_integration_chatgpt',
  dwv: 'warning_integration_dwv',
};

/** The price of an integration. Closes with true after the user has agreed to it. */
@Component({
  selector: 'integration-info-popover',
  imports: [InputCheckboxComponent, SafeHtmlPipe, TranslateKnownPipe, TranslatePipe],
  template: `
    <h2>{{ 'integration_before_going_on' | translate }}</h2>
    @if (integration() === 'orulo') {
      <p>{{ content() }}</p>
      @if (showReduceValue()) {
        <h3>{{ 'how_to_reduce_amount' | translate }}</h3>
        <p>{{ 'review_buildings_integration' | translate }}</p>
        <p>{{ 'contact_orulo' | translate }}</p>
      }
    } @else if (integration() === 'profile_picture') {
      <p [innerHTML]="contentPicture() | translateKnown | safeHtml"></p>
    } @else {
      <p>{{ warning() | translate }}</p>
    }
    <input-checkbox [label]="'integration_terms_agreed' | translate" [(checked)]="checkboxChecked" />
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" [disabled]="!checkboxChecked()" (click)="screen.close(true)">
        {{ 'continue' | translate }}
      </button>
    </footer>
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
      max-inline-size: 400px;
      padding: 16px 20px;
    }
    h2,
    h3,
    p {
      margin: 0;
      font-size: inherit;
    }
    h2 {
      font-size: 16px;
    }
    p {
      color: var(--ink-second);
    }
    footer {
      display: flex;
      justify-content: end;
      gap: 8px;
    }
  `,
})
export class IntegrationInfoPopoverComponent {
  readonly integration = input.required<IntegrationKind>();
  /** The price of the network of buildings, already translated. */
  readonly content = input('');
  /**
   * Takes numbers as well as booleans; 0 hides the advice like false. It has an effect for `orulo`
   * alone.
   */
  readonly showReduceValue = input<boolean | 0 | 1>(false);
  /** The price of contacts' pictures, as HTML. */
  readonly contentPicture = input('');
  /**
   * Cancelling closes without a value, so the opener must read undefined as a refusal.
   */
  readonly screen = inject<Screen<boolean>>(Screen);

  /**
   * Starts unticked, which keeps the button for going on disabled until the user agrees.
   */
  protected readonly checkboxChecked = signal(false);
  protected readonly warning = computed(() => WARNINGS[this.integration()] ?? '');
}
