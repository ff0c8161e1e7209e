import type { Opening, ParamsOf, ScreenName } from './names';

/** A screen with its parameters, for tables of what leads where. */
export interface Destination {
  name: ScreenName;
  params: ParamsOf<ScreenName>;
}

/** Checks the two against each other here, where both are known; whoever opens them needn't know which screen it is. */
export function destination<Name extends ScreenName, Given extends ParamsOf<Name>>(
  name: Name,
  ...[params]: Opening<Name, Given>
): Destination {
  return { name, params: params ?? {} };
}
