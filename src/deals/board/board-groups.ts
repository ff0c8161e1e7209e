/*
 * Keeps the list of pipeline groups and the one on show as signals, which the deals page turns
 * into board reads. A read fetches the groups, drops one that was just deleted and picks the group
 * to show from the stored choice or the current selection. Choosing a group writes it back to that
 * stored choice, so later reads and other screens find it. One subscription is shared by all
 * reads: a new read, a selection or the end of the injector cancels the one under way.
 */
import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { differ } from '#core/utils/differ';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { maySetUpPipelines } from '../inputs/deal-rights';
import { fillPipelineGroup, groupTitle, type PipelineGroup, pipelineGroupSelected } from '../pipelines/pipeline';
import { PipelineGroupService } from '../pipelines/pipeline-group.service';
import { pickGroup } from './board-criteria';

/** The agency's pipeline groups, the selected one, and the dialogs that edit them. */
@Injectable()
export class BoardGroups {
  readonly #service = inject(PipelineGroupService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #users = inject(CurrentUserService);
  readonly #permissions = inject(PermissionStoreService);
  #reading?: Subscription;

  /** Undefined until the groups have been read. */
  readonly all = signal<PipelineGroup[] | undefined>(undefined);
  /**
   * If differ finds no difference, the signal keeps its old value and notifies nobody. Reading an
   * unchanged group again therefore doesn't make the page's effect read the deals a second time.
   */
  readonly selected = signal<PipelineGroup | undefined>(undefined, { equal: (one, other) => !differ(one, other) });
  readonly failed = signal(false);
  readonly maySetUp = computed(() => maySetUpPipelines(this.#permissions.rules()));

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#reading?.unsubscribe());
  }

  /** Whether another screen has chosen the next group, or has deleted the shown one. */
  hasNext(): boolean {
    const chosen = readChoice(pipelineGroupSelected);
    // With group 7 shown, a stored choice of 9 gives true, and so does 7 marked "DELETE"; a plain
    // 7 or no stored choice gives false.
    return !!chosen && (chosen.db_id !== this.selected()?.db_id || chosen.action === 'DELETE');
  }

  /**
   * The callback runs after a successful read, once the new list and selection are set. It doesn't
   * run if the read fails or is cancelled.
   */
  read(done = (): void => undefined): void {
    this.#reading?.unsubscribe();
    this.failed.set(false);
    this.#reading = this.#service.getPipelineGroups(true).subscribe({
      next: (found) => {
        // The stored choice goes before the group on show, so a group chosen on another screen
        // wins.
        const chosen = readChoice(pipelineGroupSelected) ?? this.selected();
        const deleted = chosen?.action === 'DELETE' ? chosen.db_id : undefined;
        // The reply may still contain the group that was just deleted, so it is taken out before a
        // group is picked.
        const groups = found.map(fillPipelineGroup).filter(({ db_id }) => db_id !== deleted);
        this.all.set(groups);
        this.selected.set(pickGroup(groups, chosen));
        done();
      },
      // With a group on show, a failed read leaves the old list in place and gives a notice;
      // without one, the page has nothing to show and the failure becomes state.
      error: () => (this.selected() ? this.#notices.error('list_refresh_error') : this.failed.set(true)),
    });
  }

  /** Resolves with the group that the user chooses; undefined if it is already shown. */
  async openMenu(event: Event): Promise<PipelineGroup | undefined> {
    const items = (this.all() ?? []).map((group): PopoverMenuItem => {
      const shown = group.db_id === this.selected()?.db_id;
      const icon = shown ? 'done' : group.has_permission ? 'view_kanban' : 'lock';
      return { name: groupTitle(group), value: group.db_id, icon, enabled: true };
    });
    if (this.maySetUp())
      items.push({ name: 'pipeline_group_add', icon: 'add_circle_outline', cssSelector: 'btn-add', enabled: true });
    const item = await this.#navigation.openPopover(PopoverMenuComponent, { items, showLines: true }, { event });
    if (item?.name === 'pipeline_group_add') this.add();
    const group = this.all()?.find(({ db_id }) => db_id === item?.value);
    // Closing the menu or choosing the "add" entry gives no value, so no group is found and the
    // result is undefined too.
    return group?.db_id === this.selected()?.db_id ? undefined : group;
  }

  select(group: PipelineGroup): void {
    // A reply still under way could otherwise replace the new selection.
    this.#reading?.unsubscribe();
    this.selected.set(group);
    writeChoice(pipelineGroupSelected, group);
    sessionStorage.setItem(pipelineGroupSelected.key, pipelineGroupSelected.write(group));
  }

  add(): void {
    this.#openForm(fillPipelineGroup({ pipeline_type: !hasProperties(this.#accountType()) ? 'others' : 'default' }));
  }

  edit(): void {
    // Needs a selected group; call it only after one has been picked.
    this.#openForm(this.selected()!);
  }

  async openSettings(event: Event): Promise<void> {
    const entries = [
      { name: 'pipeline_group_edit', icon: 'edit', open: () => this.edit() },
      { name: 'pipeline_stages_title', icon: 'reorder', open: () => this.#navigation.push('settings/pipelines') },
      { name: 'deal_lost_reason', icon: 'thumb_down', open: () => this.#navigation.push('settings/deal-lost-reason') },
    ];
    // The order of the entries matters: the slice cuts off the last one, the reasons for lost
    // deals, for users who are no admins.
    const items = entries.slice(0, this.#permissions.isAdmin() ? 3 : 2).map((entry) => ({ ...entry, enabled: true }));
    void (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event }))?.open();
  }

  #openForm(pipelineGroup: PipelineGroup): void {
    const params = { pipelineGroup, pipelineGroups: this.all() ?? [], accountType: this.#accountType() };
    void this.#navigation.push('PipelineGroupFormPage', params);
  }

  #accountType(): string {
    return getAccountType(this.#users.user()?.profile);
  }
}
