/*
 * Shows the reserves and proposals of the open deal in a panel and offers adding, opening and
 * deleting them. The records, the deal and the write permission come from the shared OpenedDeal,
 * while the permission rules narrow what may be added or removed. The work itself is done by a
 * modal or by the reserve actions, and a truthy result leads to #changed(), which reads the list
 * again instead of editing it here.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { CurrentUserService } from '#core/user/current-user.service';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { OpenedDeal } from '../details/opened-deal.service';
import { DealPanelRowComponent } from '../details/panels/deal-panel-row.component';
import { DealPanelComponent } from '../details/panels/deal-panel.component';
import { type PropertyReserve, PropertyReserveParentPage } from '../property-reserve';
import { ReserveActions } from './reserve-actions.service';
import { addressOf, latestFirst, mayChangeReserve, mayReserve, reserveParamsOf } from './reserve-rules';
import { ReserveStatusComponent } from './reserve-status.component';

/** The reserves and proposals of the open deal, the latest first. */
@Component({
  selector: 'deal-reserves',
  imports: [
    DealPanelComponent,
    DealPanelRowComponent,
    LocalizedDatePipe,
    ProfileImageComponent,
    ReserveStatusComponent,
    TranslatePipe,
    ViewMoreComponent,
  ],
  template: `
    <deal-panel
      [heading]="('reserves' | translate) + ' & ' + ('proposals' | translate)"
      [count]="reserves().length"
      [canAdd]="canAdd()"
      (add)="addPropertyReserve()"
    >
      @if (opened.reservesState() === 'failed') {
        <p role="alert">
          {{ 'reserves_not_loaded' | translate }}
          <button type="button" class="text-link" (click)="opened.readReserves()">{{ 'try_again' | translate }}</button>
        </p>
      }
      <view-more #more [items]="reserves()">
        @for (reserve of more.shown(); track reserve.db_id) {
          <deal-panel-row
            [name]="addressOf(reserve.property)"
            [canOpen]="opened.canWrite()"
            [canRemove]="canRemove(reserve)"
            (opened)="reserveDetail(reserve, $index)"
            (removed)="deleteReserve(reserve)"
          >
            <profile-image
              [isProperty]="true"
              [profileImageUrl]="reserve.property?.image_url"
              [showIconMoney]="reserve.property?.property_situation === 'with_deed'"
            />
            {{ reserve.start | localizedDate: 'dd/MM/yy' }} {{ reserve.start | localizedDate: 'shortTime' }}
            {{ 'date_to' | translate }}
            {{ reserve.end | localizedDate: 'dd/MM/yy' }} {{ reserve.end | localizedDate: 'shortTime' }}
            <reserve-status [reserve]="reserve" />
          </deal-panel-row>
        }
      </view-more>
    </deal-panel>
  `,
  styles: `
    p {
      margin: 0 18px 12px;
      color: var(--danger);
    }
  `,
})
export class DealReservesComponent {
  protected readonly opened = inject(OpenedDeal);
  readonly #actions = inject(ReserveActions);
  readonly #navigation = inject(Navigation);
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;

  /**
   * A template reaches just the members of its class, so the imported function needs this field.
   */
  protected readonly addressOf = addressOf;
  /**
   * Sorted anew whenever the deal's reserves change. Its length also decides on canAdd: a deal
   * with the status 'win' and 0 reserves may still get one, but with 1 reserve it may not get
   * another.
   */
  protected readonly reserves = computed(() => latestFirst(this.opened.reserves()));
  /** Won deals need no further reserves. */
  protected readonly canAdd = computed(
    () =>
      this.opened.canWrite() &&
      mayReserve(this.#rules()) &&
      !(this.opened.deal().status === 'win' && this.reserves().length),
  );

  /**
   * Write access to the deal isn't enough: the reserve rules must also let this user change this
   * particular reserve.
   */
  protected canRemove(reserve: PropertyReserve): boolean {
    return this.opened.canWrite() && mayChangeReserve(this.#rules(), this.#user()?.uid, reserve);
  }

  /**
   * The form closes with the saved record, so leaving it without saving gives nothing and the list
   * stays as it is.
   */
  protected async addPropertyReserve(): Promise<void> {
    const params = reserveParamsOf(this.opened.deal(), this.opened.contact());
    if (await this.#navigation.openModal('PropertyReserveFormComponent', params, SLIM)) this.#changed();
  }

  protected async reserveDetail(reserve: PropertyReserve, reserveIndex: number): Promise<void> {
    // The deal's value goes along because the form uses it for a reserve that becomes a proposal
    // and has no value of its own.
    const from = { parentPage: PropertyReserveParentPage.deal, dealValue: this.opened.deal().value };
    if (await this.#actions.openDetails({ reserve, reserveIndex, ...from })) this.#changed();
  }

  protected async deleteReserve(reserve: PropertyReserve): Promise<void> {
    if (await this.#actions.delete(reserve)) this.#changed();
  }

  /**
   * Common end of adding, changing and deleting. The deal's history is marked as changed together
   * with the list. The read isn't awaited, so the caller finishes before the new list is there.
   */
  #changed(): void {
    this.opened.historyChanged();
    void this.opened.readReserves();
  }
}
