/*
 * Shows one advert with its plans and saves the changes made on its card. `#stored` holds the last
 * known record, and `shown` lays the pending edits over it, so the card changes before the server
 * has answered. Publishing, adding, removing and deleting all go through `#updateAdvert`, which
 * reads the advert again, applies the edit and sends the whole record. The options menu waits for
 * queued writes before it acts.
 */
import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { type Advert, type AdvertedProperty, type AdvertPlan, shownPlans } from '../../advert';
import { AdvertsService } from '../../adverts.service';
import { type Edit, PendingEdits } from '../pending-edits';
import { withoutProperty, withProperties } from './advert-edits';
import { AdvertPlanComponent } from './advert-plan.component';

const OPTIONS = [
  { name: 'edit', icon: 'edit', enabled: true },
  { name: 'advert_log_title', icon: 'receipt_long', enabled: true },
  { name: 'delete', icon: 'delete', enabled: true },
];

/** The card of a portal: its plans, and the properties in them. */
@Component({
  selector: 'advert-card-item',
  imports: [AdvertPlanComponent, SwitchFieldComponent, TranslatePipe],
  templateUrl: './advert-card-item.component.html',
  styleUrl: './portal-card.css',
  styles: `
    :host {
      display: block;
      overflow: hidden;
    }
    .leads {
      margin-inline-start: 8px;
      padding: 2px 8px;
      border-radius: 10px;
      background: var(--good-ground);
      color: var(--good);
      font-size: 12px;
      font-weight: 550;
      letter-spacing: 0;
      vertical-align: 2px;
      white-space: nowrap;
    }
    .plans {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(320px, 100%), 1fr));
      gap: 1px;
    }
    advert-plan {
      box-shadow: 0 0 0 1px var(--line);
    }
  `,
  host: { class: 'card', role: 'article', '[attr.aria-label]': 'advert().name' },
})
export class AdvertCardItemComponent {
  readonly advert = input.required<Advert>();
  readonly mayChange = input(false);
  readonly edit = output<void>();
  readonly deletedAdvert = output<Advert>();

  readonly #service = inject(AdvertsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #picker = inject(PropertyPicker);
  readonly #edits = new PendingEdits<Advert>();
  /**
   * A successful write sets this signal, and a new `advert` from the parent replaces whatever was
   * set.
   */
  readonly #stored = linkedSignal(this.advert);
  protected readonly shown = computed(() => this.#edits.over(this.#stored()));
  protected readonly plans = computed(() => shownPlans(this.shown()));

  protected async showOptions(event: Event): Promise<void> {
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items: OPTIONS }, { event });
    if (!chosen) return;
    // Changes that are still being sent must finish first, or the form, the deletion or the log
    // could start from a state without them.
    await this.#edits.whenSettled();
    if (chosen.name === 'edit') this.edit.emit();
    else if (chosen.name === 'delete') await this.#delete();
    else await this.#showLog();
  }

  protected publishAll(all_properties: boolean): void {
    void this.#updateAdvert((advert) => ({ ...advert, all_properties }));
  }

  protected async addProperties({ name, quantity, properties }: AdvertPlan): Promise<void> {
    // Only the free places can be filled: a plan for 10 properties that has 7 allows 3 more. An
    // unlimited plan passes no maximum at all.
    const chosen = await this.#picker.pickMany({
      statusOnly: true,
      ...(!this.shown().unlimited_plan && { maxSelection: quantity - properties.length }),
    });
    // Copies just the fields that an advert keeps of a property, so that the rest of the chosen
    // record isn't saved with the advert.
    const added = chosen.map(
      ({ code, address, address_complement, active, status, cover_photo }): AdvertedProperty => ({
        code,
        address,
        address_complement,
        active,
        status,
        cover_photo,
      }),
    );
    // If nothing was chosen, no request is sent.
    if (added.length) await this.#updateAdvert(withProperties(name, added));
  }

  protected removeProperty({ code }: AdvertedProperty, plan: AdvertPlan): void {
    void this.#updateAdvert(withoutProperty(plan.name, code));
  }

  /** Adverts are saved as a whole, so apply the change to the latest state from the server. */
  async #updateAdvert(edit: Edit<Advert>): Promise<boolean> {
    // The advert must have been saved before, as it needs a key. The key is read now and not when
    // the write's turn comes, so a new `advert` input can't direct the write to another record.
    const key = this.advert().db_key!;
    const write = async (): Promise<Advert> => {
      // The same edit runs here on the server's record and in `shown` on the stored one. It must
      // therefore return a new object and work on any state of the advert, not only on the one the
      // user saw.
      const advert = edit(await firstValueFrom(this.#service.getAdvert(key)));
      await firstValueFrom(this.#service.update(advert));
      return advert;
    };
    // The record that was sent becomes the stored one, so the card also takes over what others had
    // changed on the server. After a failure `#stored` stays as it was and the card falls back to
    // it.
    const written = await this.#edits.run(edit, write, (advert) => this.#stored.set(advert));
    if (!written) this.#notices.error('advert_error_save');
    return written;
  }

  async #delete(): Promise<void> {
    const question = {
      title: 'advert_delete_title',
      message: 'advert_delete_question',
      params: { name: this.advert().name },
    };
    if (!(await this.#dialogs.confirmDeletion(question))) return;
    // Deleting is an update like the others, which marks the advert as deleted. The write has set
    // `#stored` by the time it resolves, so the parent receives the marked record.
    if (await this.#updateAdvert((advert) => ({ ...advert, status: 'deleted', active: false })))
      this.deletedAdvert.emit(this.#stored());
  }

  async #showLog(): Promise<void> {
    const advert_key = this.advert().db_key!;
    // A failed request becomes undefined here, so it ends in the same notice as an answer without
    // a page.
    const page = await this.#dialogs
      .during(firstValueFrom(this.#service.getAdvertLogsReport(advert_key, '')))
      .catch(() => undefined);
    if (!page) return this.#notices.error('advert_log_error');
    const { advert_logs_report: report, total_value, cursor } = page;
    // The report holds columns, so the length of the first one is the number of rows, and 0 if
    // there are no columns.
    const source_quantity = report.values.items[0]?.length ?? 0;
    // The modal gets this first page together with its cursor, so it asks the server only for the
    // pages after it.
    await this.#navigation.openModal(
      'ReportTableModalComponent',
      { report, source_quantity, total_value, advert_key, cursor },
      { style: 'big-size-modal' },
    );
  }
}
