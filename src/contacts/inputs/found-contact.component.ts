import { Component, computed, inject, input } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { contactName, type ContactSummary } from '../contact';

/** A contact or user as searches list them: picture, name, and how to tell them from their namesakes. */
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
  /** The contact's tags stand beside the ways to reach them. */
  readonly showTags = input(false);
  readonly #texts = inject(TranslateUtils);
  protected readonly name = computed(() => contactName(this.contact()));
  protected readonly details = computed(() => {
    const { type, phone, emails, email, tags, function: work } = this.contact();
    const labels = this.showTags()
      ? [...(type === 'user' ? ['user'] : []), ...(tags ?? []).filter((tag) => tag !== 'contact')]
      : [];
    return [...labels.map((label) => this.#texts.translateKnown(label)), work, phone?.number, emails?.[0] ?? email]
      .filter(Boolean)
      .join(' · ');
  });
}

/** A row of a search; users bring what they do and their one address. */
export type FoundContact = Omit<ContactSummary, 'code'> & { code?: string; email?: string; function?: string };
