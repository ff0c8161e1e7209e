/*
 * Sorts a list of rows and a set of tiles by their handles, first with the mouse and then with
 * keys, and compares the order shown in the outputs after each move. The steps build on one
 * another: each expected order starts from the one before.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, openShowcase, test } from '#e2e/showcase';

const handle = (page: Page, name: string): Locator => page.getByRole('button', { name: `Mover ${name}`, exact: true });

async function drag(page: Page, name: string, onto: string): Promise<void> {
  // Measured before the press, since entries may shift once the drag has begun.
  const target = (await handle(page, onto).boundingBox())!;
  await handle(page, name).hover();
  await page.mouse.down();
  // Twelve small moves instead of one jump let the page follow the drag.
  await page.mouse.move(target.x + 20, target.y + 20, { steps: 12 });
  await page.mouse.up();
}

test('rows and tiles are sorted by dragging and by keyboard', async ({ page }) => {
  await openShowcase(page, 'ordering');
  const stages = page.locator('output[data-name=stages]');
  await drag(page, 'Contato', 'Proposta');
  await expect(stages).toHaveText('Visita, Proposta, Contato, Contrato');
  await drag(page, 'Varanda', 'Sala');
  await expect(page.locator('output[data-name=photos]')).toHaveText('Fachada, Varanda, Sala, Cozinha, Suíte');

  await handle(page, 'Visita').focus();
  // The first ArrowUp changes nothing, as Visita is already at the top. The focus must stay on the
  // handle, or the next key would miss it.
  for (const [key, order] of [
    ['ArrowUp', 'Visita, Proposta, Contato, Contrato'],
    ['ArrowDown', 'Proposta, Visita, Contato, Contrato'],
    ['End', 'Proposta, Contato, Contrato, Visita'],
    ['ArrowUp', 'Proposta, Contato, Visita, Contrato'],
  ] as const) {
    await page.keyboard.press(key);
    await expect(stages).toHaveText(order);
    await expect(handle(page, 'Visita')).toBeFocused();
  }
  await expect(page.getByText('Visita: posição 3 de 4')).toBeAttached();
  await expect(page.getByRole('list', { name: 'Fixed' }).getByRole('button')).toHaveCount(0);
});
