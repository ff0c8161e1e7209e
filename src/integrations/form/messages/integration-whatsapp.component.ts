/*
 * Edits which automatic messages are on, with what number, and which users may send visit
 * notifications. The message options are a fixed table, and changes go straight into the given
 * field tree, so nothing is saved from here. The users are read once when the component is
 * created; that list turns stored ids into names for display and also fills the selection popover.
 * A confirmed selection ends in allow, which keeps the stored list from becoming empty.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { FieldTree } from '@angular/forms/signals';
import { catchError, of } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { UsersService } from '#core/user/users.service';
import { isPicked } from '#widgets/users/user-selection';
import { UsersSelectComponent } from '#widgets/users/users-select.component';
import type { Whatsapp } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

/**
 * The list of allowed users is still among these keys, but its value is neither a boolean nor a
 * number, so FieldOf leaves it out of both kinds of option.
 */
type Message = Exclude<keyof Whatsapp, 'active' | 'admin'>;
/**
 * Maps each key to its own name if its value has the wanted type and to never if not; indexing
 * with Message then joins the names that are left. An option in GROUPS that gives a unit to a
 * boolean field therefore doesn't compile.
 */
type FieldOf<Value> = { [Name in Message]: Whatsapp[Name] extends Value ? Name : never }[Message];
/** A message is either a switch, or a number that is 0 while the message is off. */
type Option = { name: FieldOf<boolean>; unit?: undefined } | { name: FieldOf<number>; unit: 'properties' | 'days' };

/**
 * Stands in the list of user ids in place of an id and means that all users are allowed.
 */
const EVERYBODY = 'all';
/** The initial number when a message is switched on. */
const USUAL = 3;

/**
 * An entry with a unit is a message with a number, one without is a plain switch. A new message
 * needs a field of the matching type in Whatsapp.
 */
const GROUPS: readonly { heading: string; options: readonly Option[] }[] = [
  {
    heading: 'whatsapp_group_properties',
    options: [
      { name: 'property_owner_review' },
      { name: 'property_match_buy', unit: 'properties' },
      { name: 'property_match_rent', unit: 'properties' },
      { name: 'property_match_vacation_rental', unit: 'properties' },
      { name: 'visit_notification_checked' },
    ],
  },
  {
    heading: 'invoices',
    options: [
      { name: 'send_invoice_to_tenant' },
      { name: 'notification_overdue_invoice_to_tenant', unit: 'days' },
      { name: 'notification_overdue_invoice_to_sponsor', unit: 'days' },
    ],
  },
  {
    heading: 'whatsapp_group_contracts',
    options: [
      { name: 'notification_guarantee_renovation' },
      { name: 'notification_insurance_renovation' },
      { name: 'notification_landlord_onlend' },
      { name: 'notification_readjustment_sale_contract' },
      { name: 'notification_readjustment_monthly_contract' },
      { name: 'notification_readjustment_lease' },
    ],
  },
];

/** Chooses the messages that are sent automatically in the agency's name. */
@Component({
  selector: 'integration-whatsapp',
  imports: [SECTION_PARTS],
  templateUrl: './integration-whatsapp.component.html',
  styleUrl: '../section.css',
  styles: `
    form-section {
      gap: 8px;
    }
    .counted {
      display: grid;
      grid-template-columns: minmax(0, 1fr) 160px;
      align-items: start;
      gap: 4px 16px;
    }
    .counted switch-field {
      margin-block-start: 8px;
    }
    .counted input-field {
      grid-area: 1 / 2;
    }
    .off {
      opacity: 0.65;
    }
    .plain {
      margin-inline-end: 176px;
    }
    @media (max-width: 719px) {
      .counted {
        grid-template-columns: minmax(0, 1fr);
      }
      .counted input-field {
        grid-area: auto;
      }
      .plain {
        margin: 0;
      }
    }
  `,
})
export class IntegrationWhatsappComponent {
  readonly whatsapp = input.required<FieldTree<Whatsapp>>();
  /** Despite its name, true lets the user change the settings. */
  readonly formDisabled = input(false);

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  protected readonly groups = GROUPS;
  /** Null if they couldn't be read. */
  protected readonly users = toSignal(
    inject(UsersService)
      .getUsers()
      .pipe(catchError(() => of(null))),
  );
  /**
   * Holds the field's value signal, not the list itself. That is why it is called twice to read
   * the list, and why allow can write through it.
   */
  readonly #allowed = computed(() => this.whatsapp().users_allowed_send_notification_visit().value);
  protected readonly everybody = computed(() => this.#allowed()().includes(EVERYBODY));
  /**
   * Shows names once the users are read, and the bare count while they are loading or if reading
   * failed. With three allowed ids of which two are in the list, it first gives "3" and then two
   * names. If none is in the list, the text is empty, because ?? doesn't replace an empty string.
   */
  protected readonly senders = computed(() => {
    if (this.everybody()) return this.#texts.getTranslation('whatsapp_all_users');
    const allowed = this.#allowed()();
    return (
      this.users()
        ?.flatMap(({ db_id, fullname }) => (allowed.includes(db_id) ? fullname : []))
        .join(', ') ?? String(allowed.length)
    );
  });

  /**
   * The earlier number isn't remembered: a message set to 5 becomes 0 when switched off and 3 when
   * switched on again.
   */
  protected switchNumber(name: FieldOf<number>, on: boolean): void {
    this.whatsapp()
      [name]()
      .value.set(on ? USUAL : 0);
  }

  /**
   * The list is undefined while it loads and null after a failure; both end in the error notice,
   * since there would be nobody to choose from.
   */
  protected async selectUsers(element: Element): Promise<void> {
    const users = this.users();
    if (!users) return this.#notices.error('whatsapp_users_error');
    // Users who have left aren't in the list and couldn't be unticked, so they are dropped.
    const allowed = this.#allowed()();
    // If the stored list is just "all", no id matches and the popover opens with nobody ticked.
    const usersSelected = users.flatMap(({ db_id }) => (allowed.includes(db_id) ? { db_id } : []));
    const params = { users, usersSelected, multipleSelectEnabled: true };
    const selection = await this.#navigation.openPopover(UsersSelectComponent, params, {
      element,
      style: 'users-popover',
    });
    // A popover that returns nothing changes nothing. An empty array does pass this test, so
    // unticking everybody reaches allow and stores "all".
    if (selection) this.allow(selection.filter(isPicked).map(({ db_id }) => db_id));
  }

  /** Without a selection, all users are allowed. */
  protected allow(uids: string[]): void {
    this.#allowed().set(uids.length ? uids : [EVERYBODY]);
  }
}
