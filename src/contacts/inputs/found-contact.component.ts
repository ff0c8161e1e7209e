/*
 * Shows one found contact or user as a picture, a name line and an optional line of details. Both
 * texts are computed from the `contact` input, and the e-mail address stands in for a missing
 * name.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { contactName, type ContactSummary } from '../contact';

/** A search result: picture, name, and phone or e-mail address to distinguish contacts with the same name. */
@Component({
  selector: 'found-contact',
  imports: [ProfileImageComponent],
  template: `
    <profile-image [profileImageUrl]="contact().profile_image_url" [letterProfileImage]="name() || contact().email" />
    <span>
      <b>{{ name() || contact().email }}</b>
      @if (details()) {
        <small>{{ details() }}</small>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      flex: 1;
      min-inline-size: 0;
    }
    span {
      min-inline-size: 0;
    }
    b,
    small {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    b {
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
  `,
})
export class FoundContactComponent {
  readonly contact = input.required<FoundContact>();
  /** Whether to show the contact's tags too. */
  readonly showTags = input(false);
  readonly #texts = inject(TranslateUtils);
  protected readonly name = computed(() => contactName(this.contact()));
  protected readonly details = computed(() => {
    // `function` is a reserved word, so it needs another name as a variable.
    const { type, phone, emails, email, tags, function: work } = this.contact();
    // With `showTags`, a user tagged 'vip' gets ['user', 'vip']; without it there are no labels.
    const labels = [...(this.showTags() && type === 'user' ? ['user'] : []), ...(this.showTags() ? (tags ?? []) : [])];
    // The first of `emails` wins over `email`. Missing parts are dropped before joining, so a job
    // and a phone give 'Broker · 123' without stray separators. If nothing remains, the text is
    // empty and the template leaves the line out.
    return [...labels.map((label) => this.#texts.translateKnown(label)), work, phone?.number, emails?.[0] ?? email]
      .filter(Boolean)
      .join(' · ');
  });
}

/** A search result. Only users have `function` and `email`. */
export type FoundContact = Omit<ContactSummary, 'code'> & { code?: string; email?: string; function?: string };
