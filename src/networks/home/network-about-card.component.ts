/*
 * Renders one row for the agency itself, with its logo, its name and a menu button. Clicking the
 * row or choosing an action is passed to the host through outputs, except for the properties,
 * which this component opens itself through Navigation. It holds no state of its own: name and
 * logo are computed from the input.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { RealEstate } from '#core/agency/real-estate';
import { pictureAt } from '#core/files/picture-size';
import { Navigation } from '#core/navigation/navigation.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { NetworkActions } from '../inputs/network-actions.service';

/** The entry of the user's own agency, above its networks. */
@Component({
  selector: 'network-about-card',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    <div class="row" [class.selected]="selected()">
      <button type="button" [attr.aria-current]="selected() || null" (click)="onSelectRealEstate.emit()">
        <profile-image [profileImageUrl]="logo()" [letterProfileImage]="realEstateCompany().charAt(0)" />
        <span class="lines">
          <b>{{ realEstateCompany() }}</b>
          <small>{{ 'network_own_agency' | translate }}</small>
        </span>
      </button>
      <button
        type="button"
        class="icon-button"
        aria-haspopup="menu"
        [attr.aria-label]="('actions' | translate) + ': ' + realEstateCompany()"
        (click)="showSubmenu($event)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    </div>
  `,
  styleUrls: ['../inputs/entry.css', './list-row.css'],
  styles: `
    @media (min-width: 1024px) {
      :host {
        padding-block: 8px;
        border-width: 0 0 1px;
        border-radius: 0;
      }
    }
  `,
  host: { class: 'card' },
})
export class NetworkAboutCardComponent {
  readonly realEstate = input.required<RealEstate>();
  /**
   * Sets the row's class and aria-current. The template turns false into null, which removes the
   * attribute instead of writing "false".
   */
  readonly selected = input(false);
  readonly onSelectRealEstate = output();
  readonly onShowNetworkAbout = output<RealEstate>();

  readonly #navigation = inject(Navigation);
  readonly #actions = inject(NetworkActions);
  protected readonly logo = computed(() => pictureAt(this.realEstate().logotype_image_url, 40));
  /**
   * An empty trade mark counts as missing because of the ||, so the company name takes over. If
   * that is undefined, the empty default keeps the charAt(0) in the template from failing.
   */
  protected readonly realEstateCompany = computed(() => {
    const { trade_mark, company_name = '' } = this.realEstate();
    return trade_mark || company_name;
  });

  /**
   * A result other than these two actions does nothing. The agency is read after the choice, so
   * the output carries the input's value at that moment.
   */
  async showSubmenu(event: Event): Promise<void> {
    const action = await this.#actions.choose(event, ['about', 'properties_available']);
    if (action === 'about') this.onShowNetworkAbout.emit(this.realEstate());
    if (action === 'properties_available') void this.#navigation.push('properties-page');
  }
}
