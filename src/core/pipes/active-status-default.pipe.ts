import { Pipe, type PipeTransform } from '@angular/core';

/** The status to show for an entry of a list. The first entry is active by default, and then says nothing. */
@Pipe({ name: 'activeStatusDefault' })
export class ActiveStatusDefaultPipe implements PipeTransform {
  transform(status: string | null | undefined, index: number): string {
    if (index) return status ?? '';
    return status ? (status === 'active' ? '' : status) : 'active';
  }
}
