/*
 * Gives the shared action menu its content for contacts, deals, properties, leases and contracts.
 * Each component extends ActionMenu and uses the same template, so it adds only the actions on
 * offer, the subject they apply to and a way to open itself as a popover. The subject is computed
 * from the inputs, and `openList` hands these same inputs to the popover, which therefore arrives
 * at the same subject. The popover is named by a text, so renaming a class means changing that
 * text too.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { allAppointmentKinds } from '#calendar/appointment-kinds';
import type { Contact } from '#contacts/contact';
import type { Contract } from '#contracts/contract';
import type { PopoverOptions } from '#core/navigation/overlays.service';
import type { Deal } from '#deals/deal';
import type { Lease } from '#leases/lease';
import type { Property } from '#properties/property';
import { ChoiceListComponent } from '#widgets/popovers/choice-list.component';
import type { ActionKey, AddedActivity } from '../names';
import { planKey } from './activities.service';
import { ActionMenu } from './action-menu';

/**
 * What was added, or undefined when the popover gives no activity.
 */
type Added = Promise<AddedActivity | undefined>;

/**
 * Shared by the menus of contacts and deals, which append their own actions. The keys in the
 * middle are derived from the calendar's kinds of appointment, so they are not listed here one by
 * one.
 */
const WITH_PEOPLE: readonly ActionKey[] = [
  'timeline_add_note',
  ...allAppointmentKinds('call', 'task').map(planKey),
  'timeline_add_email',
];
/**
 * Leases and contracts offer exactly this list, so a change here affects both.
 */
const OF_AGREEMENTS: readonly ActionKey[] = [
  'timeline_add_note',
  'timeline_add_call',
  'timeline_add_task',
  'whatsapp',
  'documents',
];

@Component({
  selector: 'action-list',
  imports: [ChoiceListComponent, TranslatePipe],
  templateUrl: './action-menu.html',
  styleUrl: './action-menu.css',
})
export class ActionListComponent extends ActionMenu {
  readonly contact = input.required<Contact>();
  readonly parentType = input('');

  protected readonly actions = [...WITH_PEOPLE, 'timeline_add_deal', 'documents'] as const;
  /**
   * An empty `parentType` falls back to the contact's own type. With 'revision' the subject has
   * that type but still the contact's key.
   */
  protected readonly subject = computed(() => {
    const contact = this.contact();
    return { id: contact.db_id, type: this.parentType() || contact.type, contact };
  });
  /**
   * A contact without a network passes the second test, because undefined is not 'revoked'. Either
   * condition alone is enough to forbid creating.
   */
  protected override readonly allowCreate = computed(
    () => this.parentType() !== 'revision' && this.contact().network?.status !== 'revoked',
  );

  protected openList(options: PopoverOptions): Added {
    const params = { contact: this.contact(), parentType: this.parentType() };
    return this.navigation.openPopover('ActionListComponent', params, options);
  }
}

@Component({
  selector: 'deal-action-list',
  imports: [ChoiceListComponent, TranslatePipe],
  templateUrl: './action-menu.html',
  styleUrl: './action-menu.css',
})
export class DealActionListComponent extends ActionMenu {
  readonly deal = input.required<Deal>();
  /**
   * Null and undefined mean the same here: the actions then concern the deal itself.
   */
  readonly contact = input<Contact | null>();

  protected readonly actions = [...WITH_PEOPLE, 'add_reserve', 'documents'] as const;
  /**
   * With a contact, the subject is the contact and the deal only goes along; without one, it is
   * the deal. In that case the deal must already have a key, since the `!` checks nothing when the
   * code runs. Note the capital in 'Deal', unlike 'property', 'lease' and 'contract': code that
   * compares types must match it exactly.
   */
  protected readonly subject = computed(() => {
    const [deal, contact] = [this.deal(), this.contact()];
    return contact ? { id: contact.db_id, type: contact.type, contact, deal } : { id: deal.db_id!, type: 'Deal', deal };
  });
  /**
   * Stricter than for contacts: a deal with any network at all forbids creating, whatever its
   * status.
   */
  protected override readonly allowCreate = computed(() => !this.deal().network);

  protected openList(options: PopoverOptions): Added {
    return this.navigation.openPopover(
      'DealActionListComponent',
      { deal: this.deal(), contact: this.contact() },
      options,
    );
  }
}

@Component({
  selector: 'property-action-list',
  imports: [ChoiceListComponent, TranslatePipe],
  templateUrl: './action-menu.html',
  styleUrl: './action-menu.css',
})
export class PropertyActionListComponent extends ActionMenu {
  readonly property = input.required<Property>();

  /**
   * `as const` keeps the keys as literal types instead of widening them to plain strings.
   */
  protected readonly actions = [
    'timeline_add_note',
    'timeline_add_task',
    'timeline_add_visit',
    'add_reserve',
    'documents',
  ] as const;
  /**
   * The key is passed on as it is. `allowCreate` is not overridden here, nor for leases and
   * contracts, so the rule of ActionMenu applies to them.
   */
  protected readonly subject = computed(() => ({
    id: this.property().db_id,
    type: 'property',
    property: this.property(),
  }));

  protected openList(options: PopoverOptions): Added {
    return this.navigation.openPopover('PropertyActionListComponent', { property: this.property() }, options);
  }
}

@Component({
  selector: 'lease-action-list',
  imports: [ChoiceListComponent, TranslatePipe],
  templateUrl: './action-menu.html',
  styleUrl: './action-menu.css',
})
export class LeaseActionListComponent extends ActionMenu {
  readonly lease = input.required<Lease>();

  protected readonly actions = OF_AGREEMENTS;
  /**
   * The key is turned into text, as for contracts, while contacts, deals and properties pass on
   * theirs unchanged.
   */
  protected readonly subject = computed(() => ({ id: String(this.lease().db_id), type: 'lease', lease: this.lease() }));

  protected openList(options: PopoverOptions): Added {
    return this.navigation.openPopover('LeaseActionListComponent', { lease: this.lease() }, options);
  }
}

@Component({
  selector: 'contract-action-list',
  imports: [ChoiceListComponent, TranslatePipe],
  templateUrl: './action-menu.html',
  styleUrl: './action-menu.css',
})
export class ContractActionListComponent extends ActionMenu {
  readonly contract = input.required<Contract>();

  protected readonly actions = OF_AGREEMENTS;
  /**
   * The whole contract goes along with its key and type, so a new contract in the input also
   * renews the subject.
   */
  protected readonly subject = computed(() => {
    const contract = this.contract();
    return { id: String(contract.db_id), type: 'contract', contract };
  });

  protected openList(options: PopoverOptions): Added {
    return this.navigation.openPopover('ContractActionListComponent', { contract: this.contract() }, options);
  }
}
