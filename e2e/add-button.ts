import type { Locator, Page } from '@playwright/test';

/** The main button of a list, which adds a record. Its name says what it adds, such as "Novo: Pessoa, Organização". */
export const addButton = (within: Page | Locator): Locator => within.getByRole('button', { name: /^(Novo|New): / });
