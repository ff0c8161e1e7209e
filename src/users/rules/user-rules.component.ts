/*
 * Edits a user's rules in a form and closes with the saved result. The stored rules and the
 * presets are read together; the rules are then completed, kept as the original and copied into a
 * signal that the cards change. Comparing copy and original tells whether something was edited,
 * and comparing with the presets gives the name in the select field. On saving, single edits are
 * merged into freshly read rules, while new users and whole presets are written as they stand.
 */
import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, forkJoin, of } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { getAccountType } from '#core/user/current-agency';
import type { UserRules } from '#core/user/user-rules';
import { UsersService } from '#core/user/users.service';
import { refusalKeys } from '#core/requests/refusals';
import { differ } from '#core/utils/differ';
import { editedGroups } from '#core/utils/edited-over';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { accessProfile, rulesToSave } from '../access-profiles';
import { type FilledRules, fillRules, withLocks } from '../access-rules';
import { RuleCardComponent } from './rule-card.component';
import { dailyCards, ruleCards } from './rule-cards';

/** Edits a copy of a user's rules. Closes with the saved rules. */
@Component({
  selector: 'user-rules',
  imports: [
    FormFrameComponent,
    FormSectionComponent,
    ReadingNoteComponent,
    RuleCardComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      savesAbove
      [title]="'rules_of_user' | translate: { name: user().fullname }"
      [readOnly]="!read.hasValue()"
      [saving]="showLoading()"
      [failure]="failure()"
      (save)="save()"
    >
      @if (read.hasValue()) {
        <form>
          <form-section>
            <select-field
              [label]="'access_profile' | translate"
              [helperText]="(userRules().admin ? 'rules_admin_hint' : 'rules_profile_hint') | translate"
              [items]="presets()"
              [value]="selectedUserRuleName()"
              (chosen)="takePreset($event)"
            />
          </form-section>
          @if (hasProperties) {
            <user-rules-advert [card]="cards.adverts" [(userRules)]="userRules" />
            <user-rules-property [card]="cards.property" [(userRules)]="userRules" />
            <user-rules-reserve [card]="cards.reserve" [(userRules)]="userRules" />
          }
          @for (card of dailyCards; track card.resource) {
            <rule-card [card]="card" [(userRules)]="userRules" />
          }
          <user-rules-lease [card]="cards.lease" [(userRules)]="userRules" />
          <user-rules-finances [card]="cards.finances" [(userRules)]="userRules" />
          @if (hasProperties) {
            <user-rules-analysis [card]="cards.analysis" [(userRules)]="userRules" />
          }
          <user-rules-site [card]="cards.site" [(userRules)]="userRules" />
        </form>
      } @else {
        <reading-note />
      }
    </form-frame>
  `,
  styleUrl: '../../settings/inputs/field-grid.css',
  styles: 'form { gap: 8px }',
})
export class UserRulesComponent {
  readonly user = input.required<{ uid: string; fullname: string; permissions?: UserRules }>();
  /** "new" starts from the given user's permissions, "edit" reads the stored rules. */
  readonly action = input<'new' | 'edit'>('edit');
  readonly screen = inject<Screen<UserRules>>(Screen);

  readonly #users = inject(UsersService);
  readonly #refusal = refusalKeys();

  protected readonly hasProperties = hasProperties(getAccountType());
  protected readonly cards = ruleCards;
  protected readonly dailyCards = dailyCards;
  /**
   * Has no parameters, so it reads once and doesn't follow later changes of the inputs. The two
   * parts are awaited together, and a failure of either one fails the whole read.
   */
  protected readonly read = rxResource({
    stream: () => {
      const { uid, permissions = {} } = this.user();
      const rules = this.action() === 'new' ? of(permissions) : this.#users.getUserRules(uid);
      return forkJoin({ presets: this.#users.getRules(), rules });
    },
  });
  /**
   * Empty objects stand in until the read succeeds, so the signals below can be computed while it
   * is pending or failed.
   */
  readonly #known = computed(() => (this.read.hasValue() ? this.read.value() : { presets: {}, rules: {} }));
  /**
   * Serves as the base for both the test for changes and the merge on saving, so it has to stay as
   * it was first shown.
   */
  readonly #original = computed(() => this.#shown(this.#known().rules));
  /**
   * Starts as the very same object as the original. Edits put a new object here and leave the
   * original alone.
   */
  protected readonly userRules = linkedSignal<FilledRules>(this.#original);
  /**
   * The prefix turns a preset's key into a translation key, so administrator becomes
   * rules_administrator, the name that save() looks for.
   */
  protected readonly presets = computed(() =>
    Object.entries<UserRules>(this.#known().presets).map(([name, reference]) => ({ name: `rules_${name}`, reference })),
  );
  /** A chosen preset keeps its name until the next change; rules of a new user have none until then. */
  readonly #named = linkedSignal<{ name: string; rules: FilledRules } | undefined>(() =>
    this.action() === 'new' ? { name: '', rules: this.#original() } : undefined,
  );
  /**
   * Compares by identity: the remembered name holds while the rules are the very object stored
   * with it. One edit in a card replaces that object, and from then on accessProfile derives the
   * name from the contents.
   */
  protected readonly selectedUserRuleName = computed(() => {
    const [rules, named] = [this.userRules(), this.#named()];
    return named?.rules === rules ? named.name : accessProfile(rules, this.#known().presets);
  });
  protected readonly showLoading = signal(false);
  protected readonly failure = signal('');

  constructor() {
    const notices = inject(NoticeService);
    // Compares with the rules as shown, not as stored, so values added by filling and locking
    // don't count as edits.
    const isChanged = (): boolean => differ(this.userRules(), this.#original());
    keepTyped({ isChanged, isSaving: this.showLoading });
    // Without rules there is nothing to edit, so a failed read closes the screen without a result
    // and leaves the reason in a notice.
    effect(() => {
      if (!this.read.error()) return;
      this.screen.close();
      notices.error(this.#refusal(this.read.error(), 'error_on_get_rules'));
    });
  }

  /**
   * Puts one object into both signals. Two separately built ones would fail the identity test, and
   * the preset's name would be lost at once.
   */
  protected takePreset({ name, reference }: { name: string; reference: UserRules }): void {
    const rules = withLocks(fillRules(reference));
    this.userRules.set(rules);
    this.#named.set({ name, rules });
  }

  /** Administrators may do everything, whatever else is stored. */
  #shown(rules: UserRules): FilledRules {
    // Undefined until the presets are read; spreading it then adds nothing.
    const { administrator } = this.#known().presets;
    // Later spreads win, so for an administrator each group of the preset replaces the stored
    // group of the same name, and admin is set last. Filling comes before locking, so the locks
    // are worked out on complete rules.
    return withLocks(fillRules(rules.admin ? { ...rules, ...administrator, admin: true } : rules));
  }

  /**
   * A chosen preset replaces all rules. Single edits are merged into the latest stored rules, as a colleague may have
   * changed others meanwhile.
   */
  async #edited(): Promise<FilledRules> {
    // A name other than customized means that the whole set is written, whether the preset was
    // picked or accessProfile recognised it in the edits.
    if (this.action() === 'new' || this.selectedUserRuleName() !== 'customized') return this.userRules();
    // Read again at the time of saving and prepared like the original, so the three sets in the
    // merge have the same form.
    const now = this.#shown(await firstValueFrom(this.#users.getUserRules(this.user().uid)));
    // Locks are applied once more because the merge can bring together values that were not locked
    // against each other before.
    return withLocks(editedGroups(this.userRules(), this.#original(), now));
  }

  /**
   * Saves and then closes, in that order, so a failed update leaves the form open with its
   * entries.
   */
  protected async save(): Promise<void> {
    // Set before the first await, so the form counts as saving during the second read as well. The
    // same signal tells keepTyped that a save is under way.
    this.showLoading.set(true);
    this.failure.set('');
    try {
      // Inside the try, so a failure of the second read is shown in the form like a failed update.
      const rules = rulesToSave(await this.#edited());
      await firstValueFrom(this.#users.updateUserRules(this.user().uid, rules));
      const administrator = this.presets().find(({ name }) => name === 'rules_administrator')?.reference;
      // For an administrator the caller gets the full preset instead of the rules that were sent,
      // or those rules if there is no such preset.
      this.screen.close(rules.admin ? (administrator ?? rules) : rules);
    } catch (error) {
      this.failure.set(this.#refusal(error, 'rules_save_error'));
    } finally {
      // Runs after a failure too, so the form leaves its saving state and another attempt is
      // possible.
      this.showLoading.set(false);
    }
  }
}
