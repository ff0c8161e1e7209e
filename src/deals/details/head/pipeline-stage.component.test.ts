/*
 * Plays mouse presses on a bar of three stages, the second being current, and checks which of them
 * are emitted and how far the bar scrolls.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { fillPipeline } from '../../pipelines/pipeline';
import { PipelineStageComponent } from './pipeline-stage.component';

it('emits a click on another stage, but neither on the current one nor at the end of a drag', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const bar = TestBed.createComponent(PipelineStageComponent);
  // The keys 11 to 13 differ from the positions, so the result shows that the key is emitted.
  const stages = [1, 2, 3].map((position) => fillPipeline({ db_id: 10 + position, position, name: `E${position}` }));
  bar.componentRef.setInput('pipelineItems', stages);
  bar.componentRef.setInput('stagePosition', 2);
  const picked: number[] = [];
  bar.componentInstance.updateStage.subscribe((stage) => picked.push(stage));
  await bar.whenStable();
  const list = (bar.nativeElement as HTMLElement).querySelector('ol')!;
  const buttons = [...list.querySelectorAll('button')];
  // Stage 1 is passed, so its button holds the name of the icon instead of its own.
  expect(buttons.map((button) => button.textContent.trim())).toEqual(['done', 'E2', 'E3']);

  // Dispatched events don't cause a click, so it is sent separately, with a `detail` of 1 as from
  // a mouse.
  const press = (place: number, pixels: number): void => {
    for (const [type, clientX] of Object.entries({ pointerdown: 0, pointermove: pixels, pointerup: pixels }))
      list.dispatchEvent(Object.assign(new MouseEvent(type, { clientX }), { pointerType: 'mouse' }));
    buttons[place]!.dispatchEvent(new MouseEvent('click', { detail: 1 }));
  };
  list.scrollLeft = 100;
  press(0, 40);
  expect(list.scrollLeft).toBe(60);
  press(1, 0);
  // Two pixels are within the tolerance, so this is still a click.
  press(2, 2);
  expect(picked).toEqual([13]);
});
