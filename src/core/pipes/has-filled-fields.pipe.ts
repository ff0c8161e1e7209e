import { Pipe, type PipeTransform } from '@angular/core';

/** Whether a group of fields has anything to show: a text or a list that isn't empty. */
@Pipe({ name: 'hasFilledFields' })
export class HasFilledFieldsPipe implements PipeTransform {
  transform(rows: readonly (readonly { value?: unknown }[])[] | null | undefined): boolean {
    return !!rows?.some((row) =>
      row.some(({ value }) => (typeof value === 'string' || Array.isArray(value)) && value.length > 0),
    );
  }
}
