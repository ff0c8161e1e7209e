/*
 * Shows one team with its members and a menu to edit or delete it. The team comes in through a
 * required input, and the component changes no team itself: the edit and delete work goes to
 * `AgencyPeople`, and the outcome leaves through an output, so the parent decides what to show
 * next. Clicking a member pushes that person's profile page by nickname, which is why members
 * without a nickname get a disabled button.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { UserTeam } from '#core/user/user-team';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { DetailsBarComponent } from '#widgets/details/details-bar.component';
import { RecordButtonsComponent } from '#widgets/details/record-buttons.component';
import { DetailsFrameComponent } from '#widgets/details/details-frame.component';
import { PersonLinkComponent } from '#widgets/details/person-link.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { AgencyPeople } from './agency-people.service';

@Component({
  selector: 'user-team-profile',
  imports: [
    DetailsBarComponent,
    RecordButtonsComponent,
    DetailsCardComponent,
    DetailsFrameComponent,
    ItemEmptyMessageComponent,
    PageBackButtonComponent,
    PersonLinkComponent,
    ProfileImageComponent,
    TranslatePipe,
  ],
  template: `
    @let team = teamProfile();
    <details-frame #frame>
      <details-bar bar [name]="team.name" [nameShown]="frame.scrolled()">
        <page-back-button (closeClick)="onCloseDetails.emit()" />
        <record-buttons (menuOpened)="showSubmenu($event)" />
      </details-bar>
      <div head class="head">
        <profile-image [letterProfileImage]="team.name" />
        <div>
          <h2>{{ team.name }}</h2>
          <p>{{ 'team' | translate }}</p>
        </div>
      </div>
      <details-card [heading]="'users' | translate">
        <div class="members">
          @for (member of team.users; track member.db_id) {
            <button
              personLink
              [picture]="member.profile_image_url"
              [letters]="member.name"
              [disabled]="!member.nickname"
              (click)="navigation.push('user-profile', { nickname: member.nickname })"
            >
              <b>{{ member.name }}</b>
            </button>
          } @empty {
            <item-empty-message icon="groups" message="no_user_found_on_team" />
          }
        </div>
      </details-card>
    </details-frame>
  `,
  styleUrl: '../details-head.css',
  styles: `
    .members {
      margin-block-start: 12px;
    }
    @media (min-width: 720px) {
      .head {
        border-block-end: 1px solid var(--line);
      }
      details-card {
        max-inline-size: 720px;
        margin: 20px 32px;
      }
    }
  `,
})
export class UserTeamProfileComponent {
  readonly teamProfile = input.required<UserTeam>();
  /**
   * Emitted by the back button. The component doesn't hide itself, so the parent has to drop the
   * team.
   */
  readonly onCloseDetails = output();
  /** Emits the saved team, or nothing after it was deleted. */
  readonly onTeamUpdated = output<UserTeam | undefined>();

  readonly #people = inject(AgencyPeople);
  protected readonly navigation = inject(Navigation);

  /**
   * Opens the menu at the clicked button and waits for the choice, then for the chosen action.
   * Both later steps are skipped if no item comes back, because `item?.name` then matches neither
   * name.
   */
  protected async showSubmenu(event: Event): Promise<void> {
    // Each name serves as the icon too, so 'edit' becomes `{ icon: 'edit', name: 'edit', enabled:
    // true }`. The comparisons below rely on the same two names.
    const items = ['edit', 'delete'].map((name) => ({ icon: name, name, enabled: true }));
    const item = await this.navigation.openPopover(
      PopoverMenuComponent,
      { items },
      { event, style: 'popover-toolbar' },
    );
    // `saved` is false unless 'edit' was chosen. Otherwise it holds the result of `editTeam`,
    // which is falsy if nothing was saved. The input is read after the menu closes, so the team
    // shown at that moment is edited.
    const saved = item?.name === 'edit' && (await this.#people.editTeam(this.teamProfile()));
    const deleted = item?.name === 'delete' && (await this.#people.deleteTeam(this.teamProfile()));
    // After an edit this emits the saved team. After a deletion `saved` is false, so `false ||
    // undefined` emits undefined, which listeners take as the sign of a deletion. If neither
    // action gave a result, nothing is emitted.
    if (saved || deleted) this.onTeamUpdated.emit(saved || undefined);
  }
}
