import { computed, Directive, effect, inject, input, type OnInit, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { RecordKey } from '#core/navigation/names';
import { Screen, type ScreenParams } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import type { AgreementChanges } from './agreement-changes';
import type { AgreementRow, AnyAgreementRows } from './agreement-rows';

const onDesktop = (): boolean => screenType() === ScreenType.desktop;

/** What the pages of the leases and of the contracts have in common: a list, in a `split-page`, beside the one that is open. */
@Directive({ host: { style: 'display: block; block-size: 100%' } })
export abstract class AgreementsScreen<Row extends AgreementRow> implements OnInit {
  /** The declarations of the two pages tell what these mean. */
  readonly code = input<RecordKey>();
  readonly row = input<Row>();
  readonly openDocument = input<boolean>();

  protected abstract readonly rows: AnyAgreementRows<Row>;

  readonly #notices = inject(NoticeService);
  protected readonly screen = inject(Screen);
  private readonly panes = viewChild.required(SplitPageComponent);

  /** The parameters that ask the details for something, when they ask for nothing. */
  protected readonly noRequests: ScreenParams = { openDocument: false };
  protected readonly openCode = computed(() =>
    this.code() === 'all' ? undefined : this.code()?.toString() || undefined,
  );

  /** Who may not read them has nothing to search or to choose from. */
  protected readonly refused = computed(() => this.rows.list.failed()?.status === 403);

  ngOnInit(): void {
    if (!this.code()) this.screen.setParams({ code: 'all' });
  }

  /** Reads the rows and keeps them current. Called once, by the constructor. */
  protected follow({ changes }: AgreementChanges, mayOpenFirst = () => true): void {
    const { rows } = this;
    let started = false;
    rows.firstFound.pipe(takeUntilDestroyed()).subscribe((first) => onDesktop() && this.open(first));
    changes
      .pipe(takeUntilDestroyed())
      .subscribe(({ code, deleted }) => started && rows.refresh(deleted && code === this.openCode()));
    effect(() => {
      // A phone that was sent to one record reads no list.
      if (started || (!onDesktop() && this.openCode())) return;
      started = true;
      untracked(() => rows.start(!this.openCode() && mayOpenFirst()));
    });
  }

  protected open(row: Row): void {
    this.panes().open({ ...this.noRequests, code: row.code, row });
  }

  protected closeDetails(): void {
    this.panes().close({ ...this.noRequests, code: 'all', row: undefined });
  }

  /**
   * Without room beside the list a notice tells of it, unless the document form was asked for, which belongs to the
   * details, or the list leaves it out: nobody would find it there.
   */
  protected showCreated(created: { code: string; openDocument: boolean }, notice: string, isListed = true): void {
    if (onDesktop() || created.openDocument || !isListed)
      this.panes().open({ ...this.noRequests, ...created, row: undefined });
    else this.#notices.show(notice);
  }
}
