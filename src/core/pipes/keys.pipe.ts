import { Pipe, type PipeTransform } from '@angular/core';
import { ObjectKeysPipe } from './object-keys.pipe';

/** The short name of `objectKeys`. */
@Pipe({ name: 'keys' })
export class KeysPipe extends ObjectKeysPipe implements PipeTransform {}
