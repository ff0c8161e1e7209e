/*
 * Tests the registered block with the injected `Registry` and a small stub block, inside a host
 * that binds inputs and outputs. The first test follows a changed input into the block and an
 * output back to the host. The second lets loading fail once and recovers through the button in
 * the message.
 */
import { Component, input, output, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Registry } from '#core/navigation/registry';
import { RegisteredBlockComponent } from './registered-block.component';

/**
 * Adds the stub's name, inputs and outputs to the typed block names, so that the bindings in
 * `Host` can be checked. It does nothing at run time.
 */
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
  /**
   * An arrow function, because the block calls it detached from the host and `this.heard` must
   * still be found.
   */
  readonly choose = (name: string): number => this.heard.push(name);
}

it('embeds a block by its name, with its inputs and outputs', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  TestBed.inject(Registry).register({ blocks: [{ name: 'some-block', load: () => Promise.resolve(SomeBlock) }] });
  const host = TestBed.createComponent(Host);
  await host.whenStable();
  const button = (): HTMLButtonElement => (host.nativeElement as HTMLElement).querySelector('some-block button')!;
  expect(button().textContent).toBe('Ana');
  // Changed after the block was created: the click must emit 'Bia', which proves that the binding
  // reads the input again.
  host.componentInstance.name.set('Bia');
  await host.whenStable();
  button().click();
  expect(host.componentInstance.heard).toEqual(['Bia']);
});

it('shows a block that loads at the second attempt, without reloading the page', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  // Rejects the first call and resolves all later ones.
  const load = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(SomeBlock);
  TestBed.inject(Registry).register({ blocks: [{ name: 'some-block', load }] });
  // The server has the running release.
  const script = Object.assign(document.createElement('script'), { type: 'module' });
  // The same file name as in the page that the stubbed `fetch` returns.
  script.setAttribute('src', 'main-1.js');
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('<kavori-root></kavori-root> main-1.js')));
  // Preventing the default of `beforeunload` is how a page tells the browser that leaving would
  // lose something.
  const keepText = (event: Event): void => event.preventDefault();
  addEventListener('beforeunload', keepText);
  document.head.append(script);
  const host = TestBed.createComponent(Host);
  await host.whenStable();
  const page = host.nativeElement as HTMLElement;
  page.querySelector<HTMLButtonElement>('[role=alert] button')!.click();
  // Polls, because `tryAgain` goes on asynchronously after the click has returned.
  await vi.waitFor(() => expect(page.querySelector('some-block')?.textContent).toBe('Ana'));
  // The listener, the script and the stubbed `fetch` live outside TestBed, which wouldn't remove
  // them.
  removeEventListener('beforeunload', keepText);
  script.remove();
  vi.unstubAllGlobals();
});
