/*
 * Shows one reserve or proposal and lets a user with the right to change it edit or delete it. The
 * view is computed from the input until an edit sets #saved, and from that signal afterwards, so
 * title, links, guarantees and permissions follow the latest record. Editing happens in the form
 * modal. Deleting isn't done here: after the confirmation the screen closes with a number, and the
 * caller acts on it.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { ItemTargets } from '#calendar/details/item-targets.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { CurrentUserService } from '#core/user/current-user.service';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import {
  fillPropertyReserve,
  isSettled,
  type PropertyReserve,
  PropertyReserveParentPage,
  PropertyReserveStatus,
  reserveGuarantees,
} from '../property-reserve';
import { PropertyReserveService } from '../property-reserve.service';
import { ReserveLinkComponent } from './reserve-link.component';
import { linksOf } from './reserve-links';
import { mayChangeReserve } from './reserve-rules';

/**
 * Details of a reserve or proposal. Closes with the record if it was changed, or with its index if the caller has to
 * delete it.
 */
@Component({
  selector: 'property-reserve-details',
  imports: [LocalizedDatePipe, PageHeaderComponent, ReserveLinkComponent, TranslatePipe, ValueFormatPipe],
  providers: [ItemTargets],
  templateUrl: './property-reserve-details.component.html',
  styleUrl: '../inputs/sheet.css',
  styles: `
    .sheet p {
      display: flex;
      gap: 12px;
      white-space: pre-line;
    }
    p > .icon {
      color: var(--ink-quiet);
    }
    .sheet .canceled {
      padding: 12px 16px;
      background: var(--danger-ground);
    }
    .canceled,
    .canceled > .icon {
      color: var(--danger);
    }
    b {
      font-weight: 550;
    }
  `,
})
export class PropertyReserveDetailsComponent {
  readonly reserve = input.required<PropertyReserve>();
  readonly reserveIndex = input<number>();
  readonly parentPage = input<number>();
  readonly dealValue = input<number>();
  readonly screen = inject<Screen<PropertyReserve | number>>(Screen);

  protected readonly targets = inject(ItemTargets);
  readonly #reserves = inject(PropertyReserveService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;
  /**
   * Undefined as long as nothing was saved. Once set it takes precedence over the reserve input,
   * which the component can't write itself.
   */
  readonly #saved = signal<PropertyReserve | undefined>(undefined);

  protected readonly reserveParentPages = PropertyReserveParentPage;
  protected readonly status = PropertyReserveStatus;
  protected readonly propertyReserve = computed(() => fillPropertyReserve(this.#saved() ?? this.reserve()));
  protected readonly title = computed(() => (this.propertyReserve().proposal ? 'proposal' : 'reserve'));
  protected readonly links = computed(() => linksOf(this.propertyReserve(), (key) => this.#texts.getTranslation(key)));
  protected readonly guarantees = computed(() =>
    reserveGuarantees.filter((key) => this.propertyReserve().guarantee[key]),
  );
  /**
   * Judged by the record being shown, so an edit that changes the reserve can also change what the
   * user may do with it.
   */
  readonly #mayChange = computed(() => mayChangeReserve(this.#rules(), this.#user()?.uid, this.propertyReserve()));
  /**
   * A settled reserve can't be edited, though it may still be deleted, as mayDelete doesn't ask
   * for that.
   */
  protected readonly mayEdit = computed(() => this.#mayChange() && !isSettled(this.propertyReserve()));
  /** The caller deletes the reserve. Without a list of reserves, as from a notification, this isn't possible. */
  protected readonly mayDelete = computed(
    () =>
      this.#mayChange() && (this.parentPage() !== PropertyReserveParentPage.other || this.reserveIndex() !== undefined),
  );

  constructor() {
    // Nothing is typed on this screen, hence isChanged is constantly false. leftWith hands over
    // the saved record, the result for the caller when the user leaves after an edit.
    keepTyped({ isChanged: () => false, leftWith: this.#saved });
  }

  protected async edit(proposal = false): Promise<void> {
    // With proposal set, the form turns this reserve into a proposal instead of opening it as it
    // is. The record must have been stored before, as the form loads it by its key.
    const params = { reserveId: this.propertyReserve().db_id!, proposal, dealValue: this.dealValue() };
    const saved = await this.#navigation.openModal('PropertyReserveFormComponent', params, SLIM);
    if (!saved) return;
    // Shown at once, so the view doesn't wait for the read below and keeps this record if that
    // read fails.
    this.#saved.set(saved);
    // Extending an expired reserve may have activated it again.
    const read = await firstValueFrom(this.#reserves.getReserve(params.reserveId)).catch(() => saved);
    // If a second edit has replaced the record during the read, the late answer is dropped.
    // Comparing by identity tells the two apart.
    this.#saved.update((shown) => (shown === saved ? read : shown));
  }

  protected async askToDelete(): Promise<void> {
    const title = this.propertyReserve().proposal ? 'proposal_delete_question' : 'reserve_delete_question';
    // The number asks the caller to delete. Outside the parent page "other" the index may be
    // undefined, and 0 then keeps the result a number.
    if (await this.#dialogs.confirmDeletion({ title })) this.screen.close(this.reserveIndex() ?? 0);
  }

  protected openContact(): void {
    const { contact_id, contact_type: type } = this.propertyReserve();
    // Expects a reserve with a contact, as the assertion doesn't check the key.
    void this.targets.openContact({ db_id: contact_id!, type });
  }

  protected openDeal(): void {
    const { deal_id: link_id, deal_title: title } = this.propertyReserve();
    void this.targets.showDetails({ type: 'Deal', link_id, title });
  }
}
