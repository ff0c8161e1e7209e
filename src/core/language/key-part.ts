import type texts from '../../../.generated/i18n/en.json';

/** The translation keys. */
export type TextKey = keyof typeof texts;

/**
 * What may stand between two ends in translation keys: `KeyPart<'shortcut_'>` may be "new_person", and
 * `KeyPart<'', '_about'>` may be "company". Values without a text don't compile.
 */
export type KeyPart<
  Start extends string,
  End extends string = '',
  Key = TextKey,
> = Key extends `${Start}${infer Part}${End}` ? Part : never;
