import { Pipe, type PipeTransform } from '@angular/core';
import { keysOf } from './object-keys.pipe';

/** The fields of a server's record, without the access level that came with it. */
@Pipe({ name: 'recordKeys' })
export class RecordKeysPipe implements PipeTransform {
  transform(record: object | null | undefined): string[] {
    return keysOf(record).filter((key) => key !== 'accessLevel');
  }
}
