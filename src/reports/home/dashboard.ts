import { computed, effect, inject, Injectable, resource, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { DashboardItem } from '#core/user/user-profile';
import { DocumentStore } from '#platform/documents/document-store';
import type { KavoriNews } from '../dashboard-answers';
import { offeredItems, shownItems, sortDashboardItems } from './dashboard-items';

/** The user's cards in this agency with their settings. Provided by the page, and destroyed with it. */
@Injectable()
export class Dashboard {
  readonly #users = inject(CurrentUserService);
  readonly #documents = inject(DocumentStore);
  readonly #notices = inject(NoticeService);
  /** The list that is being saved. */
  readonly #unsaved = signal<DashboardItem[] | undefined>(undefined);

  readonly user = this.#users.user;
  readonly accountType = computed(() => getAccountType(this.user()?.profile));
  readonly rules = inject(PermissionStoreService).rules;

  /** Both are read before the first card shows, so that no card has to move later. */
  readonly catalogue = resource({
    loader: async () => {
      const [items, kavoriNews] = await Promise.all([this.#users.getDashboardItems(), this.#getKavoriNews()]);
      return { items: sortDashboardItems(items), kavoriNews };
    },
  });
  readonly #known = computed(() => (this.catalogue.hasValue() ? this.catalogue.value() : undefined));

  readonly kavoriNews = computed(() => this.#known()?.kavoriNews);
  readonly allDashboardItems = computed(() => this.#offered(this.#known()?.items ?? []));
  readonly userDashboardItems = computed(() => this.#unsaved() ?? this.user()?.dashboard ?? this.#known()?.items ?? []);
  readonly shown = computed(() =>
    this.#known() ? shownItems(this.#offered(this.userDashboardItems()), !!this.kavoriNews()) : [],
  );
  /** The catalogue's kind of deal for the ranking, until the user chooses one. */
  readonly rankingInterest = computed(
    () => this.#known()?.items.find(({ name }) => name === 'ranking')?.config?.['segment'],
  );
  /** Changes when all cards are to be built anew. */
  readonly build = signal(0);

  constructor() {
    effect(() => {
      if (this.catalogue.error()) this.#notices.error('error_get_dashboard_items');
    });
  }

  rebuild(): void {
    this.catalogue.reload();
    this.build.update((count) => count + 1);
  }

  updateShowAllField({ name, config }: DashboardItem): void {
    void this.#configure(name, { ...config, show_all: config?.['show_all'] !== true });
  }

  updateRankingInterestField({ name, config }: DashboardItem, segment: number): void {
    void this.#configure(name, { ...config, segment });
  }

  /** Shows the change at once, and takes it back if saving fails. */
  async #configure(name: string, config: Record<string, unknown>): Promise<void> {
    const items = this.userDashboardItems().map((item) => (item.name === name ? { ...item, config } : item));
    this.#unsaved.set(items);
    await this.#users
      .setDashboardItems(this.user()!.uid, items)
      .catch(() => this.#notices.error('error_save_card_choice'));
    if (this.#unsaved() === items) this.#unsaved.set(undefined);
  }

  #offered(items: readonly DashboardItem[]): DashboardItem[] {
    return offeredItems(items, this.accountType(), this.rules());
  }

  #getKavoriNews(): Promise<KavoriNews | null> {
    return firstValueFrom(this.#documents.document<KavoriNews>('_config', 'news')).catch(() => null);
  }
}
