/*
 * Opens what a notification points to. The opening rules choose a target without side effects, and
 * this service acts on its shape: a page goes back to the caller, a file is shared or opened, a
 * record is loaded and shown in a modal, and other modals open at once. Nothing is kept between
 * calls.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import { AgencyTexts } from '#core/language/agency-texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { isSafeAddress } from '#platform/device/safe-address';
import { Device } from '#platform/device/device';
import type { Notification } from '../notification';
import { NotificationRecords } from './linked-records.service';
import {
  type FileTarget,
  findTarget,
  type ModalTarget,
  opensMessage,
  type PageTarget,
  type RecordTarget,
} from './opening-rules';

/** Titles of files whose address lacks the ending ".pdf". */
const OFFER_LETTERS = ['Carta oferta gerada com sucesso!', 'Offer letter generated successfully!'];

/** Opens the record, page or file of a notification. */
@Injectable({ providedIn: 'root' })
export class NotificationOpener {
  readonly #navigation = inject(Navigation);
  readonly #records = inject(NotificationRecords);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  readonly #agencyTexts = inject(AgencyTexts);
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);

  /** Opens modals and files. Returns pages, because the list has to close before they open. */
  async open(notification: Notification): Promise<PageTarget | undefined> {
    // Safari opens files only if nothing is loaded first.
    const text = opensMessage(notification) ? await this.#agencyTexts.translator() : String;
    const target = findTarget(notification, { installedApp: this.#platform.isInstalledApp, text });
    if (!target) return undefined;
    if ('page' in target) return target;
    // A record target has a modal too, so it is told apart by its read field.
    if ('file' in target) await this.#openFile(target);
    else await ('read' in target ? this.#openRecord(target) : this.#openModal(target));
    return undefined;
  }

  /**
   * A tap outside closes the modal unless the target says otherwise, as the one for the nota
   * fiscal form does.
   */
  #openModal({ modal, params, style, closeOnOutside = true }: ModalTarget): Promise<unknown> {
    return this.#navigation.openModal(modal, params, { style, closeOnOutside });
  }

  async #openRecord({ read, key, failure, params, ...target }: RecordTarget): Promise<void> {
    let record: unknown;
    try {
      // firstValueFrom also rejects if the request ends without a value, so that counts as a
      // failure to load.
      record = await this.#dialogs.during(firstValueFrom(this.#records.read(read, key ?? '')), 'loading', true);
    } catch {
      if (failure) this.#notices.error(failure);
      return;
    }
    // Stays outside the try, so an error while opening the modal isn't reported as a failed load.
    // The params function gets the loaded record, and its result takes the function's place.
    await this.#openModal({ ...target, params: params(record as never) });
  }

  async #openFile({ file, title }: FileTarget): Promise<void> {
    if (!isSafeAddress(file)) return;
    if (!this.#platform.isInstalledApp) {
      // Opens a new window each time. In a reused one, the page before could redirect this one.
      this.#device.openInSystem(file);
      return;
    }
    const text = `${this.#texts.getTranslation('kavori_report')} - ${title}\n\n${file}`;
    // The whole title must match: a file "offer/7" with one of these titles is shared as
    // "offer/7.pdf".
    const url = OFFER_LETTERS.includes(title) ? `${file}.pdf` : file;
    if (this.#device.canShare) await this.#device.share({ title: text, text, url });
    else this.#device.openInSystem(url);
  }
}
