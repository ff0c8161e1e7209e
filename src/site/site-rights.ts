import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import type { UserRules } from '#core/user/user-rules';

type Part = keyof NonNullable<UserRules['site']>;

/** Whether the user builds all of these parts of the site. While the rules are unknown, the server decides. */
export function mayBuild(...parts: Part[]): boolean {
  const rules = readChoice(userRules);
  return !rules || !!rules.admin || parts.every((part) => rules.site?.[part] === 'read_write_delete');
}

/** The layout belongs to the home page, and is stored with the settings. */
export const mayChooseLayout = (): boolean => mayBuild('pages', 'settings');
