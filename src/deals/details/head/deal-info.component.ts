/*
 * Derives what the head shows from the deal and its pipelines, and saves a new stage through the
 * page's `OpenedDeal`. The values are computed signals, so a save that is shown early or reverted
 * updates them without further code.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ProgressRingComponent } from '#widgets/display/progress-ring.component';
import type { Deal } from '../../deal';
import type { Pipeline } from '../../pipelines/pipeline';
import { DealClosing } from '../deal-closing.service';
import { stagePercentage } from '../../inputs/stage-percentage';
import { fullCode, stagePosition } from '../deal-progress';
import { OpenedDeal } from '../opened-deal.service';
import { PipelineStageComponent } from './pipeline-stage.component';

/** The head of a deal: title, progress, and buttons to move or close it. */
@Component({
  selector: 'deal-info',
  imports: [PipelineStageComponent, ProgressRingComponent, TranslatePipe, ValueFormatPipe],
  templateUrl: './deal-info.component.html',
  styleUrl: './deal-info.component.css',
  host: { class: 'deal-info-container', '[attr.data-status]': 'deal().status' },
})
export class DealInfoComponent {
  readonly deal = input.required<Deal>();
  readonly pipelines = input.required<readonly Pipeline[]>();

  protected readonly opened = inject(OpenedDeal);
  protected readonly closing = inject(DealClosing);

  protected readonly dealCode = computed(() => fullCode(this.deal()));
  /**
   * A deal whose stage is the key of the pipeline at position 2 gives 2; an unknown stage gives 0.
   */
  protected readonly stagePosition = computed(() => stagePosition(this.deal(), this.pipelines()));
  protected readonly stagePercentage = computed(() =>
    stagePercentage(this.deal().status, this.stagePosition(), this.pipelines().length),
  );
  /**
   * A closed deal has to be reopened before it can move.
   */
  protected readonly canMove = computed(() => this.opened.canWrite() && this.deal().status === 'in progress');

  protected setStage(stage: number): void {
    // Both fields go into one save, so the mark is reverted together with the stage. `save`
    // reports failures itself, so its promise can be ignored.
    void this.opened.save({ stage, stagnant: false });
  }
}
