import { Pipe, type PipeTransform } from '@angular/core';

/** The first entry of a list is the active one unless it says otherwise, and "active" needs no words there. */
@Pipe({ name: 'activeStatusDefault' })
export class ActiveStatusDefaultPipe implements PipeTransform {
  transform(value: string | null | undefined, index: number): string {
    if (index !== 0) return value ?? '';
    return value ? (value === 'active' ? '' : value) : 'active';
  }
}
