/*
 * Offers to fetch profile pictures for the contacts that have none and shows a price range for it.
 * The count of such contacts in the field tree feeds picturePrices, and the formatted prices go
 * into one description, which both the section and the popover show. Confirming the popover flips
 * sync_all in the form; no request is made here. The section appears only while the integration is
 * active and its fields aren't disabled.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslateUtils } from '#core/language/translate-utils';
import { MasksService } from '#core/masks/masks.service';
import { Navigation } from '#core/navigation/navigation.service';
import type { ProfilePicture } from '../../integration';
import { IntegrationInfoPopoverComponent } from '../integration-info-popover.component';
import { SECTION_PARTS } from '../section-parts';
import { picturePrices } from './picture-prices';

@Component({
  selector: 'integration-profile-picture',
  imports: [SECTION_PARTS],
  template: `
    <form-section heading="integration_how_it_works">
      <p>{{ 'profile_picture_description' | translate }}</p>
    </form-section>
    @if (profile_picture().active().value() && !profile_picture()().disabled()) {
      <form-section heading="profile_picture_existing_contacts">
        <p [innerHTML]="syncAllButtonDescription()"></p>
        @if (syncAll()) {
          <p class="good" role="status">{{ 'profile_picture_sync_on_save' | translate }}</p>
        }
        <button type="button" class="button" (click)="openModal($event)">
          <i class="icon" aria-hidden="true">{{ syncAll() ? 'close' : 'sync' }}</i>
          {{
            (syncAll() ? 'cancel_sync_all_existing_contacts_button' : 'sync_all_existing_contacts_button') | translate
          }}
        </button>
      </form-section>
    }
  `,
  styleUrl: '../section.css',
})
export class IntegrationProfilePictureComponent {
  readonly profile_picture = input.required<FieldTree<ProfilePicture>>();
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #masks = inject(MasksService);

  protected readonly syncAll = computed(() => this.profile_picture().sync_all().value());
  /**
   * Recomputed when the count of contacts changes. For 200 contacts, picturePrices starts from 200
   * * 0.1 = 20 for the highest price and takes 50 percent of that for the lowest.
   */
  protected readonly syncAllButtonDescription = computed(() => {
    const contacts = this.profile_picture().contacts_without_profile_image().value();
    const { lowest, highest } = picturePrices(contacts);
    // The order matters: the first price becomes min_value and the second max_value in the
    // translated text.
    const [min_value, max_value] = [lowest, highest].map((price) => this.#masks.maskFloatFormat(price));
    return this.#texts.getTranslation('sync_all_existing_contacts_button_description', {
      contacts,
      min_value,
      max_value,
    });
  });

  protected async openModal(event: Event): Promise<void> {
    const params = { integration: 'profile_picture', contentPicture: this.syncAllButtonDescription() } as const;
    const options = { event, style: 'integration-popover' };
    const confirmed = await this.#navigation.openPopover(IntegrationInfoPopoverComponent, params, options);
    // Closing the popover without confirming leaves the choice alone. One button both requests and
    // cancels, so the new value is the opposite of the current one: false becomes true, and a
    // second confirmed click makes it false again.
    if (confirmed) this.profile_picture().sync_all().value.set(!this.syncAll());
  }
}
