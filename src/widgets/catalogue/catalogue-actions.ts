import { inject } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { foldAccents } from '#core/texts/fold-accents';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';

/** What the menu of an entry offers. Actions that aren't given don't appear. */
export interface CatalogueEntryActions {
  /** Already in the user's language. */
  name: string;
  active?: boolean;
  edit?: (() => unknown) | false;
  setActive?: (active: boolean) => Observable<unknown>;
  remove?: (() => Observable<unknown>) | false;
  /** The translation key of the question before the deletion. */
  question?: string;
}

/** The letter under which a list groups a name. */
export function letterOf({ name }: { name: string }): string {
  return /^[a-z]/.exec(foldAccents(name))?.[0].toUpperCase() ?? '#';
}

/** Opens the menu of an entry in a small list, and saves what the user chooses there. */
export class CatalogueActions {
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #refusal = refusalKeys();
  readonly #readAgain: () => unknown;

  constructor(readAgain: () => unknown) {
    this.#readAgain = readAgain;
  }

  async showOptions(
    event: Event,
    { name, active, edit, setActive, remove, question }: CatalogueEntryActions,
  ): Promise<void> {
    const offered = [
      edit && { icon: 'edit', name: 'edit', run: edit },
      setActive && {
        icon: active ? 'archive' : 'unarchive',
        name: active ? 'inactivate' : 'activate',
        run: () => this.send(setActive(!active)),
      },
      remove && { icon: 'delete', name: 'delete', run: () => this.#delete(name, remove, question) },
    ];
    const items = offered.flatMap((item) => (item ? [{ ...item, enabled: true }] : []));
    await (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event }))?.run();
  }

  /** Resolves with whether the server accepted the change. If not, shows a notice. */
  async send(write: Observable<unknown>, failed = 'catalogue_save_error'): Promise<boolean> {
    try {
      await this.#dialogs.during(firstValueFrom(write));
      this.#readAgain();
      return true;
    } catch (error) {
      this.#notices.error(this.#refusal(error, failed));
      return false;
    }
  }

  /** Reads the list again if the form was saved. */
  async after(form: Promise<unknown>): Promise<void> {
    if (await form) this.#readAgain();
  }

  async #delete(name: string, remove: () => Observable<unknown>, message = 'catalogue_delete_question'): Promise<void> {
    const question = { title: 'delete', message, params: { name } };
    if (await this.#dialogs.confirmDeletion(question)) await this.send(remove(), 'error_on_delete');
  }
}
