import { DestroyRef, inject, Injectable, Injector } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type Destination, destination } from '#core/navigation/destination';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { DocumentContact } from '../document';
import type { LinkSearches } from './link-searches.service';

/** Searches for linked records and opens their pages. */
@Injectable()
export class LinkedRecords {
  readonly #navigation = inject(Navigation);
  readonly #users = inject(CurrentUserService);
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(Injector);
  readonly #life = inject(DestroyRef);

  async searches(): Promise<LinkSearches | undefined> {
    const code = await import('./link-searches.service').catch(() => this.#notices.error('page_load_error'));
    return code ? this.#injector.get(code.LinkSearches) : undefined;
  }

  /** Opens the page of a contact or user. */
  async openPersonDetails(entry: Pick<DocumentContact, 'db_id' | 'contact_type' | 'code'>): Promise<void> {
    const { db_id, code } = entry;
    const kind = entry.contact_type.toLowerCase();
    if (kind === 'lead') return this.open(destination('leads-page', { code: code || '0', leadId: db_id }));
    if (kind !== 'user')
      return this.open(destination('contacts-page', { show: `${kind}-${code || '0'}`, contactId: db_id }));
    const profile = await firstValueFrom(this.#users.getProfileById(db_id)).catch(() => undefined);
    if (!profile?.nickname) return this.#notices.error('user_not_found');
    return this.open(destination('user-profile', { nickname: profile.nickname }));
  }

  /** Pages open below dialogs, so close the wizard first. It asks before changes are lost. */
  async open({ name, params }: Destination): Promise<void> {
    const navigation = this.#navigation;
    // A wizard that has saved something closes by itself to return its result. Then close the other dialogs.
    const hasRoom = (await navigation.makeRoom()) || (this.#life.destroyed && (await navigation.makeRoom()));
    if (hasRoom) await navigation.push(name, params);
  }
}
