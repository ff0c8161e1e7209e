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

/** The base of the leases and contracts pages: a list next to the details of the chosen record, in a `split-page`. */
@Directive({ host: { style: 'display: block; block-size: 100%' } })
export abstract class AgreementsScreen<Row extends AgreementRow> implements OnInit {
  /** See "leases-page" and "contracts-page" in the areas' `names.ts` for these inputs. */
  readonly code = input<RecordKey>();
  readonly row = input<Row>();
  readonly openDocument = input<boolean>();

  protected abstract readonly rows: AnyAgreementRows<Row>;

  readonly #notices = inject(NoticeService);
  protected readonly screen = inject(Screen);
  private readonly panes = viewChild.required(SplitPageComponent);

  /** Resets the parameters that start an action in the details. */
  protected readonly noRequests: ScreenParams = { openDocument: false };
  protected readonly openCode = computed(() =>
    this.code() === 'all' ? undefined : this.code()?.toString() || undefined,
  );

  /** The user may not read these records, so search and smart lists are hidden. */
  protected readonly refused = computed(() => this.rows.list.failed()?.status === 403);

  ngOnInit(): void {
    if (!this.code()) this.screen.setParams({ code: 'all' });
  }

  /** Loads the rows and updates them after changes. Call it once, in the constructor. */
  protected follow({ changes }: AgreementChanges): void {
    const { rows } = this;
    let started = false;
    rows.firstFound.pipe(takeUntilDestroyed()).subscribe((first) => onDesktop() && this.open(first));
    changes
      .pipe(takeUntilDestroyed())
      .subscribe(({ code, deleted }) => started && rows.refresh(deleted && code === this.openCode()));
    effect(() => {
      // A phone that opens a single record doesn't load the list.
      if (started || (!onDesktop() && this.openCode())) return;
      started = true;
      untracked(() => rows.start(onDesktop() && !this.openCode()));
    });
  }

  protected open(row: Row): void {
    this.rows.keepOpened();
    this.panes().open({ ...this.noRequests, code: row.code, row });
  }

  protected closeDetails(): void {
    this.panes().close({ ...this.noRequests, code: 'all', row: undefined });
  }

  /** Opens a new record. On phones a notice is shown instead, unless the user wants to continue with the document form. */
  protected showCreated(created: { code: string; openDocument: boolean; row?: Row }, notice: string): void {
    if (onDesktop() || created.openDocument) this.panes().open({ ...this.noRequests, row: undefined, ...created });
    else this.#notices.show(notice);
  }
}
