/*
 * Draws the bar above a contact and turns clicks into outputs, leaving the work on the record to
 * the parent. An incoming access level is written to the shared permission store, and the buttons
 * and menu entries then ask that store what is allowed. The menu carries the outputs themselves as
 * its entries' targets, so a chosen entry emits through the same output as a button would.
 */
import { Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { type PermissionEntry, PermissionStoreService } from '#core/permissions/permission-store.service';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { isOwnScreen } from './details-kinds';

/**
 * 'read_write_delete' stands in both lists, so the right to delete also counts as the right to
 * write.
 */
const WRITE = ['read_write', 'read_write_delete'];
const DELETE = ['read_write_delete'];

/** The bar of a contact: the way out, the name once the head has gone, and what can be done with the record. */
@Component({
  selector: 'contact-toolbar',
  imports: [PageBackButtonComponent, TranslatePipe],
  template: `
    @if (showBackButton) {
      <page-back-button (closeClick)="close()" />
    }
    <ng-content />
    <span class="title" [class.shown]="scrolled()" aria-hidden="true">{{ title() }}</span>
    @if (!readonly()) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'favorite' | translate"
        [attr.aria-pressed]="isFavorite()"
        [disabled]="!canWrite()"
        (click)="favoriteContact()"
      >
        <i class="icon" aria-hidden="true">{{ isFavorite() ? 'star' : 'star_outline' }}</i>
      </button>
      <button
        type="button"
        class="icon-button hide-on-mobile"
        [attr.aria-label]="'edit' | translate"
        [disabled]="!canWrite()"
        (click)="onEditClick.emit()"
      >
        <i class="icon" aria-hidden="true">edit</i>
      </button>
      <button
        type="button"
        class="icon-button"
        aria-haspopup="menu"
        [attr.aria-label]="'actions' | translate"
        [disabled]="!ready()"
        (click)="showSubmenu($event)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 4px;
      flex: none;
      min-block-size: 56px;
      padding: env(safe-area-inset-top) 12px 0;
      background: var(--brand);
      color: var(--on-brand);
    }
    .title {
      flex: 1;
      min-inline-size: 0;
      margin-inline: 8px;
      overflow: hidden;
      font-weight: 600;
      font-size: 16px;
      text-overflow: ellipsis;
      white-space: nowrap;
      opacity: 0;
      transition: opacity 120ms;
    }
    .title.shown {
      opacity: 1;
    }
    .icon-button {
      color: inherit;
    }
    .icon-button:focus-visible {
      outline-color: currentColor;
    }
    .icon-button:disabled {
      opacity: 0.45;
    }
    .icon-button[aria-pressed='true'] {
      color: #ffd479;
    }
  `,
})
export class ContactToolbarComponent {
  readonly title = input('');
  readonly isFavorite = input(false);
  /**
   * Undefined until the level is known; the store is left as it is until then.
   */
  readonly accessLevel = input<PermissionEntry>();
  readonly isLead = input(false);
  /** The whole record is there. */
  readonly ready = input(true);
  /** The record is one from the history. */
  readonly readonly = input(false);
  /** The head has gone, so that the name belongs here. */
  readonly scrolled = input(false);
  /**
   * Has two sources, the edit button and the edit entry of the menu, which matters on mobile,
   * where the button is hidden.
   */
  readonly onEditClick = output();
  readonly onDeleteClick = output();
  readonly migrateToPerson = output();
  readonly updateFavorite = output<boolean>();

  readonly #navigation = inject(Navigation);
  readonly #permissions = inject(PermissionStoreService);
  /**
   * The same screen decides whether the back button is shown and is the one that `close` closes.
   */
  readonly #screen = inject(Screen);
  /** Whoever embeds the details puts a way out of their own here. */
  protected readonly showBackButton = this.#screen.kind === 'modal' || isOwnScreen(this.#screen);
  /**
   * An incomplete record can't be edited whatever the rights are, so the star and the edit button
   * wait for `ready`.
   */
  protected readonly canWrite = computed(() => this.ready() && this.#may(WRITE));

  constructor() {
    // `untracked` leaves `accessLevel` as the only trigger. Signals that `define` may read would
    // otherwise make the effect run again after its own write.
    effect(() => {
      const level = this.accessLevel();
      if (level) untracked(() => this.#permissions.define(level));
    });
  }

  protected favoriteContact(): void {
    // Emits the wanted state, so a contact that isn't a favorite emits true. The star itself
    // changes only when the parent passes the new `isFavorite` back in.
    this.updateFavorite.emit(!this.isFavorite());
  }

  protected close(): void {
    this.#screen.close();
  }

  protected async showSubmenu(event: Event): Promise<void> {
    // Built anew at each click, so the rights are those of that moment and don't change while the
    // menu is open. Entries without the right stay in the list with `enabled` false. Only a lead
    // gets the third entry, which turns it into a person.
    const actions = [
      { icon: 'edit', name: 'edit', enabled: this.#may(WRITE), chosen: this.onEditClick },
      { icon: 'delete', name: 'delete', enabled: this.#may(DELETE), chosen: this.onDeleteClick },
      ...(this.isLead()
        ? [{ icon: 'person', name: 'lead_migrate', enabled: this.#may(WRITE), chosen: this.migrateToPerson }]
        : []),
    ];
    const action = await this.#navigation.openPopover(
      PopoverMenuComponent,
      { items: actions },
      { event, style: 'popover-default' },
    );
    // Without a chosen entry there is no action, and the optional chaining emits nothing.
    action?.chosen.emit();
  }

  /**
   * Asks for the area that fits the record: deleting a lead asks for 'read_write_delete' at
   * 'lead', any other contact at 'contact'. The comparison with true turns every other answer,
   * undefined included, into a refusal.
   */
  #may(levels: readonly string[]): boolean {
    return (
      this.#permissions.hasOneDefined({
        permission_at: this.isLead() ? 'lead' : 'contact',
        permissions_needed: levels,
      }) === true
    );
  }
}
