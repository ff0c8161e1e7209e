/*
 * Reads the agency's adverts, shows a card for each active one and opens the form to add or edit
 * them. Each answer first passes through `#arrived`, which defines the permission and may open the
 * form of the portal named in `mediaSourceName`. After the form has saved, the list is read again,
 * whereas a deleted advert is only replaced in the list that is already loaded.
 */
import { Component, computed, inject, model } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { MEDIUM_FORM, SLIM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { KeptReading } from '#core/requests/reading';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { Advert, AdvertList } from '../../advert';
import { AdvertsService } from '../../adverts.service';
import { AdvertCardItemComponent } from './advert-card-item.component';

/** A card for each portal of the agency, and one for each partner network. */
@Component({
  selector: 'portals-network',
  imports: [AdvertCardItemComponent, ReadingNoteComponent, SwitchFieldComponent, TranslatePipe],
  templateUrl: './portals-network.component.html',
  styleUrl: './portal-card.css',
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 16px;
    }
    .adding {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 12px;
    }
    .adding p {
      flex: 1 1 280px;
    }
  `,
})
export class PortalsNetworkComponent {
  /** The portal whose advert opens when the list has loaded. Then the name is cleared, so that it opens only once. */
  readonly mediaSourceName = model('');

  readonly #service = inject(AdvertsService);
  readonly #permissions = inject(PermissionStoreService);
  protected readonly navigation = inject(Navigation);
  /**
   * `tap` runs before the answer becomes the value of `list`, so `#arrived` must work with its
   * argument and not with `adverts`.
   */
  protected readonly list = new KeptReading(
    () => this.#service.getAdverts(true).pipe(tap((list) => this.#arrived(list))),
    'advert_error_get',
  );
  /**
   * Deleted adverts remain in the list and are left out only here. Until the first answer there
   * are no adverts.
   */
  protected readonly adverts = computed(
    () => this.list.value()?.adverts.filter(({ status }) => status === 'active') ?? [],
  );
  protected readonly mayChange = computed(
    () => !!this.#permissions.hasOneDefined({ permission_at: 'adverts', permissions_needed: ['true'] }),
  );

  constructor() {
    this.#permissions.rulesChanged.pipe(takeUntilDestroyed()).subscribe(() => void this.list.again());
  }

  protected async addPropertyAdvert(): Promise<void> {
    // The form gets the ids of the active portals as numbers, and beside them the whole list,
    // which includes deleted adverts.
    const mediaSourcesActive = this.adverts().map(({ media_source_id }) => Number(media_source_id));
    const saved = await this.navigation.openModal(
      'AdvertFormComponent',
      { mediaSourcesActive, adverts: this.list.value()?.adverts },
      MEDIUM_FORM,
    );
    // The result is falsy if nothing was saved, and otherwise `true` or the saved advert.
    if (!saved) return;
    // Not awaited, so the second form doesn't have to wait for the list.
    void this.list.again();
    // Leads can only be switched on after the portal knows the advert, so its form opens again.
    if (saved !== true) await this.advertForm(saved);
  }

  protected async advertForm({ db_key }: Advert): Promise<void> {
    if (await this.navigation.openModal('AdvertFormComponent', { advert_key: db_key! }, SLIM_FORM))
      void this.list.again();
  }

  /** Keep the deleted advert in the list, because adding its portal again activates it. */
  protected removeAdvert(deleted: Advert): void {
    // The replaced advert has the status "deleted", so `adverts` drops its card without a new
    // reading. A list that hasn't loaded stays undefined.
    this.list.value.update(
      (list) =>
        list && { ...list, adverts: list.adverts.map((one) => (one.db_key === deleted.db_key ? deleted : one)) },
    );
  }

  #arrived({ adverts, accessLevel }: AdvertList): void {
    // This must come first, because `mayChange` below depends on the level defined here.
    this.#permissions.define({ at: 'adverts', access_level: accessLevel ?? null });
    const asked = adverts.find(({ name }) => name === this.mediaSourceName());
    // Cleared after the search, which needs the name, and also if no advert matched or the user
    // may not change it. A later reading then opens nothing.
    this.mediaSourceName.set('');
    if (asked && this.mayChange()) void this.advertForm(asked);
  }
}
