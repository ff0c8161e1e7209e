import { inject, Injectable, Injector } from '@angular/core';
import { catchError, first, firstValueFrom, of, switchMap, timeout } from 'rxjs';
import { newChatMessage } from '#chat/chat-message';
import { PlatformService } from '#core/environment/platform.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { placeQuery } from './place-query';
import { PropertiesService } from '../properties.service';
import type { Property } from '../property';
import type { PropertyAtAddress } from '../property-answers';
import { PropertyFoundComponent } from './property-found.component';

type Found = NonNullable<PropertyAtAddress['property']>;

/** The save goes on if the lookup takes longer. */
const PATIENCE = 5000;

/** Warns about another property at the address of the form's property. */
@Injectable()
export class DuplicateCheck {
  readonly #properties = inject(PropertiesService);
  readonly #platform = inject(PlatformService);
  readonly #navigation = inject(Navigation);
  readonly #screen = inject(Screen);
  readonly #texts = inject(TranslateUtils);
  readonly #notices = inject(NoticeService);
  readonly #users = inject(CurrentUserService);
  readonly #injector = inject(Injector);
  /** The last address that was looked up while the user edited the form. */
  #asked = '';
  /** The address about which the user has answered, so that the next save doesn't ask again. */
  #accepted = '';

  /** Accepts the address with which the form opens: that of the property itself, or of the copied one. */
  accept(property: Property): void {
    this.#accepted = placeQuery(property);
  }

  /** Looks for a duplicate while the user edits the form, once for each address. */
  async warn(record: () => Property, isBusy: () => boolean): Promise<void> {
    const query = placeQuery(record());
    if (!query || query === this.#asked) return;
    this.#asked = query;
    const answer = await this.#lookUp(query);
    if (!isBusy() && query === placeQuery(record())) await this.#alertPropertyFound(answer, false);
  }

  /** Looks for a duplicate before a save. Resolves with false when the user stops the save. */
  async checkExistingAddress(property: Property): Promise<boolean> {
    const query = placeQuery(property);
    if (!query || query === this.#accepted) return true;
    this.#asked = query;
    const answer = await this.#lookUp(query);
    if (answer.property) this.#accepted = query;
    return this.#alertPropertyFound(answer, true);
  }

  #lookUp(query: string): Promise<PropertyAtAddress> {
    return firstValueFrom(
      this.#platform.hasConnection().pipe(
        first(),
        switchMap((connected) => (connected ? this.#properties.propertyExists(query) : of({}))),
        timeout(PATIENCE),
        catchError(() => of({})),
      ),
    );
  }

  async #alertPropertyFound(
    { property, has_permission = false }: PropertyAtAddress,
    atSave: boolean,
  ): Promise<boolean> {
    if (!property) return true;
    const offer = has_permission ? 'view' : !!property.listing_broker && 'ask';
    const choice = await this.#navigation.openModal(
      PropertyFoundComponent,
      { atSave, hasPermission: has_permission, offer: offer || undefined },
      { style: 'modal-desktop-slim-size alert-property-found', role: 'alertdialog', closeOnOutside: false },
    );
    if (choice === 'view')
      void this.#navigation.openModal('property/show', { code: property.code, database: property.database }, MEDIUM);
    if (choice === 'ask') this.openChat(property).catch(() => this.#notices.error('property_chat_error'));
    return choice === 'save';
  }

  async openChat(found: Found): Promise<void> {
    const userId = found.listing_broker!.db_id;
    const chats = this.#injector.get((await import('#chat/chat.service')).ChatService);
    const roomId = await chats.createChatUser({ [this.#users.user()!.uid]: true, [userId]: true });
    const text = (key: string): string => this.#texts.getTranslation(key);
    const message = newChatMessage({
      type: 'property',
      content: `${text('hello')},\n\t\t\n ${text('property_request_chat_message')}`,
      item: {
        itemId: found.db_id,
        itemCode: found.code,
        profile_image_url: found.cover_photo?.url ?? '',
        network_group_database: found.database,
        title: `${found.neighborhood} ${found.city}`,
        sale_value: found.sale_value ?? 0,
        rental_value: found.rental_value ?? 0,
        key_id: found.key_id,
        type: 'property',
      },
    });
    if (await this.#stepAside()) void this.#navigation.push('chats', { userId, roomId, message });
  }

  /** Closes a modal form, because the page to open would appear underneath. */
  async #stepAside(): Promise<boolean> {
    if (this.#screen.kind === 'page') return true;
    if ((await this.#screen.mayClose?.()) === false) return false;
    this.#screen.mayClose = () => true;
    this.#screen.close();
    return true;
  }
}
