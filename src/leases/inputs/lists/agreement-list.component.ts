/*
 * Holds the view state around a list of leases or contracts: the mode, whether the search bar is
 * open, and its text. The rows, search and smart list belong to the `AgreementRows` that the host
 * passes in, and the title, search text and open row are derived from it. A choice of list goes
 * out through `listChosen` and takes effect only when the host calls `showList`. Both `showList`
 * and `hideSearch` end in a call on `rows`, which starts a new reading.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, linkedSignal, output, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { ListPaneComponent } from '#widgets/list-pane/list-pane.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { SmartListComponent } from '#widgets/smart-lists/smart-list.component';
import { agreementRights } from '#core/user/agreement-rights';
import { LeaseListMode } from '../../lease-enums';
import type { AgreementKind } from './agreement-kind';
import type { AgreementRow, AnyAgreementRows } from './agreement-rows';
import { ListRangeComponent } from './list-range.component';
import { type ListTotals, ListTotalsComponent } from './list-totals.component';

/**
 * The list of leases or contracts with its title, smart lists, search and totals. The host passes the `*listRow`
 * template and the search bar, marked `listSearch`; other content stands in the head.
 */
@Component({
  selector: 'agreement-list',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    ListHeadComponent,
    ListPaneComponent,
    ListRangeComponent,
    ListRowDirective,
    ListTotalsComponent,
    LongListComponent,
    NgTemplateOutlet,
    SmartListComponent,
    TranslatePipe,
  ],
  templateUrl: './agreement-list.component.html',
  styles: `
    :host,
    [over] {
      display: block;
      block-size: 100%;
    }
    .with-footer {
      --add-button-lift: 56px;
    }
    /* The last list must not lie under the button. */
    [over] ::ng-deep choice-list {
      padding-block-end: 92px;
    }
    @media (min-width: 1024px) {
      [over] add-button {
        position: absolute;
        inset: auto 16px 16px auto;
      }
    }
  `,
})
export class AgreementListComponent<Row extends AgreementRow> {
  readonly kind = input.required<AgreementKind>();
  readonly rows = input.required<AnyAgreementRows<Row>>();
  /** The code of the record that is open next to the list. */
  readonly openCode = input<string>();
  /**
   * Required, but may be undefined: `AgreementRows` clears its totals with every new question and
   * sets them from the first page.
   */
  readonly totals = input.required<ListTotals | undefined>();
  /** The number of leases that were made online and wait for approval. */
  readonly online = input(0);
  readonly opened = output<Row>();
  readonly created = output();
  /** The host must call `showList`, unless it opens another page instead. */
  readonly listChosen = output<string>();

  readonly #rights = agreementRights();
  protected readonly row = contentChild.required(ListRowDirective);
  protected readonly modes = LeaseListMode;
  protected readonly mode = signal<LeaseListMode>(LeaseListMode.List);
  readonly toggleSearch = linkedSignal(() => !!untracked(this.rows().search));
  readonly searchText = linkedSignal(() => this.rows().search()?.search_text ?? '');

  /**
   * Empty without the right to write, so there is nothing to add. Otherwise it has one option,
   * such as `lease` with the icon `vpn_key`.
   */
  protected readonly addOptions = computed(() =>
    this.#rights.write() ? [{ name: this.kind().one, icon: this.kind().icon }] : [],
  );
  /**
   * The filter of a smart list serves as its title. The default list gives `leases` or
   * `contracts`, and so does a search, because `selectedSmartList` is undefined then.
   */
  protected readonly title = computed(
    () => (!this.rows().showsUsual() && this.rows().selectedSmartList()) || this.kind().many,
  );
  /**
   * Turns the open code into the `db_id` of its row. Undefined while that row hasn't loaded or
   * isn't in this list.
   */
  protected readonly openRow = computed(() => {
    const shown = this.rows().list.rows();
    return shown.find(({ code }) => code === this.openCode())?.db_id ?? undefined;
  });

  hideSearch(): void {
    // `toggleSearch` reads the search untracked, so it wouldn't close by itself when the search
    // ends.
    this.toggleSearch.set(false);
    // Text that was typed but never searched leaves `search` unchanged, so `searchText` wouldn't
    // reset without this.
    this.searchText.set('');
    this.rows().showUsual();
  }

  showList(filter: string): void {
    this.mode.set(LeaseListMode.List);
    this.toggleSearch.set(false);
    // Stores the choice and drops a running search, after which `searchText` turns empty by
    // itself.
    this.rows().onSmartListSelected(filter);
  }
}
