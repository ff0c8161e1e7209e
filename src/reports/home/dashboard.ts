import { computed, inject, Injectable, resource, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { DashboardItem } from '#core/user/user-profile';
import { DocumentStore } from '#platform/documents/document-store';
import type { KavoriNews } from '../dashboard-answers';
import { offeredItems, shownItems, sortDashboardItems } from './dashboard-items';

/** Which cards the user has in this agency, and what they have chosen on each. It lives as long as its page. */
@Injectable()
export class Dashboard {
  readonly #users = inject(CurrentUserService);
  readonly #documents = inject(DocumentStore);
  readonly #notices = inject(NoticeService);
  /** The list that is on its way to the user's record. */
  readonly #unsaved = signal<DashboardItem[] | undefined>(undefined);

  readonly user = this.#users.user;
  readonly accountType = computed(() => getAccountType(this.user()?.profile));
  readonly rules = inject(PermissionStoreService).rules;

  /** Both come before any card, so that none has to make room later. */
  readonly catalogue = resource({
    loader: async () => {
      const [items, kavoriNews] = await Promise.all([this.#users.getDashboardItems(), this.#getKavoriNews()]);
      return { items: sortDashboardItems(items), kavoriNews };
    },
  });
  readonly #known = computed(() => (this.catalogue.hasValue() ? this.catalogue.value() : undefined));

  readonly kavoriNews = computed(() => this.#known()?.kavoriNews);
  readonly allDashboardItems = computed(() =>
    offeredItems(this.#known()?.items ?? [], this.accountType(), this.rules()),
  );
  readonly userDashboardItems = computed(() => this.#unsaved() ?? this.user()?.dashboard ?? this.#known()?.items ?? []);
  readonly shown = computed(() => shownItems(this.userDashboardItems(), this.allDashboardItems(), !!this.kavoriNews()));

  updateShowAllField({ name, config }: DashboardItem): void {
    void this.#configure(name, { ...config, show_all: config?.['show_all'] !== true });
  }

  updateRankingInterestField({ name, config }: DashboardItem, segment: number): void {
    void this.#configure(name, { ...config, segment });
  }

  /** Shows at once; what can't be saved is taken back. */
  async #configure(name: string, config: Record<string, unknown>): Promise<void> {
    const items = this.userDashboardItems().map((item) => (item.name === name ? { ...item, config } : item));
    this.#unsaved.set(items);
    await this.#users
      .setDashboardItems(this.user()!.uid, items)
      .catch(() => this.#notices.error('error_save_card_choice'));
    if (this.#unsaved() === items) this.#unsaved.set(undefined);
  }

  #getKavoriNews(): Promise<KavoriNews | null> {
    return firstValueFrom(this.#documents.document<KavoriNews>('_config', 'news')).catch(() => null);
  }
}
