/* eslint-disable @typescript-eslint/no-empty-object-type, @typescript-eslint/no-explicit-any */
import type { InputSignalWithTransform, OutputRef, Type } from '@angular/core';
import type { SIGNAL } from '@angular/core/primitives/signals';
import type { Screen } from './screen';

/**
 * All screens that open by name. Each area adds its own in its `names.ts`. These are only types and load no code.
 *
 *     declare module '#core/navigation/names' {
 *       interface Screens {
 *         TagFormComponent: Opens<{ tag?: Tag }, Tag>;
 *       }
 *     }
 *
 * The component that is registered under the name must have an input for each parameter. If it closes with a result,
 * it must have a public `readonly screen = inject<Screen<Tag>>(Screen)`. Both also hold for components that are opened
 * by their class.
 */
export interface Screens {}

/** Blocks that other areas embed by name: `timeline: Shows<{ parent: Contact }, { changed: boolean }>`. */
export interface Blocks {}

/** Parameters and result of a screen. */
export interface Opens<Params = {}, Result = never> {
  params: Params;
  result: Result;
}

/** Inputs of a block, and the values of its outputs. */
export interface Shows<Inputs = {}, Outputs = {}> {
  inputs: Inputs;
  outputs: Outputs;
}

/** A record's key or code: a text in addresses, often a number in the server's records. */
export type RecordKey = string | number;

export type ScreenName = keyof Screens;
export type BlockName = keyof Blocks;
/** The name or the component of a screen. */
export type ScreenReference = ScreenName | Type<unknown>;

export type ParamsOf<S extends ScreenReference> = S extends ScreenName
  ? ParamsIn<Screens[S]>
  : S extends Type<infer Component>
    ? InputsOf<Component>
    : never;

/** A popover with choices returns the very entry that it was given. */
export type ResultOf<S extends ScreenReference, Given = unknown> = S extends ScreenName
  ? ResultIn<Screens[S]>
  : S extends Type<{ screen: Screen<infer Result> }>
    ? Given extends { items: readonly (infer Entry extends Result)[] }
      ? Entry
      : Result
    : unknown;

/** Refuses properties that the declared type doesn't have. */
export type Only<Given, Known> = Given & Record<Exclude<keyof Given, KeysOf<Known>>, never>;

/** The arguments after the screen. The parameters are optional if none is required. */
export type Opening<S extends ScreenReference, Given, Rest extends unknown[] = []> =
  {} extends ParamsOf<S> ? [params?: Only<Given, ParamsOf<S>>, ...Rest] : [params: Only<Given, ParamsOf<S>>, ...Rest];

export type BlockInputs<Name extends BlockName> = Blocks[Name]['inputs'];
export type BlockOutputs<Name extends BlockName> = {
  [Output in keyof Blocks[Name]['outputs']]?: (value: Blocks[Name]['outputs'][Output]) => unknown;
};

/** The type that a component must have to be registered under the name. */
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

/** An input for each parameter. The type of an input's transform tells which values it accepts. */
type Takes<Params> = {
  [Key in keyof Params]-?: {
    [SIGNAL]: { transformFn: ((value: Exclude<Params[Key], undefined>) => unknown) | undefined };
  };
};
