/*
 * Shows a paged list of e-mails and lets the user switch folder, filter, search, select and act on
 * several at once. Folder, filter and settled search text form one question, which feeds the paged
 * list and ends the selection when it changes. Bulk actions work on a snapshot of the checked
 * e-mails, then correct the list by what the server accepted. Changes of the unread counter and a
 * pull gesture also reload it, while outputs tell the parent when to open, close or configure
 * something.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { ListPaneComponent } from '#widgets/list-pane/list-pane.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import type { Selection } from '#widgets/lists/list-selection';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { runEach } from '#widgets/lists/run-each';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { settledText } from '#widgets/search/settled-text';
import { type Email, MailFilterType, MailLabel } from '../email';
import type { MailConfig } from '../mail-config';
import { MailService } from '../mail.service';
import { MailFilterModalComponent } from './mail-filter.component';
import { type MailAction, bulkActions, FOLDERS } from './mail-folders';
import { MailItemComponent } from './mail-item.component';

const POPOVER = 'popover-mails';
const SEARCH_PAUSE = 500;
/** Pull to refresh, in pixels: `enough` reloads the list, `most` limits how far it moves. */
const PULL = { enough: 100, most: 200 };

/** The e-mails of a folder, or the results of a search in all folders. */
@Component({
  selector: 'mail-list',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    ListHeadComponent,
    ListPaneComponent,
    ListRowDirective,
    LongListComponent,
    MailItemComponent,
    ResultStripComponent,
    SearchBoxComponent,
    TranslatePipe,
  ],
  templateUrl: './mail-list.component.html',
  styles: `
    :host {
      display: block;
      min-block-size: 0;
      /* Checked rows show a mark in place of the picture. */
      --row-check: none;
    }
    long-list {
      flex: 1;
      min-block-size: 0;
    }
    /* Leaves room for the longest name of a folder. */
    @media (min-width: 1024px) {
      list-head .icon-button {
        margin-inline: -6px;
      }
    }
    .pull {
      display: grid;
      place-items: center;
      flex: none;
      overflow: hidden;
      color: var(--ink-second);
    }
    .news {
      position: absolute;
      z-index: 4;
      inset-block-start: calc(var(--results-top) + 8px);
      align-self: center;
      box-shadow: var(--shadow);
    }
    .stopped {
      padding: 8px 16px;
      border: 0;
      background: var(--waiting-ground);
      color: var(--waiting);
      font: inherit;
      text-align: start;
      cursor: pointer;
    }
  `,
})
export class MailListComponent {
  /** The key of the e-mail that is open beside the list. */
  readonly openKey = input<string>();
  readonly userMailConfig = input<MailConfig>();
  readonly mailShow = output<string>();
  /** The open e-mail has left the list. */
  readonly mailsEmpty = output();
  readonly configure = output();

