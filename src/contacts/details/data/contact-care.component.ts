/*
 * Derives from one contact what its care card needs: the manager's name, the remaining media
 * sources and whether the switches may be changed. These values are computed from the inputs and
 * follow them when another contact is set. The class saves nothing itself; changed fields go out
 * as a partial contact through the output.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { type PermissionEntry, PermissionStoreService, WRITE } from '#core/permissions/permission-store.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import type { Contact } from '../../contact';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { ValueListComponent } from '#widgets/details/value-list.component';

/** The manager, the shares, the media source and the privacy switch of a contact. */
@Component({
  selector: 'contact-care',
  imports: [
    DetailsCardComponent,
    LabelledValueComponent,
    LocalizedDatePipe,
    NgTemplateOutlet,
    SwitchFieldComponent,
    TranslatePipe,
    ValueListComponent,
  ],
  templateUrl: './contact-care.component.html',
  styleUrl: './contact-care.component.css',
})
export class ContactCareComponent {
  readonly contact = input.required<Contact>();
  readonly accessLevel = input<PermissionEntry>();
  readonly switched = output<Partial<Contact>>();

  readonly #permissions = inject(PermissionStoreService);
  /**
   * A plain signal that isn't tied to the contact, so a change of that input alone does not reset
   * it.
   */
  protected readonly expanded = signal(false);
  protected readonly onPhone = computed(() => screenType() === ScreenType.phone);
  /**
   * Undefined if the contact has no manager, or if the manager has no user.
   */
  protected readonly manager = computed(() => this.contact().manager?.user?.fullname);
  /**
   * Filtering makes a new array, so sources marked as deleted stay in the contact itself.
   */
  protected readonly sources = computed(() => this.contact().media_sources.filter(({ action }) => action !== 'delete'));
  /** A revision has no access level, so nothing can be changed. */
  protected readonly canSwitch = computed(() => {
    // Without a level the answer is false and the permission store is not asked. With one, the
    // level's own area is checked for any of the write permissions.
    const level = this.accessLevel();
    return (
      !!level &&
      this.#permissions.hasOneDefined({
        permission_at: level.at,
        permissions_needed: WRITE,
      })
    );
  });
}
