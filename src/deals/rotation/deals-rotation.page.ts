/*
 * Lists the rules as cards, with a filter, a button to add rules and the actions of each card. The
 * filter lives in one signal that feeds the reading of the list, the texts about what is shown and
 * the filter popover. Actions from the cards either open the form or go straight to the server.
 * Both ways end with a notice, and after a success the list is read again, so the cards show what
 * the server holds rather than a local guess.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, type Observable, switchMap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Reading } from '#core/requests/reading';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { type DealRotation, DealRotationType, fillDealRotation } from '../deal-rotation';
import { DealRotationService } from '../deal-rotation.service';
import { ReadStateComponent } from '../inputs/read-state.component';
import { DealRotationItemComponent, type RotationAction } from './deal-rotation-item.component';
import { ALL_ROTATIONS, DealRotationFormMode, dealRotationStatusList, dealRotationTypeList } from './rotation-rules';

/**
 * Text for an empty list, keyed by the type in the filter. The key '' is the case without a type,
 * so each type the filter can take needs an entry here.
 */
const NOTHING = {
  '': 'rotation_and_distribution_not_found',
  rotation: 'rotation_not_found',
  redistribution: 'distribution_not_found',
};

/** The agency's rules that assign deals to users. */
@Component({
  selector: 'deals-rotation',
  imports: [
    AddButtonComponent,
    DealRotationItemComponent,
    PageHeaderComponent,
    ReadStateComponent,
    ResultStripComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'deals_rotations' | translate">
      <button type="button" class="icon-button" [attr.aria-label]="'filter' | translate" (click)="filter($event)">
        <i class="icon" aria-hidden="true">filter_list</i>
      </button>
      <add-button [options]="mayChange() ? kinds : []" (chosen)="add($event.type)" />
    </page-header>
    @if (narrowedBy().length) {
      <result-strip (cleared)="dealRotationParams.set(all)">
        @for (name of narrowedBy(); track name) {
          {{ name | translate }}{{ $last ? '.' : ' ·' }}
        }
      </result-strip>
    }
    <read-state failedText="list_load_error" [emptyText]="nothing()" [read]="dealsRotations" />
    <div class="cards" role="group" tabindex="0" [attr.aria-label]="'deals_rotations' | translate">
      @for (rule of dealsRotations.value(); track rule.db_id) {
        <deal-rotation-item
          [dealRotation]="rule"
          [mayChange]="mayChange()"
          [mayDelete]="mayDelete()"
          (emitOptions)="dealRotationOptions($event)"
        />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .cards {
      display: grid;
      grid-template-columns: repeat(var(--across, 1), minmax(0, 1fr));
      gap: 12px;
      padding: var(--page-margin) var(--page-margin) 88px;
      outline-offset: -2px;
      overflow: auto;
    }
    @media (min-width: 720px) {
      .cards {
        --across: 2;
      }
    }
    @media (min-width: 1024px) {
      .cards {
        --across: 3;
      }
    }
  `,
})
export class DealsRotationPage {
  readonly #service = inject(DealRotationService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #rules = inject(PermissionStoreService).rules;

  /**
   * Administrators may delete whatever their other rules say.
   */
  protected readonly mayDelete = computed(
    () => !!this.#rules().admin || this.#rules().deal_rotation?.other === 'read_write_delete',
  );
  /**
   * The right to delete includes the right to change, so a user with 'read_write_delete' need not
   * be listed here again.
   */
  protected readonly mayChange = computed(
    () => this.mayDelete() || this.#rules().deal_rotation?.other === 'read_write',
  );
  /**
   * Options of the add button. The chosen one comes back whole, and its type goes to add().
   */
  protected readonly kinds = [
    { name: 'rotation_kind_rotation', icon: 'swap_horiz', type: DealRotationType.Rotation },
    { name: 'rotation_kind_redistribution', icon: 'update', type: DealRotationType.Redistribution },
  ];
  protected readonly all = ALL_ROTATIONS;
  /**
   * Setting this is all that filter() and the result strip do. The reading below takes its
   * parameters from here.
   */
  protected readonly dealRotationParams = signal(ALL_ROTATIONS);
  /**
   * Each rule passes through fillDealRotation before the cards and the form see it, just as a new
   * rule does in add().
   */
  protected readonly dealsRotations = new Reading(
    (params) => this.#service.getDealsRotations(params).pipe(map(({ rotations }) => rotations.map(fillDealRotation))),
    this.dealRotationParams,
  );
  protected readonly nothing = computed(() => NOTHING[this.dealRotationParams().type]);
  /**
   * Names of the filters in force, for the strip above the list. With type 'rotation' and active
   * '' only 'only_deals_rotation' remains, and without a filter the list is empty and the strip is
   * hidden.
   */
  protected readonly narrowedBy = computed(() => {
    // Empty values must go, because the "all" entry of both lists has the reference '' and would
    // otherwise match. Values of both kinds share this one array, so a type and a status must not
    // have the same reference.
    const chosen: string[] = Object.values({ ...this.dealRotationParams() }).filter(Boolean);
    return [...dealRotationTypeList, ...dealRotationStatusList]
      .filter(({ reference }) => chosen.includes(reference))
      .map(({ name }) => name);
  });

  protected async filter(event: Event): Promise<void> {
    const params = { dealRotationParams: this.dealRotationParams() };
    // The popover is opened by the name under which it is registered in dealRotations. No result
    // means that it was cancelled, and the filter stays.
    const chosen = await this.#navigation.openPopover('DealsRotationFilterComponent', params, { event });
    if (chosen) this.dealRotationParams.set(chosen);
  }

  /**
   * The form gets a complete rule in which only the type was chosen by the user.
   */
  protected add(type: DealRotationType): Promise<void> {
    return this.#openForm(DealRotationFormMode.New, fillDealRotation({ type }));
  }

  /**
   * Editing and cloning open the same form with the rule from the list, and only the mode differs.
   * Deleting needs no question here, because the card has already asked.
   */
  protected dealRotationOptions({ action, dealRotation }: RotationAction): Promise<void> {
    if (action === 'edit') return this.#openForm(DealRotationFormMode.Edit, dealRotation);
    if (action === 'clone') return this.#openForm(DealRotationFormMode.Duplicate, dealRotation);
    if (action === 'delete')
      return this.#send(this.#service.deleteDealRotation(dealRotation), 'rotation_deleted', 'error_on_delete');
    // Read the latest rule first: the server saves rules as a whole, and another user may have changed this one.
    const request = this.#service
      .getDealRotation(dealRotation.db_id!)
      .pipe(switchMap((now) => this.#service.updateDealRotation({ ...now, active: action === 'activate' })));
    // The request covers reading and saving, so a failure of either step leads to the same error
    // notice.
    return this.#send(request, 'rotation_saved', 'rotation_save_error');
  }

  async #openForm(mode: DealRotationFormMode, dealRotation: DealRotation): Promise<void> {
    // A form closed without a result changed nothing, so there is neither a notice nor a new read.
    if (!(await this.#navigation.openModal('DealRotationFormComponent', { mode, dealRotation }, LARGE_FORM))) return;
    this.#notices.show('rotation_saved');
    void this.dealsRotations.again();
  }

  /**
   * Runs a request and reports how it ended. The two texts are the notices for success and
   * failure.
   */
  async #send(request: Observable<unknown>, done: string, failure: string): Promise<void> {
    try {
      // firstValueFrom subscribes and waits for the first value. It rejects if the request fails
      // or completes without a value, and both count as failure.
      await this.#dialogs.during(firstValueFrom(request));
      this.#notices.show(done);
      // Not awaited, so a failed read of the list does not end up in the catch below and make a
      // finished save look like a failure.
      void this.dealsRotations.again();
    } catch {
      this.#notices.error(failure);
    }
  }
}
