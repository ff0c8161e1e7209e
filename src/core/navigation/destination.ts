import type { Opening, ParamsOf, ScreenName } from './names';

/** A screen's name and parameters, for tables of links. */
export interface Destination {
  name: ScreenName;
  params: ParamsOf<ScreenName>;
}

/**
 * Lets the compiler check the parameters against the screen. Code that later opens the destination doesn't know which
 * screen it is.
 */
export function destination<Name extends ScreenName, Given extends ParamsOf<Name>>(
  name: Name,
  ...[params]: Opening<Name, Given>
): Destination {
  return { name, params: params ?? {} };
}
