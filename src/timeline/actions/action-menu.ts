/*
 * Base for the menus that add something to a record. A subclass names the actions and the record;
 * this class keeps the actions that `Activities` offers, turns them into labeled entries and runs
 * the chosen one. The result leaves in one of two ways: the inline bar emits it through the
 * output, the popover closes its screen with it. What `openList` resolves to is emitted as well,
 * so a parent hears of additions from the list in the same way.
 */
import { computed, DestroyRef, Directive, inject, input, output, type Signal, signal } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import type { PopoverOptions } from '#core/navigation/overlays.service';
import { Screen } from '#core/navigation/screen';
import { ActionListTypeEnum } from '#core/utils/enumerations';
import type { ChoiceState } from '#widgets/popovers/choice-list.component';
import type { ActionKey, AddedActivity } from '../names';
import { Activities, type ActivitySubject } from './activities.service';

export interface ActionListEntry {
  /** The translation key of its label. */
  name: string;
  icon: string;
  type: ActionKey;
}

const ICONS: Readonly<Record<ActionKey, string>> = {
  timeline_add_note: 'receipt',
  timeline_add_call: 'call',
  timeline_add_task: 'event_available',
  timeline_add_visit: 'home',
  whatsapp: '',
  timeline_add_email: 'email',
  timeline_add_deal: 'monetization_on',
  add_reserve: 'bookmark_border',
  documents: '',
};

/** The actions for adding to a record: a bar of buttons with `SelectPopover`, otherwise a list in a popover. */
@Directive({ host: { '[class.waiting]': 'waiting() && !inline()' } })
export abstract class ActionMenu {
  readonly actionListType = input<ActionListTypeEnum>();
  readonly onAfterSelectedAction = output<AddedActivity>();
  readonly screen = inject<Screen<AddedActivity>>(Screen);

  readonly #activities = inject(Activities);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);
  protected readonly navigation = inject(Navigation);
  /** In the order of display. */
  protected abstract readonly actions: readonly ActionKey[];
  protected abstract readonly subject: Signal<ActivitySubject>;
  protected readonly allowCreate: Signal<boolean> = signal(true);
  /** True while a form is open. */
  protected readonly waiting = signal(false);
  protected readonly inline = computed(() => this.actionListType() === ActionListTypeEnum.SelectPopover);
  /**
   * Filtering keeps the order of `actions`. The action is also the translation key of its label,
   * except that `add_reserve` becomes `timeline_add_reserve`.
   */
  protected readonly items = computed(() =>
    this.actions
      .filter((type) => this.#activities.isOffered(type, this.subject()))
      .map((type): ActionListEntry => ({
        type,
        icon: ICONS[type],
        name: type === 'add_reserve' ? 'timeline_add_reserve' : type,
      })),
  );
  protected readonly stateOf = ({ name }: ActionListEntry): ChoiceState => ({
    name: this.#texts.getTranslation(name),
    disabled: !this.allowCreate(),
  });

  /** Opens the same menu as a list. */
  protected abstract openList(options: PopoverOptions): Promise<AddedActivity | undefined>;

  protected offers(action: ActionKey): boolean {
    return this.items().some(({ type }) => type === action);
  }

  protected async showActionListMenu(event: Event): Promise<void> {
    this.#tell(await this.openList({ event }));
  }

  /**
   * `waiting` is set before the first await, so a second tap returns at once and can't open
   * another form.
   */
  protected async executeAction(type: ActionKey): Promise<void> {
    if (this.waiting()) return;
    this.waiting.set(true);
    const added = await this.#activities.add(type, this.subject());
    // The popover also closes after a canceled form, then with undefined. It returns with
    // `waiting` still set, so no further action starts while the screen goes away. Only the bar
    // becomes usable again.
    if (this.inline()) this.#tell(added);
    else if (!this.#life.destroyed) return this.screen.close(added);
    this.waiting.set(false);
  }

  /**
   * A canceled form emits nothing. The form can outlive the menu, and a destroyed output must not
   * emit.
   */
  #tell(added: AddedActivity | undefined): void {
    if (added && !this.#life.destroyed) this.onAfterSelectedAction.emit(added);
  }
}
