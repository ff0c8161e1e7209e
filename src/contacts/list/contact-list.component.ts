/*
 * Shows a paged list of contacts and translates between two forms of selection: `long-list` works
 * with row keys, the parent with whole contacts. `#byKey` links the two, and it also finds the
 * contact for a right click. The parent's `contactsChecked` is the one source of truth; the keys
 * for `long-list` are derived from it, and each change is written back by `check`. Opened rows are
 * passed on to the parent.
 */
import { booleanAttribute, Component, computed, inject, input, model, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { Selection } from '#widgets/lists/list-selection';
import { ListHeadingDirective, ListRowDirective } from '#widgets/lists/list-templates';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { PagedList } from '#widgets/lists/paged-list';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { ContactSummary } from '../contact';
import { ContactActions } from './contact-actions.service';
import { contactKey } from './contact-key';
import { ContactRowComponent } from './contact-row.component';

/** The contacts checked for bulk actions; undefined if the list shows no checkboxes. */
export type CheckedContacts = readonly ContactSummary[] | undefined;

/**
 * A list of contacts, grouped by heading. Several lists can share `contactsChecked`; each changes only its own contacts
 * in it. Content is passed on to the `long-list`.
 */
@Component({
  selector: 'contact-list',
  imports: [ContactRowComponent, ListHeadingDirective, ListRowDirective, LongListComponent, TranslatePipe],
  template: `
    <long-list
      backToTop
      [rows]="contactList()"
      [heading]="heading()"
      [label]="label()"
      [failedText]="failedText()"
      [openRow]="openKey()"
      [selectable]="multiCheckAvailable()"
      [selected]="selected()"
      [(place)]="place"
      (selectedChange)="check($event)"
      (opened)="onListContactOpen.emit($event)"
    >
      <contact-row
        *listRow="let contact of contactList()"
        [contact]="contact"
        [checked]="!!selected()?.has(keyOf(contact))"
        [showCreatedAt]="showCreatedAt() && !contact.favorite"
      />
      <ng-container *listHeading="let heading">
        @if (heading === '★') {
          <span class="favorites"><i class="icon" aria-hidden="true">star</i>{{ 'favorites' | translate }}</span>
        } @else {
          {{ heading }}
        }
      </ng-container>
      <ng-content select="[whenEmpty]" ngProjectAs="[whenEmpty]" />
      @if (checkedElsewhere(); as count) {
        <span selectionAction class="elsewhere" [title]="'selected_elsewhere' | translate">+{{ count }}</span>
      }
      <ng-content select="[selectionAction]" ngProjectAs="[selectionAction]" />
    </long-list>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-block-size: 0;
      /* Checked rows show a mark in place of the picture. */
      --row-check: none;
    }
    .favorites {
      display: flex;
      align-items: center;
      gap: 6px;
    }
    .favorites .icon {
      color: #c98a12;
      font-size: 16px;
    }
    .elsewhere {
      color: var(--ink-second);
    }
  `,
  host: { '(contextmenu)': 'onRightClick($event)' },
})
export class ContactListComponent {
  /**
   * The rows are read again whenever the list changes, so the map and the selection follow newly
   * loaded or removed rows.
   */
  readonly contactList = input.required<PagedList<ContactSummary>>();
  readonly heading = input<(contact: ContactSummary) => string>();
  /** The list's name for screen readers. */
  readonly label = input.required<string>();
  /** A translation key. */
  readonly failedText = input('');
  /** The key of the contact that is open beside the list. */
  readonly openKey = input<string>();
  /**
   * Favorites stay without the time even when this is set; see the template.
   */
  readonly showCreatedAt = input(false);
  readonly multiCheckAvailable = input(false, { transform: booleanAttribute });
  /**
   * Undefined means no checkboxes, an empty array means checkboxes with none checked. Keep the two
   * apart when changing this value.
   */
  readonly contactsChecked = model<CheckedContacts>();
  readonly place = model<ListPlace>();
  readonly onListContactOpen = output<ContactSummary>();

  readonly #navigation = inject(Navigation);
  readonly #actions = inject(ContactActions);
  /**
   * The template can reach only members of the class, hence this alias of the imported function.
   */
  protected readonly keyOf = contactKey;
  protected readonly list = viewChild.required<LongListComponent<ContactSummary>>(LongListComponent);

  /**
   * Must use the same key function as the rows in `long-list` and their `data-key`, or checks and
   * right clicks find no contact. If two rows share a key, the later one wins.
   */
  readonly #byKey = computed(
    () =>
      new Map(
        this.contactList()
          .rows()
          .map((contact) => [contactKey(contact), contact]),
      ),
  );
  /**
   * Keeps only the keys of this list's own rows. With rows person-1 and person-2, and person-2 and
   * person-9 checked, the result holds just person-2.
   */
  protected readonly selected = computed<Selection>(() => {
    const checked = this.contactsChecked();
    return checked && new Set(checked.map(contactKey).filter((key) => this.#byKey().has(key)));
  });
  /**
   * Counts the checked contacts that have no row here. In the example above, two checked less one
   * of its own gives 1, shown as "+1"; at 0 the template shows nothing.
   */
  protected readonly checkedElsewhere = computed(
    () => (this.contactsChecked()?.length ?? 0) - (this.selected()?.size ?? 0),
  );

  reveal(key: string): void {
    this.list().reveal(key);
  }

  scrollToTop(): void {
    this.list().scrollToTop();
  }

  /**
   * Replaces this list's share of the selection and leaves the rest. If person-2 and person-9 were
   * checked and the list now reports only person-1, the result is person-9 and person-1. Undefined
   * keys end the selection for all lists that share it, including contacts checked elsewhere.
   */
  protected check(keys: Selection): void {
    const others = this.contactsChecked()?.filter((contact) => !this.#byKey().has(contactKey(contact))) ?? [];
    // A key without a row yields an empty array, which `flatMap` drops, so no undefined entry gets
    // into the selection.
    this.contactsChecked.set(keys && [...others, ...[...keys].flatMap((key) => this.#byKey().get(String(key)) ?? [])]);
  }

  /**
   * Opens the row's actions as a menu. On touch screens the user swipes. The keyboard's menu key fires this event, too.
   */
  protected async onRightClick(event: Event): Promise<void> {
    // The listener sits on the host, so the click can land anywhere inside. Headings and empty
    // space belong to no known row and keep the browser's own menu.
    const row = (event.target as Element).closest<HTMLElement>('[data-key]');
    const contact = this.#byKey().get(row?.dataset['key'] ?? '');
    if (!row || !contact || (event as PointerEvent).pointerType === 'touch') return;
    const actions = [this.#actions.call(contact), this.#actions.email(contact)].filter((action) => !!action);
    // Has to come before the first `await`: by the time the popover answers, the browser would
    // already have opened its own menu.
    event.preventDefault();
    const items = actions.map(({ icon, name }): PopoverMenuItem => ({ icon, name, enabled: true }));
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { element: row });
    // A dismissed menu matches no action, so nothing runs. Without a phone number the call was
    // filtered out before, and the menu offers just the email.
    actions.find(({ name }) => name === chosen?.name)?.run();
  }
}
