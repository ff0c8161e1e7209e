import { computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, EMPTY } from 'rxjs';
import { escapeHtml } from '#core/markup/escape-html';
import { Navigation } from '#core/navigation/navigation.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import { LARGE } from '../modal-sizes';

/** The files of the agency's site, for those who may see them. To be made where a component's fields are. */
export class SiteFiles {
  readonly #navigation = inject(Navigation);
  readonly #uid = inject(CurrentUserService).user()?.uid;
  readonly #rules = toSignal(
    this.#uid && this.#navigation.has('FileManagerComponent')
      ? inject(UsersService)
          .getUserRules(this.#uid)
          .pipe(catchError(() => EMPTY))
      : EMPTY,
  );
  readonly offered = computed(() => {
    const rules = this.#rules();
    return !!rules?.admin || Object.values(rules?.site ?? {}).includes('read_write_delete');
  });

  /** A picture as itself, any other file as a link. */
  async pickAsMarkup(): Promise<string | undefined> {
    const file = await this.#navigation.openModal('FileManagerComponent', { singleFile: true }, { style: LARGE });
    if (!file) return undefined;
    const [address, name] = [escapeHtml(file.url), escapeHtml(file.metadata.title || file.name)];
    return file.type.startsWith('image')
      ? `<img src="${address}" alt="${name}" style="max-width: 100%">`
      : `<a href="${address}">${name}</a>`;
  }
}
