/*
 * Lists the deal's participants in a panel whose actions go to the opened deal. The list is read
 * from the deal's signal in OpenedDeal, so the rows and the count follow when that signal changes.
 * Adding goes through edit, a click on a row goes to the contacts page, and removing is a save of
 * the changed list.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type DealParticipant, markedToGo } from '../../deal';
import { OpenedDeal } from '../opened-deal.service';
import { DealPanelRowComponent } from './deal-panel-row.component';
import { DealPanelComponent } from './deal-panel.component';

/** Other contacts who take part in the deal. */
@Component({
  selector: 'deal-participants-info',
  imports: [DealPanelComponent, DealPanelRowComponent, ProfileImageComponent, TranslatePipe],
  template: `
    @let participants = opened.deal().participants;
    <deal-panel
      [heading]="'participants' | translate"
      [count]="participants.length"
      [canAdd]="opened.canWrite()"
      (add)="opened.edit({ add_participants: true })"
    >
      @for (participant of participants; track participant.participant_id) {
        @let gone = participant.name === 'contact_not_found';
        <deal-panel-row
          [name]="gone ? (participant.name | translate) : participant.name"
          [canOpen]="!gone && participant.participant_type !== 'lead'"
          [canRemove]="opened.canWrite()"
          (opened)="openContact(participant)"
          (removed)="removeParticipant(participant)"
        >
          <profile-image [profileImageUrl]="participant.photo" [letterProfileImage]="gone ? '' : participant.name" />
          {{ participant.type }}
        </deal-panel-row>
      }
    </deal-panel>
  `,
})
export class DealParticipantsInfoComponent {
  protected readonly opened = inject(OpenedDeal);
  readonly #navigation = inject(Navigation);

  /**
   * The row's canOpen keeps this from running for leads and for participants named
   * contact_not_found. Both can still be removed.
   */
  protected openContact({ participant_type, code }: DealParticipant): void {
    // The page gets type and code joined in one text: type person and code 7 give person-7.
    void this.#navigation.push('contacts-page', { show: `${participant_type}-${code}` });
  }

  protected removeParticipant({ participant_id }: DealParticipant): void {
    // The list comes from the deal that save passes in, and the match is by participant_id, so two
    // participants with the same name stay apart.
    void this.opened.save(({ participants }) => ({
      participants: markedToGo(participants, (one) => one.participant_id === participant_id),
    }));
  }
}
