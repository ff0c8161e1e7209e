/*
 * Draws the bar above a property and turns its menu into actions. A menu click goes through
 * `showSubmenu`, which builds the items for the property and access level, to `#offer`, which
 * opens the popover and runs the chosen item. Editing, cloning and deleting are only announced to
 * the parent, while sharing, offer letters, unit editing and the list of matching deals start
 * here. The access level decides which items are enabled and is also handed to the permission
 * store.
 */
import { Component, computed, effect, inject, injectAsync, input, output, untracked } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { MEDIUM, SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { type PermissionEntry, PermissionStoreService } from '#core/permissions/permission-store.service';
import { Device } from '#platform/device/device';
import { DetailsBarComponent } from '#widgets/details/details-bar.component';
import { RecordButtonsComponent } from '#widgets/details/record-buttons.component';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { isValidDbId, type Property } from '../../property';
import { PropertiesService } from '../../properties.service';
import { mayDelete, mayWrite } from '../opened-property';
import { PropertyActions } from '../property-actions.service';
import { getPropertyUrlShare } from '../share-address';

/**
 * Each item carries its own handler, so `#offer` can run the popover's result without knowing
 * which item it is.
 */
type Action = PopoverMenuItem & { run: () => unknown };

/** The toolbar of a property: back, its address, the number of matching deals, and its actions. */
@Component({
  selector: 'property-toolbar',
  imports: [DetailsBarComponent, PageBackButtonComponent, RecordButtonsComponent, TranslatePipe],
  template: `
    <details-bar class="toolbar">
      @if (showBackButton()) {
        <page-back-button (closeClick)="closed.emit()" />
      }
      <h1 [class.hasBackButton]="showBackButton()">{{ heading() ?? property()?.address }}</h1>
      @if (saving()) {
        <span end class="saving" role="status">{{ 'saving' | translate }}...</span>
      }
      @if (dealsMatch(); as count) {
        <button
          end
          type="button"
          class="icon-button"
          [title]="'property_deals_match' | translate: { count }"
          [attr.aria-label]="'property_deals_match' | translate: { count }"
          (click)="showDealsMatch()"
        >
          <span class="alert-match"></span>
          <img alt="" src="assets/icon/arrow-in-the-target.svg" />
        </button>
      }
      @if (showMenu()) {
        <record-buttons [menuReady]="!!accessLevel()" (menuOpened)="showSubmenu($event)" />
      }
    </details-bar>
  `,
  styleUrl: './photo-bar.css',
})
export class PropertyToolbarComponent {
  readonly property = input<Property>();
  /** Replaces the property's address. */
  readonly heading = input<string>();
  readonly propertyDatabase = input('');
  /** Undefined until the whole record has been read. */
  readonly accessLevel = input<PermissionEntry>();
  readonly showMenu = input(true);
  readonly showBackButton = input(false);
  readonly saving = input(false);
  readonly closed = output();
  readonly edit = output();
  readonly delete = output();
  readonly cloneProperty = output();
  readonly refreshSalesMirror = output();

  readonly #actions = inject(PropertyActions);
  readonly #navigation = inject(Navigation);
  readonly #permissions = inject(PermissionStoreService);
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  readonly #properties = inject(PropertiesService);
  /**
   * The sharing module loads at the first call of `#sharing()`, so each use has to await it.
   */
  readonly #sharing = injectAsync(() => import('../../list/property-sharing.service').then((m) => m.PropertySharing));

  /**
   * Passes on just the key, so a new record object with the same `db_id` doesn't cause another
   * count. A key that `isValidDbId` rejects becomes undefined.
   */
  readonly #matched = computed(() => {
    const id = this.property()?.db_id;
    return isValidDbId(id) ? id : undefined;
  });
  protected readonly dealsMatch = rxResource({
    // Undefined params keep the resource idle, without a request. A new key or database starts a
    // new count. The button in the template needs a truthy count, so it stays hidden for 0 as well
    // as while loading.
    params: () => (this.#matched() ? { id: this.#matched()!, database: this.propertyDatabase() } : undefined),
    stream: ({ params }) =>
      this.#properties.getPropertyDealsMatch(params.id, params.database).pipe(map(({ count }) => count)),
  }).value;

  constructor() {
    effect(() => {
      const level = this.accessLevel();
      // `untracked` keeps the effect dependent on the level alone, whatever signals `define`
      // reads. While the level is undefined, the store isn't told anything and keeps the level it
      // had.
      if (level) untracked(() => this.#permissions.define(level));
    });
  }

  protected showDealsMatch(): void {
    // The assertion holds because the button exists only with a count, and a count needs a
    // property with a valid key.
    const params = { property: this.property()!, database: this.propertyDatabase() };
    void this.#navigation.openModal('DealsMatchingProfileComponent', params, MEDIUM);
  }

  protected showSubmenu(event: Event): Promise<void> {
    // Has to be read before anything is awaited, because the browser clears `currentTarget` once
    // the event has been dispatched. The element then anchors the popover and the offer letter's
    // question.
    const element = event.currentTarget as Element;
    const property = this.property()!;
    const link = { name: 'share_link', icon: 'share', enabled: true, run: () => this.#shareProperty(property) };
    // A `network` property offers only its link, whatever the access level says.
    if (property.network) return this.#offer([link], element);
    // An undefined level counts as no right, so these items are disabled until it is known. With
    // 'read_write', editing, cloning and units are enabled but deleting is not;
    // 'read_write_delete' and 'admin' enable them all.
    const writes = mayWrite(this.accessLevel()?.access_level);
    // A building uses the same `cloneProperty` output under another label, so the parent has to
    // tell the two cases apart.
    const clone = { name: property.building ? 'create_unities' : 'clone', icon: 'content_copy', enabled: writes };
    const units = { name: 'property_reply_all_unities', icon: 'home', enabled: writes };
    const deletes = mayDelete(this.accessLevel()?.access_level);
    const items: (Action | false)[] = [
      { name: 'edit', icon: 'edit', enabled: writes, run: () => this.edit.emit() },
      { ...clone, run: () => this.cloneProperty.emit() },
      property.building && { ...units, run: () => this.#editUnits(property) },
      {
        name: 'share_on_whatsapp',
        type: 'image_text',
        enabled: true,
        run: async () => (await this.#sharing()).whatsappSharing([property]),
      },
      {
        name: 'share_on_email',
        icon: 'mail',
        enabled: true,
        run: async () => (await this.#sharing()).sendEmail([property]),
      },
      {
        name: 'offer_letter',
        type: 'offer_letter',
        enabled: true,
        run: () => this.#showofferLetterSubmenu(property, element),
      },
      link,
      { name: 'delete', icon: 'delete', enabled: deletes, run: () => this.delete.emit() },
    ];
    // Drops the `false` that stands in for the units item when the property isn't a building.
    return this.#offer(
      items.filter((item) => !!item),
      element,
    );
  }

  async #showofferLetterSubmenu(property: Property, element: Element): Promise<void> {
    const sharing = await this.#sharing();
    // The question appears where the menu button is, since the popover that held the chosen item
    // isn't its anchor.
    const withMyUser = await sharing.askWithMyUser(element.getBoundingClientRect());
    // `false` is an answer, too, so only undefined ends this without a report. A truthiness check
    // would lose the "no".
    if (withMyUser !== undefined) await sharing.offerLetterReport([property], withMyUser);
  }

  async #offer(items: Action[], element: Element): Promise<void> {
    const style = 'popover-toolbar property-details';
    const action = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { element, style });
    // Without a chosen item there is nothing to run. The handler is awaited, so its failure
    // rejects the promise of `showSubmenu`.
    await action?.run();
  }

  async #editUnits(building: Property): Promise<void> {
    // The sales mirror is announced as outdated only when the table has saved units, not after it
    // was merely opened.
    if (await this.#actions.editUnits(building, this.accessLevel()?.access_level)) this.refreshSalesMirror.emit();
  }

  async #shareProperty(property: Property): Promise<void> {
    const address = getPropertyUrlShare(property);
    // Without an address the system would share the one of this page.
    if (address && this.#platform.isInstalledApp && this.#device.canShare) return this.#device.share({ url: address });
    // Reached outside the installed app, on devices that can't share, and when there is no
    // address. The dialog gets `address` as it is, so it has to cope with a missing one.
    const { ShareLinkComponent } = await import('../share-link.component');
    await this.#navigation.openModal(ShareLinkComponent, { address }, SMALL);
  }
}
