import { Pipe, type PipeTransform } from '@angular/core';
import { inCase, type TextCase } from '#core/texts/text-case';

/** Writes labels in capitals or as titles: `{{ 'total_value' | translate | textCase: 'titlecase' }}`. */
@Pipe({ name: 'textCase' })
export class TextCasePipe implements PipeTransform {
  transform(text: string | null | undefined, mode: TextCase): string {
    return inCase(text, mode);
  }
}
