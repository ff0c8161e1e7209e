import { Pipe, type PipeTransform } from '@angular/core';

/** The names of an object's enumerable properties, inherited ones included. */
@Pipe({ name: 'objectKeys' })
export class ObjectKeysPipe implements PipeTransform {
  transform(object: object | null | undefined): string[] {
    const keys: string[] = [];
    for (const key in object) keys.push(key);
    return keys;
  }
}

@Pipe({ name: 'keys' })
export class KeysPipe extends ObjectKeysPipe implements PipeTransform {}

/** The keys of a server's reply, without the access level that came with it. */
@Pipe({ name: 'recordKeys' })
export class RecordKeysPipe extends ObjectKeysPipe implements PipeTransform {
  override transform(record: object | null | undefined): string[] {
    return super.transform(record).filter((key) => key !== 'accessLevel');
  }
}
