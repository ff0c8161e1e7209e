/* eslint-disable @typescript-eslint/no-empty-object-type, @typescript-eslint/no-explicit-any */
import type { InputSignalWithTransform, OutputRef, Type } from '@angular/core';
import type { SIGNAL } from '@angular/core/primitives/signals';
import type { Screen } from './screen';

/**
 * Every screen that opens by name. An area adds its own in its `names.ts`. These are types alone:
 * nothing of them loads.
 *
 *     declare module '#core/navigation/names' {
 *       interface Screens {
 *         TagFormComponent: Opens<{ tag?: Tag }, Tag>;
 *       }
 *     }
 *
 * The component that is registered under the name has an input for each parameter. If it closes with
 * something, it says so in public: `readonly screen = inject<Screen<Tag>>(Screen)`. A component that is
 * opened by its class is held to the same two things.
 */
export interface Screens {}

/** Every block that is embedded by name: `timeline: Shows<{ parent: Contact }, { changed: boolean }>`. */
export interface Blocks {}

/** A screen's parameters, and what it closes with. */
export interface Opens<Params = {}, Result = never> {
  params: Params;
  result: Result;
}

/** A block's inputs, and what each of its outputs emits. */
export interface Shows<Inputs = {}, Outputs = {}> {
  inputs: Inputs;
  outputs: Outputs;
}

/** A record's key or code: a text from an address, often a number from the server. */
export type RecordKey = string | number;

export type ScreenName = keyof Screens;
export type BlockName = keyof Blocks;
/** The name of a screen, or its component. */
export type ScreenReference = ScreenName | Type<unknown>;

export type ParamsOf<S extends ScreenReference> = S extends ScreenName
  ? ParamsIn<Screens[S]>
  : S extends Type<infer Component>
    ? InputsOf<Component>
    : never;

/** A list of choices hands back the very entry that it was given. */
export type ResultOf<S extends ScreenReference, Given = unknown> = S extends ScreenName
  ? ResultIn<Screens[S]>
  : S extends Type<{ screen: Screen<infer Result> }>
    ? Given extends { items: readonly (infer Entry extends Result)[] }
      ? Entry
      : Result
    : unknown;

/** What is given, as long as nothing in it is unknown to what is declared. */
export type Only<Given, Known> = Given & Record<Exclude<keyof Given, KeysOf<Known>>, never>;

/** What follows the screen in a call: the parameters may be left out when none is required. */
export type Opening<S extends ScreenReference, Given, Rest extends unknown[] = []> =
  {} extends ParamsOf<S> ? [params?: Only<Given, ParamsOf<S>>, ...Rest] : [params: Only<Given, ParamsOf<S>>, ...Rest];

export type BlockInputs<Name extends BlockName> = Blocks[Name]['inputs'];
export type BlockOutputs<Name extends BlockName> = {
  [Output in keyof Blocks[Name]['outputs']]?: (value: Blocks[Name]['outputs'][Output]) => unknown;
};

/** What a component needs to be registered under the name. */
export type ScreenComponent<Name extends ScreenName> = Takes<Screens[Name]['params']> &
  ([Screens[Name]['result']] extends [never] ? unknown : { screen: Screen<Screens[Name]['result']> });

export type BlockComponent<Name extends BlockName> = Takes<Blocks[Name]['inputs']> & {
  [Output in keyof Blocks[Name]['outputs']]-?: OutputRef<Blocks[Name]['outputs'][Output]>;
};

type ParamsIn<Entry> = Entry extends Opens<infer Params, unknown> ? Params : never;
type ResultIn<Entry> = Entry extends Opens<unknown, infer Result> ? Result : never;
type KeysOf<T> = T extends unknown ? keyof T : never;

type InputsOf<Component> = {
  -readonly [
    Key in keyof Component as Component[Key] extends InputSignalWithTransform<any, any> ? Key : never
  ]?: Component[Key] extends InputSignalWithTransform<any, infer Written> ? Written : never;
};

/** An input for each parameter. Its transform is the one place where an input's type says what it accepts. */
type Takes<Params> = {
  [Key in keyof Params]-?: {
    [SIGNAL]: { transformFn: ((value: Exclude<Params[Key], undefined>) => unknown) | undefined };
  };
};
