/*
 * Offers the stages of several pipeline groups as one flat list and closes the screen with the
 * chosen stage. The rows are derived from the inputs: the current group is dropped, the others are
 * flattened with their names, and then the current stage and those no longer live are removed.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import type { Pipeline, PipelineGroup } from '../pipelines/pipeline';
import { isLive } from './stage-rules';

interface Row {
  stage: Pipeline;
  /**
   * The group's name, needed because stages of different groups may share a name.
   */
  group: string;
}

/** Chooses a stage of the given groups. Each is shown with its group's name. */
@Component({
  selector: 'deal-select-pipeline',
  imports: [ChoiceListComponent, TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'pipeline_stages' | translate }}</h2>
    <choice-list
      [items]="rows()"
      [stateOf]="stateOf"
      [attr.aria-label]="'pipeline_stages' | translate"
      (chosen)="screen.close($event.stage)"
    >
      <ng-template let-row>
        <span>{{ row.stage.name }}</span>
        <small>{{ row.group }}</small>
      </ng-template>
    </choice-list>
  `,
  styles: `
    :host {
      display: block;
      inline-size: min(340px, 100vw - 16px);
    }
    span {
      flex: 1;
    }
    small {
      color: var(--ink-second);
    }
  `,
})
export class DealSelectPipelineComponent {
  readonly pipelineGroups = input.required<readonly PipelineGroup[]>();
  /** This stage and this group aren't offered. */
  readonly currentPipelineId = input<number | null>(null);
  readonly currentPipelineGroup = input<PipelineGroup | null>(null);
  readonly screen = inject<Screen<Pipeline>>(Screen);

  /**
   * With groups 1 and 2, of which 1 is current, only the stages of group 2 remain. If no group is
   * current, the comparison is with undefined, so groups that have a db_id stay.
   */
  protected readonly rows = computed((): Row[] =>
    this.pipelineGroups()
      .filter(({ db_id }) => db_id !== this.currentPipelineGroup()?.db_id)
      .flatMap(({ name, pipelines }) => pipelines.map((stage) => ({ stage, group: name })))
      .filter(({ stage }) => stage.db_id !== this.currentPipelineId() && isLive(stage)),
  );
  /**
   * An arrow function in a field, since the template passes it on as a value and its identity
   * should stay the same.
   */
  protected readonly stateOf = ({ stage }: Row): ChoiceState => ({ name: stage.name });
}
