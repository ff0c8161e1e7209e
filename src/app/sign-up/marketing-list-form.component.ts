/*
 * Renders a hidden form with the user's data and submits it once the account is reported as
 * created. The form's `target` names the hidden frame, which receives the reply. Without a
 * configured address neither is rendered, and the effect ends early.
 */
import { Component, effect, type ElementRef, input, viewChild } from '@angular/core';
import { settings } from '#platform/settings';
import type { SignupUser } from './signup';

/**
 * Adds the new user to an external mailing list. Submits the list's own form into a hidden frame, so that the page
 * stays.
 */
@Component({
  selector: 'marketing-list-form',
  template: `
    @if (address) {
      <form #list hidden method="post" target="marketing-list" [action]="address">
        <input name="email" [value]="email()" />
        <input name="firstname" [value]="profile().firstname" />
        <input name="lastname" [value]="profile().lastname" />
        <input name="phone" [value]="phone()" />
        <input type="radio" id="field_18Masculino" name="field[18]" value="Masculino" />
        <input type="radio" id="field_18Feminino" name="field[18]" value="Feminino" />
      </form>
      <iframe hidden sandbox name="marketing-list" title=""></iframe>
    }
  `,
})
export class MarketingListFormComponent {
  /** Set it to true when the account is created. */
  readonly submitActiveCampaign = input(false);
  readonly male = input(true);
  readonly email = input('');
  readonly profile = input.required<SignupUser>();
  protected readonly address = settings.marketingListUrl;
  protected readonly list = viewChild<ElementRef<HTMLFormElement>>('list');

  constructor() {
    // Depends on the form, the flag and `male`. The other inputs are read by the template alone,
    // so their changes don't submit anything.
    effect(() => {
      const form = this.list()?.nativeElement;
      if (!form || !this.submitActiveCampaign()) return;
      // Must come before `submit()`, since the browser leaves unchecked radio buttons out of the
      // posted data.
      form.querySelector<HTMLInputElement>(this.male() ? '#field_18Masculino' : '#field_18Feminino')!.checked = true;
      form.submit();
    });
  }

  /**
   * Sends the first phone only: '+55' and '123' become '+55 123', and an empty list gives an empty
   * text.
   */
  protected phone(): string {
    const [phone] = this.profile().phones;
    return phone ? `${phone.country_code} ${phone.number}` : '';
  }
}
