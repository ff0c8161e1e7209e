import { Pipe, type PipeTransform } from '@angular/core';

/** Whether any field of the group has a non-empty text or list. */
@Pipe({ name: 'hasFilledFields' })
export class HasFilledFieldsPipe implements PipeTransform {
  transform(rows: readonly (readonly { value?: unknown }[])[] | null | undefined): boolean {
    return !!rows?.some((row) =>
      row.some(({ value }) => (typeof value === 'string' || Array.isArray(value)) && value.length > 0),
    );
  }
}
