import { Component, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Contract } from '#contracts/contract';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { ActionListTypeEnum } from '#core/utils/enumerations';
import type { Property } from '#properties/property';
import { DetailsBarComponent } from '#widgets/details/details-bar.component';
import { DetailsFrameComponent } from '#widgets/details/details-frame.component';
import { type DetailsFailure, DetailsPlaceholderComponent } from '#widgets/details/details-placeholder.component';
import { RecordButtonsComponent } from '#widgets/details/record-buttons.component';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { Lease } from '../../lease';
import { agreementRights } from '#core/user/agreement-rights';
import { StatusBadgeComponent } from './status-badge.component';

/** A lease or contract under the parameter name that forms and lists of other areas expect. */
export type Agreement = { lease: Lease } | { contract: Contract };
export type AgreementTab = 'details' | 'activities' | 'invoices';

/**
 * The shared frame around the details of leases and contracts: bar, menu, tabs, history, invoices and add button. Its
 * content stands in the first tab.
 */
@Component({
  selector: 'agreement-frame',
  imports: [
    DetailsBarComponent,
    DetailsFrameComponent,
    DetailsPlaceholderComponent,
    PageBackButtonComponent,
    RecordButtonsComponent,
    RegisteredBlockComponent,
    StatusBadgeComponent,
    TabBarComponent,
    TranslatePipe,
  ],
  templateUrl: './agreement-frame.component.html',
  styles: `
    :host {
      display: block;
      min-block-size: 0;
      block-size: 100%;
    }
  `,
})
export class AgreementFrameComponent {
  readonly kind = input.required<'lease' | 'contract'>();
  /** Known from the list or the address before the record has loaded. */
  readonly code = input.required<string>();
  readonly status = input<string>();
  /** Undefined until the record has loaded. */
  readonly agreement = input<Agreement>();
  readonly failure = input<DetailsFailure>();
  /** Shows a revision, which can't be changed. */
  readonly revision = input(false);
  /** Whether the user can add invoices by hand. */
  readonly takesInvoices = input(true);
  readonly closed = output();
  readonly edited = output();
  readonly deleted = output();
  readonly retry = output();
  /** Emits after an invoice was saved. The record should be read again. */
  readonly invoiced = output();

  readonly #navigation = inject(Navigation);
  readonly #rights = agreementRights();
  protected readonly frame = viewChild.required(DetailsFrameComponent);

  protected readonly record = computed(() => {
    const agreement = this.agreement();
    return agreement && ('lease' in agreement ? agreement.lease : agreement.contract);
  });
  protected readonly canWrite = computed(() => !!this.record() && !this.revision() && this.#rights.write());
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly tabs = computed((): Tab[] => [
    { value: 'details', name: 'details' },
    { value: 'activities', name: 'activities' },
    { value: 'invoices', name: 'invoices', disabled: this.revision() },
  ]);
  /** These two aren't reset when the user opens another record. */
  protected readonly tab = signal<string>('details');
  protected readonly documentFilter = signal(false);
  protected readonly updateTimeline = signal(false);
  protected readonly timelineUpdated = (): void => this.updateTimeline.set(false);
  protected readonly parentGone = (): void => this.retry.emit();
  protected readonly actionListType = computed(() =>
    this.onDesktop() ? ActionListTypeEnum.SelectPopover : ActionListTypeEnum.PopoverActionList,
  );
  /** Whoever edits contracts may delete them; leases need a right of their own. */
  readonly #mayDelete = computed(() => this.kind() === 'contract' || this.#rights.delete());
  readonly #invoicesChanged = signal(0);
  protected readonly invoiceInputs = computed(() => ({ ...this.agreement(), refresh: this.#invoicesChanged() }));
  /** Desktops add invoices here, and have an add menu in the history. */
  protected readonly addLabel = computed(() => {
    if (!this.record()) return '';
    return !this.onDesktop() ? 'add' : this.tab() === 'invoices' ? 'new_invoice' : '';
  });

  tabChanged(tab: AgreementTab | (string & {})): void {
    if (!this.tabs().some(({ value, disabled }) => value === tab && !disabled)) return;
    this.tab.set(tab);
    this.frame().scrollToStart(true);
  }

  showDocuments(): void {
    this.tabChanged('activities');
    this.documentFilter.set(true);
  }

  /** Call after saving the record. Reads history and invoices again. */
  refresh(): void {
    this.updateTimeline.set(this.tab() === 'activities');
    this.#invoicesChanged.update((count) => count + 1);
  }

  async createInvoice(more: { bailInvoice?: boolean } = {}): Promise<void> {
    if (!this.canWrite()) return;
    if (!(await this.#navigation.openModal('InvoiceFormPage', { ...this.agreement(), ...more }, LARGE))) return;
    this.refresh();
    this.invoiced.emit();
  }

  async openDocumentForm(): Promise<void> {
    if (!this.canWrite()) return;
    this.tabChanged('activities');
    const params = { ...this.agreement(), property: (this.record()?.property ?? undefined) as Property | undefined };
    if (await this.#navigation.openModal('DocumentFormComponent', params, LARGE)) this.refresh();
  }

  protected async showItemOptions(event: Event): Promise<void> {
    const [agreement, options] = [this.agreement()!, { event, style: 'options-type' }];
    const added = await ('lease' in agreement
      ? this.#navigation.openPopover('LeaseActionListComponent', agreement, options)
      : this.#navigation.openPopover('ContractActionListComponent', agreement, options));
    if (added) this.refresh();
  }

  protected async showSubmenu(event: Event): Promise<void> {
    const items = [
      { icon: 'edit', name: 'edit', enabled: this.canWrite(), chosen: this.edited },
      { icon: 'delete', name: 'delete', enabled: this.canWrite() && this.#mayDelete(), chosen: this.deleted },
    ];
    const style = 'popover-toolbar property-details';
    (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event, style }))?.chosen.emit();
  }
}
