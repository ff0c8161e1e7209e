/*
 * Groups the links of the open deal by kind for display, opens a linked deal, and adds or removes
 * links. Adding happens in a modal form that saves by itself, so the deal is read again
 * afterwards. Removing goes through `OpenedDeal.save`, which shows the result at once and reverts
 * it on failure.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { TextCasePipe } from '#core/pipes/text-case.pipe';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type Deal, type DealLink, type DealLinkType, markedToGo } from '../../deal';
import { OpenedDeal } from '../opened-deal.service';
import { DealPanelRowComponent } from '../panels/deal-panel-row.component';
import { DealPanelComponent } from '../panels/deal-panel.component';

/**
 * Any other status gets no class, so it has no special color.
 */
const STYLES: Partial<Record<string, string>> = { 'in progress': 'inprogress', win: 'win', lost: 'lost' };

/** Linked deals, grouped by the kind of link. */
@Component({
  selector: 'deal-linked-items',
  imports: [DealPanelComponent, DealPanelRowComponent, ProfileImageComponent, TextCasePipe, TranslatePipe],
  templateUrl: './deal-linked-items.component.html',
  styleUrl: './deal-linked-items.component.css',
})
export class DealLinkedItemsComponent {
  readonly deal = input.required<Deal>();

  protected readonly opened = inject(OpenedDeal);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);

  /**
   * A kind keeps its key even when its list is empty, so empty ones are dropped here. The type
   * also admits kinds that `DealLinkType` doesn't know.
   */
  protected readonly groups = computed(() =>
    Object.entries(this.deal().deals_links)
      .map(([type, links]): { type: DealLinkType | (string & {}); links: DealLink[] } => ({ type, links }))
      .filter(({ links }) => links.length),
  );
  /**
   * Unlike `groups`, this counts kinds with empty lists: one empty kind gives true here, but no
   * groups and a `count` of 0.
   */
  protected readonly hasTypes = computed(() => Object.keys(this.deal().deals_links).length > 0);
  protected readonly count = computed(() => this.groups().flatMap(({ links }) => links).length);
  /** Only desktops show the links beside other panels; other screens have a tab for them. */
  protected readonly sharesRoom = computed(() => screenType() === ScreenType.desktop && !this.opened.isRevision());
  protected readonly expanded = signal(true);

  protected setColorStatus({ status }: DealLink): string {
    return STYLES[status] ? `status-${STYLES[status]}` : '';
  }

  protected setColorTitle({ status }: DealLink): string {
    return STYLES[status] ? `title-${STYLES[status]}` : '';
  }

  protected openDeal({ description_key, deal_code }: DealLink): void {
    // The page is opened by the full code, such as "VND-12", and not by the numeric key.
    void this.#navigation.push('deal/details', { deal_id: `${description_key}-${deal_code}` });
  }

  protected async addDealLink(): Promise<void> {
    const style = `deal-link-form-size ${SLIM.style}`;
    // Closing the form without saving ends here, with no further request.
    if (!(await this.#navigation.openModal('DealLinkFormComponent', { deal: this.deal() }, { style }))) return;
    this.expanded.set(true);
    // The form's save bypasses `OpenedDeal`, so without this the new links wouldn't appear.
    await this.opened.readAgain();
  }

  protected async removeDealLink({ deal_id }: DealLink, type: string): Promise<void> {
    if (!(await this.#dialogs.confirm({ title: 'attention', message: 'remove_deal_link' }))) return;
    // A function instead of finished links: it is applied again when the save's turn comes, so it
    // builds on what earlier saves have stored.
    await this.opened.save(({ deals_links }) => {
      // Keys may be numbers or text, so both sides are converted; otherwise "5" wouldn't match 5.
      const links = (deals_links[type] ?? []).map((link) => ({ ...link, deal_id: Number(link.deal_id) }));
      return { deals_links: { ...deals_links, [type]: markedToGo(links, (link) => link.deal_id === Number(deal_id)) } };
    });
  }
}
