/*
 * Passes a contact's picture and title to the profile image and links it to the contact's page.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { TimelineLink } from '../timeline-item';
import { EntryLinkDirective } from './entry-link.directive';
import { contactTarget } from './entry-targets';

/** The picture of the entry's contact. Opens the contact. */
@Component({
  selector: 'contact-avatar',
  imports: [EntryLinkDirective, ProfileImageComponent, TranslatePipe],
  template: `
    <profile-image
      classCss="image-contact"
      [profileImageUrl]="contact().profile_image_url"
      [letterProfileImage]="contact().title"
      [entryLink]="target()"
      [title]="target() ? ('view contact' | translate) : ''"
    />
  `,
  styles: `
    :host {
      display: flex;
      --size: 32px;
    }
  `,
})
export class ContactAvatarComponent {
  readonly contact = input.required<TimelineLink>();

  /**
   * Found from the type and code of the link. If there is no target, the template leaves the
   * tooltip empty too, so that the picture doesn't announce a page that it can't open.
   */
  protected readonly target = computed(() => contactTarget(this.contact().type, this.contact().link_code));
}
