/*
 * Shows one rule as a card and turns clicks on it into a RotationAction, without changing the rule
 * itself. A click on the body asks for an edit at once. The menu button goes through a popover
 * and, for a deletion, also a confirmation before anything is emitted. The page that holds the
 * cards carries the action out and passes the rule in again through the input, from which the
 * texts for users and place are recomputed.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import type { DealRotation } from '../deal-rotation';
import { usersSummary } from './rotation-rules';

/**
 * What the user asked for, with the rule it concerns. One menu never offers both 'activate' and
 * 'disable', because showOptions picks one of them by the rule's state.
 */
export interface RotationAction {
  action: 'edit' | 'activate' | 'disable' | 'clone' | 'delete';
  dealRotation: DealRotation;
}

const SURE = { title: 'delete', message: 'are_sure' };

/** A rule in the list: its pipeline group, users and times. */
@Component({
  selector: 'deal-rotation-item',
  imports: [LocalizedDatePipe, TranslatePipe],
  template: `
    @let rule = dealRotation();
    <button type="button" class="body" [disabled]="!mayChange()" (click)="editDealRotation()">
      <span class="name">{{ rule.description }}</span>
      <span class="marks">
        <span class="mark">{{ 'rotation_kind_' + rule.type | translate }}</span>
        @if (!rule.active) {
          <span class="mark waiting">{{ 'inactive' | translate }}</span>
        }
      </span>
      <span class="line"><i class="icon" aria-hidden="true">view_kanban</i>{{ place() }}</span>
      <span class="line"><i class="icon" aria-hidden="true">people</i>{{ users() || ('none' | translate) }}</span>
      @if (rule.type === 'rotation') {
        <span class="line">
          <i class="icon" aria-hidden="true">low_priority</i>{{ 'deals_execution_priority' | translate }}:
          {{ rule.priority }}
        </span>
      } @else if (rule.active && rule.next_schedule) {
        <span class="line">
          <i class="icon" aria-hidden="true">schedule</i>{{ 'redistribution_next_schedule' | translate }}
          {{ rule.next_schedule | localizedDate: 'dd MMM y, H:mm' }}
        </span>
      }
    </button>
    @if (mayChange()) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('actions' | translate) + ': ' + rule.description"
        (click)="showOptions($event)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
    }
    :host(:has(.body:enabled:hover)) {
      border-color: var(--brand-third);
    }
    .body {
      display: grid;
      align-content: start;
      gap: 6px;
      padding: 16px;
      border-radius: inherit;
      text-align: start;
      overflow-wrap: anywhere;
    }
    .name {
      padding-inline-end: var(--button);
      font-weight: 650;
    }
    :host(.inactive) .name {
      color: var(--ink-quiet);
    }
    .marks {
      display: flex;
      gap: 4px;
      margin-block-end: 4px;
    }
    .mark {
      padding: 0 8px;
      border-radius: 11px;
      background: var(--chip);
      color: var(--brand);
      font-size: 12px;
      font-weight: 550;
      line-height: 22px;
    }
    .waiting {
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    .line {
      display: flex;
      gap: 8px;
      color: var(--ink-second);
    }
    .line .icon {
      font-size: 18px;
      line-height: var(--text-line);
    }
    .icon-button {
      position: absolute;
      inset: 8px 8px auto auto;
    }
  `,
  host: { class: 'card', '[class.inactive]': '!dealRotation().active' },
})
export class DealRotationItemComponent {
  readonly dealRotation = input.required<DealRotation>();
  /**
   * When false, the body button is disabled and the menu button is not rendered, so the card can
   * emit nothing.
   */
  readonly mayChange = input(true);
  /**
   * Has an effect only inside the menu, so it changes nothing while mayChange is false.
   */
  readonly mayDelete = input(true);
  readonly emitOptions = output<RotationAction>();

  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);

  /**
   * Empty when nobody takes part, in which case the template shows the translated 'none' instead.
   */
  protected readonly users = computed(() =>
    usersSummary(this.dealRotation().users, (words) => this.#texts.translateKnown(words)),
  );
  /**
   * A missing group or pipeline is dropped before joining, so a rule with only the group "Sales"
   * gives "Sales" and not "Sales › ".
   */
  protected readonly place = computed(() => {
    const { pipeline_group, pipeline } = this.dealRotation();
    return [pipeline_group?.name, pipeline?.name].filter(Boolean).join(' › ');
  });

  protected editDealRotation(): void {
    this.emitOptions.emit({ action: 'edit', dealRotation: this.dealRotation() });
  }

  /**
   * Waits for the popover and, if needed, for the confirmation. Closing either without agreeing
   * emits nothing.
   */
  protected async showOptions(event: Event): Promise<void> {
    // Read once before the waits, so that the action concerns the rule for which the menu was
    // opened, even if the input changes meanwhile.
    const dealRotation = this.dealRotation();
    // 'delete' must stay last, because the slice below removes it by position: without mayDelete
    // only the first three actions remain.
    const actions = ['edit', dealRotation.active ? 'disable' : 'activate', 'clone', 'delete'] as const;
    const items = actions
      .slice(0, this.mayDelete() ? 4 : 3)
      .map((action) => ({ action, name: action, remove: action === 'delete' }));
    const action = (await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event }))?.action;
    // Only a deletion asks again. The other actions are emitted as soon as they are picked.
    if (action && (action !== 'delete' || (await this.#dialogs.confirmDeletion(SURE))))
      this.emitOptions.emit({ action, dealRotation });
  }
}
