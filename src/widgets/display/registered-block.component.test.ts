import { Component, input, output, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Registry } from '#core/navigation/registry';
import { RegisteredBlockComponent } from './registered-block.component';

declare module '#core/navigation/names' {
  interface Blocks {
    'some-block': Shows<{ name: string }, { chosen: string }>;
  }
}

@Component({ selector: 'some-block', template: `<button (click)="chosen.emit(name())">{{ name() }}</button>` })
class SomeBlock {
  readonly name = input('');
  readonly chosen = output<string>();
}

@Component({
  imports: [RegisteredBlockComponent],
  template: `<registered-block name="some-block" [inputs]="{ name: name() }" [outputs]="{ chosen: choose }" />`,
})
class Host {
  readonly name = signal('Ana');
  readonly heard: string[] = [];
  readonly choose = (name: string): number => this.heard.push(name);
}

it('embeds a block by its name, with its inputs and outputs', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  TestBed.inject(Registry).register({ blocks: [{ name: 'some-block', load: () => Promise.resolve(SomeBlock) }] });
  const host = TestBed.createComponent(Host);
  await host.whenStable();
  const button = (): HTMLButtonElement => (host.nativeElement as HTMLElement).querySelector('some-block button')!;
  expect(button().textContent).toBe('Ana');
  host.componentInstance.name.set('Bia');
  await host.whenStable();
  button().click();
  expect(host.componentInstance.heard).toEqual(['Bia']);
});
