/*
 * Draws a bar, a name and a share for each stage of a single pipeline group. The loader reads the
 * groups, picks one, fetches its stage summary and returns all three together, so the heading, the
 * menu and the rows come from the same load. Its parameters are the show-all state and the group
 * last picked in the menu, so a change of either asks for the stages again. The order of the
 * stages matters, because the bar colour follows the index: with five stages the third one is
 * mixed at 50 percent.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, of, switchMap } from 'rxjs';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { DealService } from '#deals/deal.service';
import { type PipelineGroup, pipelineGroupSelected } from '#deals/pipelines/pipeline';
import { PipelineGroupService } from '#deals/pipelines/pipeline-group.service';
import { cardData } from '../card-data';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { CountPipe } from './parts/count.pipe';
import { ShowAllCard } from './parts/show-all-card';
import { ShowAllToggleComponent } from './parts/show-all-toggle.component';

/** The open deals by stage, on the board that the user last opened. */
@Component({
  selector: 'sales-pipeline-card',
  imports: [
    CardEmptyComponent,
    CountPipe,
    HomeCardComponent,
    ShowAllToggleComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  template: `
    @let group = data.value()?.group;
    <home-card
      name="sales_pipeline"
      [data]="data"
      [heading]="group ? ('pipeline_group' | translate) + ': ' + group.name : ''"
      [note]="total() ? ('pipeline_in_progress' | translate: { count: total() | count }) : ''"
    >
      @if (groups().length > 1) {
        <button
          tool
          type="button"
          class="icon-button"
          [attr.aria-label]="'other_pipeline' | translate"
          (click)="chooseGroup($event)"
        >
          <i class="icon" aria-hidden="true">expand_more</i>
        </button>
      }
      @if (dealsSummary().length) {
        <div class="strips">
          @for (kind of kinds; track kind) {
            <ol [attr.aria-hidden]="kind === 'pipeline' || null">
              @for (entry of dealsSummary(); track $index; let i = $index) {
                @if (kind === 'pipeline') {
                  <li
                    class="pipeline"
                    [class]="'pipeline-' + i"
                    [class.more-pipelines]="i > 8"
                    [style.inline-size.%]="(100 * entry.count) / most()"
                    [style.--along.%]="(100 * i) / (dealsSummary().length - 1 || 1)"
                  ></li>
                } @else if (kind === 'stage') {
                  <li class="stage" [class]="'stage-' + i" [class.more-stages]="i > 8">
                    <span class="line"></span><span class="circle"></span>{{ entry.stage | translateKnown }}
                  </li>
                } @else {
                  <li class="total" [class]="'total-' + i">
                    <b>{{ entry.percentage | count }}%</b> ({{ entry.count | count }})
                  </li>
                }
              }
            </ol>
          }
        </div>
      } @else {
        <card-empty icon="view_kanban" hint="sales_pipeline_empty" leadsTo="deals" />
      }
      @if (dealsSummary()[0]?.stage) {
        <show-all
          foot
          [title]="group?.pipeline_type === 'cards' ? 'all_cards' : 'all_deals'"
          [showAll]="showAll()"
          [disabled]="data.loading()"
          (setToggle)="toggleShowAll()"
        />
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    .strips {
      display: flex;
      flex: 1;
      gap: 8px;
      padding: 0 16px 10px;
      font-size: 13px;
      line-height: 20px;
    }
    ol {
      display: grid;
      grid-auto-rows: 1fr;
      align-items: center;
    }
    ol:first-child {
      flex: 1 0 20%;
      justify-items: end;
    }
    ol:nth-child(2) {
      min-inline-size: 0;
    }
    /* Stages closer to winning are greener. */
    .pipeline {
      block-size: 20px;
      min-inline-size: 2px;
      border-radius: 4px;
      background: color-mix(in oklch, var(--good) var(--along), var(--brand-second));
      transition: inline-size 200ms;
    }
    .more-pipelines {
      background: var(--good);
    }
    .stage {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .line,
    .circle {
      display: inline-block;
      vertical-align: middle;
    }
    .line {
      inline-size: 12px;
      border-block-start: 1px solid var(--ink-quiet);
    }
    .circle {
      inline-size: 7px;
      block-size: 7px;
      margin-inline-end: 6px;
      border: 1px solid var(--ink-quiet);
      border-radius: 50%;
    }
    .total {
      color: var(--ink-second);
      text-align: end;
      white-space: nowrap;
    }
    b {
      color: var(--ink);
    }
  `,
})
export class SalesPipelineCardComponent extends ShowAllCard {
  readonly #deals = inject(DealService);
  readonly #groups = inject(PipelineGroupService);
  readonly #navigation = inject(Navigation);
  /**
   * Serves only to trigger a load: the loader takes just the all flag from its parameters and
   * finds the group through readChoice. It starts undefined even when a choice is stored.
   */
  readonly #chosen = signal<PipelineGroup | undefined>(undefined);

  /**
   * One list per kind, each looping over the same stages, so that equal rows line up. The styles
   * address the lists by position, so this order must hold. The bars are hidden from screen
   * readers, as the last list gives the counts as text.
   */
  protected readonly kinds = ['pipeline', 'stage', 'percentage'] as const;
  protected readonly data = cardData(
    ({ all }) =>
      this.#groups.getPipelineGroups().pipe(
        switchMap((found) => {
          // Groups without permission are dropped before one is picked, so neither a stored choice
          // nor the default can bring them back.
          const groups = found.filter((one) => one.has_permission);
          const chosen = readChoice(pipelineGroupSelected)?.db_id;
          // The stored group wins, then the default, then the first. With groups 4 and 7 permitted
          // and 7 the default, a stored 4 gives 4, while a stored 9 gives 7.
          const group = groups.find((one) => one.db_id === chosen) ?? groups.find((one) => one.default) ?? groups[0];
          // With no permitted group there is nothing to ask for. The of([]) still emits once, so
          // the load finishes with an empty list of stages.
          const summary = group ? this.#deals.getStagesSummary(group.db_id!, all) : of([]);
          return summary.pipe(map((stages) => ({ groups, group, stages })));
        }),
      ),
    () => ({ all: this.showAll(), group: this.#chosen() }),
  );
  protected readonly groups = computed(() => this.data.value()?.groups ?? []);
  protected readonly dealsSummary = computed(() => this.data.value()?.stages ?? []);
  protected readonly total = computed(() => this.dealsSummary().reduce((sum, { count }) => sum + count, 0));
  /**
   * The largest count is the measure for all bars: counts of 8, 4 and 0 give widths of 100, 50 and
   * 0 percent, and the styles leave a 2px sliver for the empty stage. The 1 prevents a division by
   * zero when no stage has a deal.
   */
  protected readonly most = computed(() => Math.max(1, ...this.dealsSummary().map(({ count }) => count)));

  /**
   * The button is taken from the event before the first await, because the browser clears
   * currentTarget once the event has been dispatched.
   */
  protected async chooseGroup({ currentTarget }: Event): Promise<void> {
    const { PopoverItemsComponent } = await import('#widgets/popovers/popover-items.component');
    // Each item carries its group, so the chosen item leads straight back to it with no lookup by
    // name.
    const items = this.groups().map((group) => ({ name: 'pipeline_named', interpolate: { name: group.name }, group }));
    const chosen = await this.#navigation.openPopover(
      PopoverItemsComponent,
      { items },
      { element: currentTarget as Element },
    );
    if (!chosen) return;
    // Has to come before the signal is set, since the load that the signal starts finds its group
    // through readChoice.
    writeChoice(pipelineGroupSelected, chosen.group);
    this.#chosen.set(chosen.group);
  }
}
