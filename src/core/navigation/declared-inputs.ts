import { reflectComponentType, type Type } from '@angular/core';
import type { ScreenParams } from './screen';

/** The names of the parameters that the component has inputs for. The others are not passed. */
export function declaredInputs(component: Type<unknown>, params: ScreenParams): string[] {
  const inputs = reflectComponentType(component)?.inputs.map((input) => input.templateName) ?? [];
  return inputs.filter((input) => input in params);
}
