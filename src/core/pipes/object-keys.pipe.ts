import { Pipe, type PipeTransform } from '@angular/core';

/** The names of all that can be listed on an object, inherited names included. */
export function keysOf(object: object | null | undefined): string[] {
  const keys: string[] = [];
  for (const key in object) keys.push(key);
  return keys;
}

@Pipe({ name: 'objectKeys' })
export class ObjectKeysPipe implements PipeTransform {
  transform(object: object | null | undefined): string[] {
    return keysOf(object);
  }
}
