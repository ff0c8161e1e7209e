import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { ContactLink } from '../../contact';
import { DetailsCardComponent } from '#widgets/details/details-card.component';

/** A link that was taken away, or that nobody has saved, isn't shown. */
export function isListed({ id, action }: ContactLink): boolean {
  return !!id && action !== 'DELETE';
}

/** The name of a contact that doesn't exist any more. */
const GONE = 'contact_not_found';

/** The people and organizations that belong to a contact. */
@Component({
  selector: 'contact-association',
  imports: [DetailsCardComponent, ProfileImageComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    <details-card [heading]="'links' | translate">
      <ul>
        @for (link of links(); track link.entry.id) {
          <li>
            <button type="button" [disabled]="!link.show" (click)="open(link.show)">
              <profile-image
                classCss="image-contact"
                [profileImageUrl]="link.entry.profile_image_url"
                [letterProfileImage]="link.show && link.entry.name"
              />
              <span>
                @if (link.of) {
                  <small>{{ link.entry.associate_type | translateKnown }} {{ 'of' | translate }}</small>
                }
                <b>{{ link.entry.name === gone ? (gone | translate) : link.entry.name }}</b>
                @if (!link.of) {
                  <small>{{ link.entry.associate_type | translateKnown }}</small>
                }
              </span>
              @if (link.show) {
                <i class="icon" aria-hidden="true">chevron_right</i>
              }
            </button>
          </li>
        }
      </ul>
    </details-card>
  `,
  styles: `
    ul {
      margin: 8px 0 0;
      padding: 0;
      list-style: none;
    }
    li {
      border-block-start: 1px solid var(--line);
    }
    button {
      --size: 36px;
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      min-block-size: var(--row);
      padding: 8px 12px 8px 18px;
      text-align: start;
    }
    button:enabled:hover {
      background: var(--field);
    }
    button:focus-visible {
      outline-offset: -3px;
    }
    span {
      flex: 1;
      min-inline-size: 0;
    }
    b,
    small {
      display: block;
      overflow-wrap: anywhere;
    }
    b {
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
    .icon {
      color: var(--ink-quiet);
    }
    @media (max-width: 719px) {
      button {
        padding-inline-start: 16px;
      }
    }
  `,
})
export class ContactAssociationComponent {
  readonly personsAssociated = input<readonly ContactLink[]>([]);
  readonly organizationsAssociated = input<readonly ContactLink[]>([]);
  /** The persons who have linked themselves to this contact. */
  readonly AssociatedWith = input<readonly ContactLink[]>([]);

  readonly #navigation = inject(Navigation);
  protected readonly gone = GONE;
  protected readonly links = computed(() => [
    ...this.AssociatedWith()
      .filter(isListed)
      .map((entry) => ({ entry, of: true, show: showOf(entry, 'person') })),
    ...this.personsAssociated()
      .filter(isListed)
      .map((entry) => ({ entry, of: false, show: showOf(entry, 'person') })),
    ...this.organizationsAssociated()
      .filter(isListed)
      .map((entry) => ({ entry, of: false, show: showOf(entry, 'organization') })),
  ]);

  protected open(show: string): void {
    void this.#navigation.push('contacts-page', { show });
  }
}

/** What the contacts page opens the linked contact by; nothing for one that is gone. */
function showOf({ code, name, type }: ContactLink, kind: 'person' | 'organization'): string {
  if (!code || name === GONE) return '';
  return `${type === 'organization' ? type : kind}-${code}`;
}
