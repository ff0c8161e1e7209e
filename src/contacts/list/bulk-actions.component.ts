import { Component, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { type Contact, type ContactSummary, contactName } from '../contact';
import type { ContactKind } from '../contact-enums';
import { ContactsService } from '../contacts.service';
import { BulkFailuresComponent } from './bulk-failures.component';
import { ContactChanges } from './contact-changes.service';
import type { CheckedContacts } from './contact-list.component';
import { runEach } from '#widgets/lists/run-each';

type Action = 'inactivate' | 'delete';

/** So many names stand in the question; the others are counted. */
const NAMES = 3;

/** What can be done to all checked contacts at once. Those that it failed for stay checked. */
@Component({
  selector: 'bulk-actions',
  imports: [TranslatePipe],
  template: `
    @if (!inactives()) {
      <button
        type="button"
        class="icon-button"
        [disabled]="!contactsChecked()?.length"
        [attr.aria-label]="'inactivate' | translate"
        (click)="ask('inactivate')"
      >
        <i class="icon" aria-hidden="true">archive</i>
      </button>
    }
    <button
      type="button"
      class="icon-button"
      [disabled]="!contactsChecked()?.length"
      [attr.aria-label]="'delete' | translate"
      (click)="ask('delete')"
    >
      <i class="icon" aria-hidden="true">delete</i>
    </button>
  `,
  styles: `
    :host {
      display: flex;
    }
  `,
})
export class BulkActionsComponent {
  readonly contactsChecked = model.required<CheckedContacts>();
  /** Only inactive contacts are listed. */
  readonly inactives = input(false);
  readonly finished = output();

  readonly #contacts = inject(ContactsService);
  readonly #changes = inject(ContactChanges);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  protected async ask(action: Action): Promise<void> {
    const contacts = this.contactsChecked() ?? [];
    const names = contacts.slice(0, NAMES).map(contactName).join(', ');
    const more = contacts.length - NAMES;
    const who = more > 0 ? this.#texts.getTranslation('names_and_more', { names, more }) : names;
    const message = `${who}. ${this.#texts.getTranslation('are_sure')}`;
    if (await this.#dialogs.confirm({ title: action, message, yes: action, no: 'cancel', danger: action === 'delete' }))
      await this.#run(action, contacts);
  }

  async #run(action: Action, contacts: readonly ContactSummary[]): Promise<void> {
    const outcomes = await this.#dialogs.during(runEach(contacts, (contact) => this.#step(action, contact)));
    const failed = outcomes.filter(({ error }) => error !== undefined);
    const done = outcomes.filter(({ error }) => error === undefined).map(({ item }) => item);
    for (const contact of done) {
      if (action === 'delete') this.#changes.deleted(contact);
      else this.#changes.saved({ ...contact, active: false });
    }
    this.contactsChecked.set(failed.length ? failed.map(({ item }) => item) : undefined);
    if (done.length) this.#notices.show(`contacts_done_${action}`, { params: { count: done.length } });
    if (failed.length) await this.#navigation.openModal(BulkFailuresComponent, { action, failed });
    this.finished.emit();
  }

  #step(action: Action, contact: ContactSummary): Observable<unknown> {
    const { type, _id, db_id, code } = contact;
    if (action === 'delete') return this.#contacts.deleteContact(contact as Contact, type as ContactKind);
    return this.#contacts.updateContact({ ...(_id && { _id }), db_id, code, active: false }, type as ContactKind);
  }
}
