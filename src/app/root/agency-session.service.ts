import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { readChoice, recordChoice, resetLocalChoices, writeChoice } from '#core/choices/local-choices';
import { accountType, agencyCurrency, currentDatabase, newAccount } from '#core/choices/shared-choices';
import { TextsService } from '#core/language/texts.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import { UsersService } from '#core/user/users.service';
import { canUseErp, canUseSite, chooseAccount } from './choose-account';

export type SessionState = 'signed-out' | 'loading' | 'ready' | 'no-account';

const rulesSeen = recordChoice<UserRules>('user_rules', 'agency');

/** The signed-in user in the agency that they work in: which one it is, and what they may do there. */
@Injectable({ providedIn: 'root' })
export class AgencySession {
  readonly #users = inject(UsersService);
  readonly #currentUser = inject(CurrentUserService);
  readonly #texts = inject(TextsService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #state = signal<SessionState>('signed-out');
  readonly #rules = signal<UserRules | undefined>(undefined);

  readonly state = this.#state.asReadonly();
  readonly user = this.#currentUser.user;
  /** The agencies that the user may work in, by name. */
  readonly accountsRealEstate = computed(() => activeAccounts(this.user()?.profile).sort((a, b) => a.name.localeCompare(b.name)));
  readonly accountSelected = signal<AgencyAccount | undefined>(undefined);
  readonly userIsAdmin = computed(() => this.accountSelected()?.admin === true);
  readonly userRules = computed(() => this.#rules() ?? {});
  /** Whether the menu offers contracts, rentals and money. */
  readonly erpEnabled = computed(() => this.userIsAdmin() || canUseErp(this.userRules()));
  readonly siteEnabled = computed(() => !!this.#rules() && (this.userIsAdmin() || canUseSite(this.userRules())));
  readonly accountType = signal(readChoice(accountType) ?? '');

  constructor() {
    effect(() => {
      const user = this.user();
      untracked(() => void this.#follow(user?.profile));
    });
  }

  /** Makes another agency the one in use. Requests name it from now on. */
  selectAccount(account: AgencyAccount): void {
    if (this.accountSelected() && this.accountSelected()?.database !== account.database) {
      resetLocalChoices('agency');
      this.#permissions.clear();
      this.#rules.set(undefined);
    }
    this.accountSelected.set(account);
    // With a single agency the server needs no name.
    if ((this.user()?.profile.databases_config.length ?? 0) > 1) writeChoice(currentDatabase, account.database);
    this.setAccountType(account.account_type);
    this.#users.changeDatabase();
  }

  setAccountType(type = ''): void {
    writeChoice(accountType, type);
    this.accountType.set(type);
  }

  /** Reads what depends on the agency: its money and language, and the user's rules in it. */
  async load(): Promise<void> {
    const user = this.user();
    const known = readChoice(rulesSeen);
    if (known) this.#rules.set(known);
    const fresh = Promise.all([this.#currentUser.loadAgencyParameters().catch(() => undefined), this.#loadRules(user?.uid ?? ''), this.#texts.complete()]);
    // What was seen last time is good enough to open with.
    if (!known || !readChoice(agencyCurrency)) await fresh;
    else await this.#texts.complete();
  }

  clear(): void {
    this.accountSelected.set(undefined);
    this.#rules.set(undefined);
    this.#permissions.clear();
    this.setAccountType();
  }

  async #follow(profile: UserProfile | undefined): Promise<void> {
    if (!profile) {
      this.#state.set('signed-out');
      return;
    }
    this.#texts.follow();
    const chosen = chooseAccount(profile);
    if (!chosen) {
      if (!readChoice(newAccount)) this.#state.set('no-account');
      return;
    }
    const before = this.accountSelected();
    if (before?.database === chosen.database) {
      this.accountSelected.set(chosen);
      return;
    }
    this.#state.set('loading');
    this.selectAccount(chosen);
    await this.load();
    if (this.accountSelected()?.database === chosen.database) this.#state.set('ready');
  }

  async #loadRules(uid: string): Promise<void> {
    const database = this.accountSelected()?.database;
    const rules = await firstValueFrom(this.#users.getUserRules(uid)).catch(() => undefined);
    if (!rules || this.accountSelected()?.database !== database) return;
    writeChoice(rulesSeen, rules);
    this.#rules.set(rules);
  }
}

function activeAccounts(profile: UserProfile | undefined): AgencyAccount[] {
  return profile?.databases_config.filter((account) => account.active) ?? [];
}
