/*
 * Collects deals from the search in a local list and adds them to one kind of link on the deal.
 * Nothing is saved until the user submits; then the chosen links are merged with those the deal
 * has. The form saves through `DealEdits` and not through the page's `OpenedDeal`, so it closes
 * with true to tell its opener that the deal has changed.
 */
import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { type Deal, type DealLink, dealLinkTypes } from '../../deal';
import { DealEdits } from '../../deal-edits.service';
import { DealPanelRowComponent } from '../panels/deal-panel-row.component';
import { DealPanelComponent } from '../panels/deal-panel.component';

/**
 * Describes a found deal the way links are stored. The key becomes a number, so that later
 * comparisons with `===` work.
 */
function linkTo({ db_key, pipeline_group_key, code, title, status, user }: Deal): DealLink {
  return {
    action: 'POST',
    deal_id: Number(db_key),
    description_key: pipeline_group_key,
    deal_code: code,
    tiltle: title,
    status,
    user_name: user?.name ?? '',
    user_profile_image_url: user?.image_url ?? null,
  };
}

/** Links a deal to others, and saves the links. */
@Component({
  selector: 'deal-link-form',
  imports: [DealPanelComponent, DealPanelRowComponent, FormFrameComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <form-frame
      saveLabel="create"
      [title]="'deal_link_form_title' | translate"
      [saving]="saving()"
      [failure]="failure()"
      (save)="createDealLink()"
    >
      <div class="card">
        <select-field
          required
          [label]="'add_deal_link' | translate"
          [items]="linkTypes"
          [(value)]="dealLinkTypeInputValue"
          (chosen)="failure.set('')"
        />
      </div>
      <deal-panel [heading]="'deals' | translate" [canAdd]="true" (add)="addDeal()">
        @for (link of dealsSelected(); track link.deal_id) {
          <deal-panel-row [name]="link.tiltle" [canOpen]="false" [canRemove]="true" (removed)="removeDeal($index)">
            {{ link.description_key }}-{{ link.deal_code }}
          </deal-panel-row>
        }
      </deal-panel>
    </form-frame>
  `,
  styles: `
    .card {
      margin-block-end: 12px;
      padding: 16px;
    }
  `,
})
export class DealLinkFormComponent {
  readonly deal = input.required<Deal>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #edits = inject(DealEdits);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /**
   * The select field's value is the `name`, which `createDealLink` translates back to the `key`.
   */
  protected readonly linkTypes = dealLinkTypes.map((type) => ({ name: `deal_link_${type}`, key: type }));
  protected readonly dealLinkTypeInputValue = signal<string | null>(null);
  protected readonly dealsSelected = signal<readonly DealLink[]>([]);
  protected readonly saving = signal(false);
  protected readonly failure = signal('');

  constructor() {
    // Only chosen deals count as changes; a link type on its own doesn't.
    keepTyped({ isChanged: () => this.dealsSelected().length > 0, isSaving: this.saving });
  }

  protected async addDeal(): Promise<void> {
    const found = await this.#navigation.openModal('DealSearchComponent', { pipeline_type: 'all' }, MEDIUM);
    if (!found) return;
    // A deal can't be linked to itself. Any other choice clears an earlier failure.
    const itself = found.db_key === this.deal().db_id;
    this.failure.set(itself ? 'deal_link_itself_error' : '');
    const link = linkTo(found);
    // Choosing a deal again replaces its entry and moves it to the end: 5 and 8, then 5 again,
    // gives 8 and 5. This keeps `deal_id` unique, by which the template tracks the rows.
    if (!itself) this.dealsSelected.update((links) => [...links.filter((one) => one.deal_id !== link.deal_id), link]);
  }

  protected removeDeal(position: number): void {
    this.dealsSelected.update((links) => links.toSpliced(position, 1));
  }

  protected async createDealLink(): Promise<void> {
    const type = this.linkTypes.find(({ name }) => name === this.dealLinkTypeInputValue())?.key;
    const chosen = this.dealsSelected();
    // A missing type is reported before missing deals.
    if (!type || !chosen.length) return this.failure.set(type ? 'deal_link_deals_error' : 'deal_link_type_error');
    this.failure.set('');
    this.saving.set(true);
    try {
      // Passes a function, so that the links are merged into those of the deal that `save` hands
      // over, and the other kinds of link are kept.
      await this.#edits.save(this.deal(), ({ deals_links }) => {
        const known = deals_links[type] ?? [];
        // Stored keys may be text, so convert them before comparing. If "5" is known and 5 and 9
        // are chosen, only 9 is added.
        const added = chosen.filter((link) => !known.some(({ deal_id }) => Number(deal_id) === link.deal_id));
        return { deals_links: { ...deals_links, [type]: [...known, ...added] } };
      });
      this.#notices.show('deal_updated');
      this.screen.close(true);
    } catch {
      // The form stays open with its choices, so the user can try again.
      this.failure.set('deal_update_error');
    }
    this.saving.set(false);
  }
}
