import { DestroyRef, Directive, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { Entry } from '../entry-details';
import { EntryCardComponent } from './entry-card.component';
import { EntryLinkDirective } from './entry-link.directive';

/** The imports of nearly all cards. */
export const CARD = [EntryCardComponent, EntryLinkDirective, TranslatePipe] as const;

/** A card that can open a record and change its entry. */
@Directive()
export abstract class OpeningCard {
  readonly updateTimeline = output();

  protected readonly navigation = inject(Navigation);
  protected readonly notices = inject(NoticeService);
  readonly #life = inject(DestroyRef);
  #clickEnabled = true;

  /** Reads a record and shows it. Ignores further taps until it has finished. */
  protected async open<T>(read: Observable<T>, failure: string, show: (record: T) => Promise<unknown>): Promise<void> {
    if (!this.#clickEnabled) return;
    this.#clickEnabled = false;
    const record = await firstValueFrom(read).catch(() => this.notices.error(failure));
    if (record && !this.#life.destroyed) await show(record);
    this.#clickEnabled = true;
  }

  protected changed(): void {
    if (!this.#life.destroyed) this.updateTimeline.emit();
  }
}

/** A card that gets the date and the author in inputs instead of the whole entry. */
@Directive()
export abstract class DatedCard extends OpeningCard {
  readonly eventDate = input<string>();
  readonly eventOwner = input<Entry['created_by']>();
}
