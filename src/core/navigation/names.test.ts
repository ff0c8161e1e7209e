import { Component, inject, input } from '@angular/core';
import type { Area } from './area';
import { destination } from './destination';
import type { Navigation } from './navigation.service';
import { Screen } from './screen';

// The compiler runs these cases: each marked line must fail to compile, or the type check fails.

@Component({ template: '' })
class RoomForm {
  readonly room = input.required<number>();
  readonly note = input('');
  readonly screen = inject<Screen<Date>>(Screen);
}

@Component({ template: '' })
class WithoutNote {
  readonly room = input(0);
  readonly screen = inject<Screen<Date>>(Screen);
}

@Component({ template: '' })
class WithAnotherRoom {
  readonly room = input('');
  readonly note = input('');
  readonly screen = inject<Screen<Date>>(Screen);
}

@Component({ template: '' })
class WithAnyResult {
  readonly room = input(0);
  readonly note = input('');
  readonly screen = inject<Screen>(Screen);
}

declare module './names' {
  interface Screens {
    'room-form': Opens<{ room: number; note?: string }, Date>;
  }
}

it('refuses wrong names, parameters and results', () => {
  expectTypeOf(async (navigation: Navigation): Promise<unknown> => {
    const withMore = { room: 1, floor: 2 };
    // @ts-expect-error a misspelt name
    await navigation.push('rooms-form', { room: 1 });
    // @ts-expect-error a parameter that the screen doesn't take
    await navigation.openModal('room-form', withMore);
    // @ts-expect-error the same, by its class
    await navigation.openPopover(RoomForm, withMore);
    // @ts-expect-error a required parameter is missing
    await navigation.setRoot('room-form');
    // @ts-expect-error the same, in a table
    destination('room-form', { note: '' });
    // @ts-expect-error the result is a date
    const text: string | undefined = await navigation.openModal('room-form', { room: 1 });
    expectTypeOf(await navigation.openModal(RoomForm, { room: 1 })).toEqualTypeOf<Date | undefined>();
    return text;
  }).toBeFunction();
});

it('refuses a component that does not fit its name', () => {
  assertType<Area['screens']>([
    { name: 'room-form', load: async () => RoomForm },
    // @ts-expect-error an input is missing
    { name: 'room-form', load: async () => WithoutNote },
    // @ts-expect-error an input takes another type
    { name: 'room-form', load: async () => WithAnotherRoom },
    // @ts-expect-error it may close with anything
    { name: 'room-form', load: async () => WithAnyResult },
  ]);
});
