/*
 * Opens the details of a reserve in a modal and deletes reserves, for lists that need to know
 * afterwards whether to read their data again. A numeric result of the modal leads into the same
 * deletion that a list can also call directly, and other results are reduced to true or false. The
 * deletion reports its outcome as a notice. After success it also tells the shared property
 * changes, so that other screens can react.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { SLIM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { PropertyChanges } from '#properties/list/property-changes.service';
import type { PropertyReserve } from '../property-reserve';
import { PropertyReserveService } from '../property-reserve.service';
import { dealRefusals } from '../server-refusals';

/** Actions for a reserve in a list. Each resolves with whether the list must be read again. */
@Injectable({ providedIn: 'root' })
export class ReserveActions {
  readonly #reserves = inject(PropertyReserveService);
  readonly #propertyChanges = inject(PropertyChanges);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  async openDetails(params: ParamsOf<'PropertyReserveDetailsComponent'>): Promise<boolean> {
    const result = await this.#navigation.openModal('PropertyReserveDetailsComponent', params, SLIM);
    // The type is tested, not the truth of the value, so a result of 0 also leads to the deletion.
    return typeof result === 'number' ? this.delete(params.reserve) : !!result;
  }

  async delete({ db_id }: PropertyReserve): Promise<boolean> {
    try {
      await this.#dialogs.during(firstValueFrom(this.#reserves.deleteReserve(String(db_id))));
    } catch (error) {
      const { status, message } = RequestError.from(error);
      // A won deal is known by the message and goes before the status, so it is named as the
      // reason even with status 403.
      const isWon = message === dealRefusals.dealIsWon;
      const reason = isWon ? 'reserve_deal_won' : status === 403 ? 'reserve_not_permitted' : '';
      // Without a known reason, `key &&` passes the empty text on untranslated. The join then
      // leaves a space at the end, which is trimmed before the notice.
      const told = ['reserve_delete_error', reason].map((key) => key && this.#texts.getTranslation(key)).join(' ');
      this.#notices.error(told.trim(), { duration: reason ? 6000 : 3000 });
      return false;
    }
    this.#notices.show('success_delete');
    this.#propertyChanges.tell();
    return true;
  }
}