  readonly #mails = inject(MailService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  /**
   * A plain field and not a signal, because it changes with every scroll event and nothing
   * rendered depends on it.
   */
  #scrollTop = 0;
  /**
   * The finger's height at the start of a pull, or undefined if the list was not at its top and
   * the touch is a normal scroll.
   */
  #pulledFrom: number | undefined;
  protected readonly rows = viewChild(LongListComponent);
  protected readonly writing = [{ name: 'email', icon: 'edit' }];
  protected readonly folder = signal<(typeof FOLDERS)[number]>(FOLDERS[0]);
  protected readonly searchText = signal('');
  protected readonly searchTerm = settledText(this.searchText, SEARCH_PAUSE);
  /** A search ends the filter: it finds e-mails of all folders. */
  protected readonly typeFilter = linkedSignal<string, MailFilterType>({
    source: this.searchTerm,
    // A search text resets the filter, while an emptied search keeps the current one. This matters
    // when a filter is chosen during a search: the search text is cleared, the filter is set, and
    // when the empty text settles later, `before.value` preserves the choice.
    computation: (text, before) => (text ? MailFilterType.All : (before?.value ?? MailFilterType.All)),
  });
  readonly #question = computed(() => ({
    label: this.folder().type,
    filter: this.typeFilter(),
    text: this.searchTerm(),
  }));
  /** Another folder, filter or search ends the selection. */
  protected readonly selected = linkedSignal<unknown, Selection>({
    source: this.#question,
    // Undefined means that selecting is off. An empty set means that it is on with nothing checked
    // yet.
    computation: () => undefined,
  });
  protected readonly marking = signal(false);
  protected readonly hasNews = signal(false);
  protected readonly pulled = signal(0);
  protected readonly refreshing = signal(false);
  protected readonly mailList = pagedList({
    question: this.#question,
    // The key by which rows are later replaced and removed.
    key: (mail: Email) => mail.user_mail_key,
    // A search text takes precedence over folder and filter. `all` is passed as null, which leaves
    // the filter out of the request.
    load: (cursor, { label, filter, text }) =>
      (text
        ? this.#mails.searchEmail(text, cursor)
        : this.#mails.getEmails(label, cursor, filter === 'all' ? null : filter)
      ).pipe(map((page) => ({ rows: page.mails, cursor: page.cursor }))),
  });
  /**
   * The checked e-mails in the order of the selection's keys, as they now stand in the list. Keys
   * without a loaded row are dropped.
   */
  readonly #mailsChecked = computed(() => {
    const byKey = new Map(this.mailList.rows().map((mail) => [mail.user_mail_key, mail]));
    return [...(this.selected() ?? [])].flatMap((key) => byKey.get(String(key)) ?? []);
  });
  /**
   * Taking a slice instead of the first element gives no actions, rather than an error, when
   * nothing is checked.
   */
  protected readonly actions = computed(() => this.#mailsChecked().slice(0, 1).flatMap(bulkActions));

  constructor() {
    const counters = inject(MenuCounters);
    // Computed, so that the effect below runs only if this number changes and not with every
    // update of the counters.
    const unseen = computed(() => counters.known('emails'));
    let before = unseen();
    effect(() => {
      const now = unseen();
      // The first known number only sets the baseline. From 3 to 5 reloads with news, from 5 to 4
      // reloads without, and 0 does not reload. `untracked` keeps the folder, filter and search
      // read inside from triggering the effect.
      if (now && before !== undefined && now !== before) untracked(() => this.#getNewEmails(now > before!));
      before = now;
    });
    // Ends the refresh indicator of a pull as soon as no page is loading.
    effect(() => this.mailList.loading() || this.refreshing.set(false));
    effect(() => {
      if (!this.mailList.failed()) return;
      // Read untracked, because otherwise a later change of search or filter would repeat the
      // notice for the same failure.
      if (untracked(() => this.searchTerm() || this.typeFilter() !== 'all')) this.#notices.error('get_emails_error');
    });
    // Has to be called during construction, since the method itself uses `inject`.
    this.#followGestures(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
  }

  /** Reloads the list with its filter or search. */
  refresh(): void {
    this.mailList.restart();
  }

  /** Reloads the folder without a filter or search. */
  showFolder(): void {
    this.searchText.set('');
    this.typeFilter.set(MailFilterType.All);
    // Needed in addition to the linked reset: if neither filter nor search was active, the
    // question stays the same and the selection would remain.
    this.selected.set(undefined);
    this.refresh();
  }

  /**
   * Removes the row only and sends no request.
   */
  mailDelete(key: string): void {
    this.mailList.remove(key);
  }

  setEmailOnListRead(key: string): void {
    const mail = this.mailList.rows().find(({ user_mail_key }) => user_mail_key === key);
    // Replaces the row with a copy, as the rows are compared and rendered as values. An unknown
    // key or an e-mail already read changes nothing.
    if (mail && !mail.read) this.mailList.replace(key, { ...mail, read: true });
  }

  protected async openMenu(head: HTMLElement): Promise<void> {
    const folder = await this.#choose(FOLDERS, head.querySelector('h1') ?? head);
    // Comparing by identity works because `#choose` returns the entry of `FOLDERS` itself.
    if (!folder || folder === this.folder()) return;
    this.searchText.set('');
    this.folder.set(folder);
    this.typeFilter.set(MailFilterType.All);
    this.hasNews.set(false);
    // The open e-mail belongs to the folder just left.
    this.mailsEmpty.emit();
  }

  protected async openFilterMails(button: HTMLElement): Promise<void> {
    const place = { element: button, style: POPOVER };
    const chosen = await this.#navigation.openPopover(MailFilterModalComponent, { type: this.typeFilter() }, place);
    if (!chosen) return;
    // Filters apply to folders only, so a remaining search text would make the choice ineffective.
    this.searchText.set('');
    this.typeFilter.set(chosen);
  }

  protected async openSettingsMenu(button: HTMLElement): Promise<void> {
    const chosen = await this.#choose(
      [
        { name: 'email_sync_button', icon: 'refresh' },
        { name: 'settings', icon: 'settings' },
      ],
      button,
    );
    if (chosen?.name === 'settings') return this.configure.emit();
    if (!chosen) return;
    this.selected.set(undefined);
    this.mailList.restart(true);
  }

  protected toggleSelection(): void {
    this.selected.update((keys) => (keys ? undefined : new Set()));
  }

  protected async write(): Promise<void> {
    // Reloads only if the modal closes with a result, so a dismissed draft leaves the list alone.
    if (await this.#navigation.openModal('SendEmailComponent', {}, LARGE_FORM)) this.refresh();
  }

  /** Applies the action to the checked e-mails. Those that the server refuses to move are checked again. */
  protected async apply({ action }: MailAction): Promise<void> {
    const marks = action === 'read' || action === 'unread';
    // A second marking during the first could be undone by it, because refused e-mails are put
    // back as they were when their run began.
    if (marks && this.marking()) return;
    // Taken before anything changes: the selection may be cleared below, the folder may change
    // during the requests, and the old e-mails are needed to undo a mark.
    const [mails, folder] = [this.#mailsChecked(), this.folder()];
    if (marks) {
      this.marking.set(true);
      // Shows the new state before the server answers. Marking keeps the selection, whereas moving
      // or deleting ends it at once.
      for (const mail of mails) this.mailList.replace(mail.user_mail_key, { ...mail, read: action === 'read' });
    } else this.selected.set(undefined);
    const outcomes = await runEach<Email>(
      mails,
      (mail) =>
        action === 'delete' ? this.#mails.deleteEmail(mail.user_mail_key) : this.#mails.updateEmail(mail, action),
      false,
      mails.length,
    );
    const refused = outcomes.filter(({ error }) => error !== undefined).map(({ item }) => item);
    // `includes` compares by identity, so the outcomes have to carry the same objects that were
    // passed in.
    const done = mails.filter((mail) => !refused.includes(mail));
    // One refusal among several e-mails shows the error alone, without the message of success.
    if (refused.length) this.#notices.error('email_update_error');
    else if (action === 'delete') this.#notices.show('emails_deleted');
    if (marks) {
      this.marking.set(false);
      // Puts back the e-mail from the snapshot, with its former read state.
      for (const mail of refused) this.mailList.replace(mail.user_mail_key, mail);
      return;
    }
    // Comes before the folder check, because the open e-mail was moved whichever folder is shown
    // now.
    if (done.some(({ user_mail_key }) => user_mail_key === this.openKey())) this.mailsEmpty.emit();
    // The user may have opened the folder to which the e-mails were moved.
    if (this.folder() !== folder) return;
    // Adds to the present selection instead of replacing it, since the user may have checked other
    // e-mails while the requests ran.
    if (refused.length)
      this.selected.update((keys) => new Set([...(keys ?? []), ...refused.map(({ user_mail_key }) => user_mail_key)]));
    // A search also finds e-mails that were moved to another folder.
    if (this.searchTerm() && action !== 'delete') this.refresh();
    else for (const { user_mail_key } of done) this.mailList.remove(user_mail_key);
  }

  #getNewEmails(areNew: boolean): void {
    // Only the plain inbox reloads by itself. A filter, a search or another folder stays as the
    // user left it.
    if (this.folder().type !== MailLabel.Inbox || this.typeFilter() !== 'all' || this.searchTerm()) return;
    this.refresh();
    // The hint appears only if the user has scrolled down and is not selecting. At the top the new
    // e-mails are in view anyway.
    if (areNew) this.hasNews.set(this.#scrollTop > 0 && !this.selected());
  }

  async #choose<T extends { name: string; icon: string }>(
    choices: readonly T[],
    element: HTMLElement,
  ): Promise<T | undefined> {
    const items = choices.map(({ name, icon }) => ({ name, icon, enabled: true }));
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { element, style: POPOVER });
    // Maps the popover's answer back to the given choice by name, so names have to be unique. A
    // dismissed popover gives undefined.
    return choices.find(({ name }) => name === chosen?.name);
  }

  /** Passive listeners outside the template, so that scrolling neither waits for them nor renders the list again. */
  #followGestures(host: HTMLElement): void {
    // One signal removes all the listeners when the component is destroyed.
    const life = new AbortController();
    inject(DestroyRef).onDestroy(() => life.abort());
    // Scroll events of an inner element do not bubble, so the host can only receive them in the
    // capture phase.
    const options = { capture: true, passive: true, signal: life.signal };
    host.addEventListener(
      'scroll',
      ({ target }) => {
        this.#scrollTop = (target as Element).scrollTop;
        if (!this.#scrollTop) this.hasNews.set(false);
      },
      options,
    );
    host.addEventListener(
      'touchstart',
      ({ touches }) => (this.#pulledFrom = this.#scrollTop > 0 ? undefined : touches[0]?.clientY),
      options,
    );
    host.addEventListener(
      'touchmove',
      ({ touches }) => {
        if (this.#pulledFrom === undefined || !touches[0]) return;
        // Limits the distance to 0 through 200 pixels. From a start at 120, a finger at 260 gives
        // 140, one at 400 gives 200 instead of 280, and one at 90 gives 0.
        this.pulled.set(Math.max(0, Math.min(PULL.most, touches[0].clientY - this.#pulledFrom)));
      },
      options,
    );
    host.addEventListener(
      'touchend',
      () => {
        // Decided on release, so moving the finger back below 100 pixels cancels the reload.
        if (this.pulled() >= PULL.enough) {
          this.selected.set(undefined);
          this.refresh();
          this.refreshing.set(true);
        }
        this.pulled.set(0);
      },
      options,
    );
    // An interrupted touch resets the distance without reloading.
    host.addEventListener('touchcancel', () => this.pulled.set(0), options);
  }
}
