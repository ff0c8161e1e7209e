/*
 * Drives the input fields of the showcase: masks, suggestion lists, phone numbers, form errors and
 * text areas. A mask is checked on two sides, the text in the input and the value held by the
 * form, because their formats differ. Both are found through the mask's name, which is the id of
 * the element around them. Pasting uses the browser's clipboard, so a test needs the clipboard
 * permissions and a focused field before it pastes.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, openShowcase, test } from '#e2e/showcase';

test.beforeEach(({ page }) => openShowcase(page, 'fields'));

const field = (page: Page, mask: string): Locator => page.locator(`#${mask} input`);

/** The value in the form. */
const held = (page: Page, mask: string): Locator => page.locator(`#${mask} output`);

/**
 * Goes through the browser's own paste, which inserts at the focus and replaces a selection. Focus
 * the field before the call.
 */
async function paste(page: Page, text: string): Promise<void> {
  await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
  await page.keyboard.press('ControlOrMeta+V');
}

/**
 * Without a selection, its start is the caret. Separators count as positions too.
 */
const caret = (input: Locator): Promise<number | null> =>
  input.evaluate((native: HTMLInputElement) => native.selectionStart);

test.describe('masks', () => {
  test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

  // The amounts are equal for the three currencies, 1234567.5 at first and 2500.75 after typing.
  // What differs is how they are shown.
  for (const [currency, shown, typed] of [
    ['BRL', '1.234.567,50', '2.500,75'],
    ['USD', '1,234,567.50', '2,500.75'],
    ['EUR', '1.234.567,50', '2.500,75'],
  ]) {
    test(`money in ${currency} is typed, pasted and stored as a number`, async ({ page }) => {
      await page.getByRole('button', { name: currency! }).click();
      const money = field(page, 'currency');
      await expect(money).toHaveValue(shown!);
      // Visiting the field without an edit must not change the number, although its text is
      // formatted.
      await money.focus();
      await page.keyboard.press('ArrowRight');
      await money.blur();
      await expect(held(page, 'currency')).toHaveText('1234567.5');

      // A separator followed by two digits is read as the decimal one, whatever the currency. So
      // "2500.75" works in BRL and "2.500,75" in USD.
      for (const text of ['2500,75', '2500.75', '2.500,75']) {
        await money.selectText();
        await money.pressSequentially(text);
        // The number is held while the user types, but the grouping is checked after the blur.
        await expect(held(page, 'currency')).toHaveText('2500.75');
        await money.blur();
        await expect(money).toHaveValue(typed!);
      }
      for (const text of ['R$ 2.500,75', '2,500.75']) {
        // Filling also focuses the input, which the paste needs.
        await money.fill('');
        await paste(page, text);
        await expect(money).toHaveValue(typed!);
        await expect(held(page, 'currency')).toHaveText('2500.75');
      }
      // An empty amount is held as null, which keeps it apart from zero.
      await money.fill('');
      await expect(held(page, 'currency')).toHaveText('null');
    });
  }

  test('other values are pasted in the formats in which users copy them', async ({ page }) => {
    // The last column is JSON: an area is held as a number, while a CPF, a phone and a date are
    // strings. The phone is wrapped in invisible direction marks, which have to go together with
    // its country code. In 1/3/2026 the day comes first, which gives 2026-03-01.
    for (const [mask, copied, shown, value] of [
      ['propertyArea', '1.250,5 m²', '1.250,5', '1250.5'],
      ['cpf', 'CPF: 111.444.777-35', '111.444.777-35', '"11144477735"'],
      ['phoneBr', '\u202a+55 11 97330-1184\u202c', '(11) 97330-1184', '"11973301184"'],
      ['date', '1/3/2026', '01/03/2026', '"2026-03-01"'],
    ] as const) {
      await field(page, mask).focus();
      await paste(page, copied);
      await expect(field(page, mask)).toHaveValue(shown);
      await expect(held(page, mask)).toHaveText(value);
    }
  });

  test('the caret stays beside the digit that was typed', async ({ page }) => {
    const money = field(page, 'currency');
    await money.selectText();
    await page.keyboard.type('12345');
    // The text is now "12.345" and the caret stands after the 2. Typing 9 gives "129.345" with the
    // caret at 3. Two presses of Backspace remove the 9 and the 2, which leaves "1.345" with the
    // caret at 1, although the separator has moved each time.
    await money.evaluate((native: HTMLInputElement) => native.setSelectionRange(2, 2));
    await page.keyboard.type('9');
    await expect(money).toHaveValue('129.345');
    expect(await caret(money)).toBe(3);
    await page.keyboard.press('Backspace');
    await page.keyboard.press('Backspace');
    await expect(money).toHaveValue('1.345');
    expect(await caret(money)).toBe(1);
    // One undo takes back one Backspace, not both.
    await page.keyboard.press('ControlOrMeta+Z');
    await expect(money).toHaveValue('12.345');
  });

  test('an invalid number is reported and a short year completed when the user leaves the field', async ({ page }) => {
    // The two numbers differ in their last check digit: 24 is wrong and 25 is right. The error
    // waits for the blur, but goes as soon as the number is corrected.
    await field(page, 'cpf').fill('529.982.247-24');
    await expect(page.getByText(/CPF não é válido/)).toBeHidden();
    await field(page, 'cpf').blur();
    await expect(page.getByText(/CPF não é válido/)).toBeVisible();
    await field(page, 'cpf').fill('529.982.247-25');
    await expect(page.getByText(/CPF não é válido/)).toBeHidden();

    await field(page, 'date').selectText();
    await page.keyboard.type('1/3/26');
    // While the user types, "26" could be the start of a longer year, so no date is held yet. The
    // blur settles it as 2026.
    await expect(held(page, 'date')).toHaveText('null');
    await field(page, 'date').blur();
    await expect(field(page, 'date')).toHaveValue('01/03/2026');
    // The format is right, but February has no day 31.
    await field(page, 'date').fill('31/02/2026');
    await field(page, 'date').blur();
    await expect(page.getByText('Esta data não existe no calendário')).toBeVisible();
  });
});

test('empty fields and zeros get the right values', async ({ page }) => {
  // The two fields treat zero in opposite ways: an emptied fine becomes 0, while a 0 typed into
  // the empty months field isn't accepted.
  await field(page, 'fine').fill('');
  await field(page, 'fine').blur();
  await expect(field(page, 'fine')).toHaveValue('0');
  await expect(held(page, 'fine')).toHaveText('0');
  await field(page, 'months').fill('');
  await field(page, 'months').press('0');
  await expect(field(page, 'months')).toHaveValue('');
  await field(page, 'months').fill('120');
  await expect(field(page, 'months')).toHaveCSS('width', '35px');
  await field(page, 'number').fill('21');
  await field(page, 'number').blur();
  await expect(page.getByText('Informe no máximo 20')).toBeVisible();
});

test('a long list of suggestions works by keyboard', async ({ page, faults }) => {
  // Other fields of the showcase show the same value, which has no translation while it is typed.
  faults.expect(/missing text: celular/);
  const street = page.getByRole('combobox', { name: 'Street' });
  await page.locator('input-autocomplete', { has: street }).locator('.arrow-dropdown').click();
  await expect(page.getByRole('option', { name: 'Alameda Lorena, 1', exact: true })).toBeVisible();
  // Words are matched separately, without regard to case or accents, so "joao 196" finds "Avenida
  // São João, 196".
  await street.pressSequentially('joao 196');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(street).toHaveValue('Avenida São João, 196');
  await expect(page.locator('#heard')).toHaveText('selected Avenida São João, 196');
  // The arrow key opens the list again. Escape has to close it without taking the focus from the
  // field.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('listbox')).toBeHidden();
  await expect(street).toBeFocused();

  // A text that isn't in the list is kept, but reported as custom instead of selected.
  await street.fill('Rua Nova');
  await street.blur();
  await expect(page.locator('#heard')).toHaveText('custom Rua Nova');
  const kind = page.getByRole('combobox', { name: 'Kind' });
  await expect(kind).toHaveValue('Comercial');
  // Typing a label in full is as good as choosing it: on blur "celular" is stored under its key,
  // "cellphone".
  await kind.fill('celular');
  await kind.blur();
  await expect(page.locator('#suggested')).toContainText('"kind": "cellphone"');
});

test('suggestions move with their field when the page scrolls', async ({ page }) => {
  const street = page.getByRole('combobox', { name: 'Street' });
  await page.locator('input-autocomplete', { has: street }).locator('.arrow-dropdown').click();
  const list = page.getByRole('listbox');
  // Both boxes are measured from the viewport, so the difference stays constant if the list
  // follows its field.
  const distance = async (): Promise<number> => (await list.boundingBox())!.y - (await street.boundingBox())!.y;
  const before = await distance();
  // Wheel events go to the element under the pointer, so it has to be over the page first.
  await page.mouse.move(900, 300);
  await page.mouse.wheel(0, -60);
  await expect.poll(distance).toBe(before);
  // A small scroll carries the list along, but a long one must close it.
  await page.mouse.wheel(0, -5000);
  await expect(list).toBeHidden();
});

test('the late answer to an earlier search is ignored', async ({ page }) => {
  const city = page.getByRole('combobox', { name: 'City' });
  await city.pressSequentially('s');
  // One letter isn't enough to start a search.
  await expect(page.getByRole('listbox')).toBeHidden();
  await city.pressSequentially('an');
  // Gives the search for "san" time to start before the text is replaced.
  await page.waitForTimeout(400);
  await city.fill('São V');
  await expect(page.getByRole('option')).toHaveText(['São Vicente']);
  // Gives the answer to "san" time to arrive. The options must still be those for "São V".
  await page.waitForTimeout(1200);
  await expect(page.getByRole('option')).toHaveText(['São Vicente']);
  await page.getByRole('option').click();
  await expect(page.locator('#suggested')).toContainText('"São Vicente"');
  // A chosen city goes to the value and leaves the input empty for the next search.
  await expect(city).toHaveValue('');
  await city.fill('Recife');
  await expect(page.getByText('Nada encontrado')).toBeVisible();
});

test('a pasted phone sets its country', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const number = page.locator('phone-input').first().getByRole('textbox', { name: 'Telefone' });
  await number.selectText();
  await paste(page, '+351 961 234 567');
  // The country code moves from the pasted text to the country button.
  await expect(number).toHaveValue('961 234 567');
  await page.getByRole('button', { name: 'País +351' }).first().click();
  await page.getByRole('textbox', { name: 'Buscar' }).pressSequentially('estados uni');
  await page.keyboard.press('Enter');
  // After the choice the focus returns to the button, which now carries the new code.
  await expect(page.getByRole('button', { name: 'País +1' }).first()).toBeFocused();
  // The digits stay the same and are grouped in the pattern of the new country.
  await expect(number).toHaveValue('(961) 234-567');
  await page.getByRole('button', { name: 'Remover este telefone' }).click();
  await expect(page.getByRole('button', { name: 'Remover este telefone' })).toHaveCount(0);
});

test("fields report their errors to the form, and show the form's own", async ({ page }) => {
  const form = page.locator('form');
  const state = page.locator('#form-state');
  await expect(form.getByLabel('Notes')).toBeDisabled();
  // Saving an untouched form makes the errors visible without a visit to each field.
  await form.getByRole('button', { name: 'Save' }).click();
  await expect(form.getByText('Preencha este campo')).toHaveCount(5);
  await expect(form.getByText('Informe no máximo 10')).toBeVisible();
  await form.getByLabel('Name *').fill('Ana');
  // The spaces around the address must not reach the form's value, which is checked below.
  await form.getByLabel('E-mail').fill(' ana@kavori.com.br ');
  await form.getByLabel('Telefone *').fill('11981142050');
  await form.getByRole('radio', { name: '12 months' }).focus();
  // Within a radio group the arrow moves to the next choice, here the one held as 30. Tab leaves
  // the group for the checkbox, which Space ticks.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  await expect(form.getByRole('checkbox', { name: 'Agrees to the terms' })).toBeChecked();
  await form.getByLabel('Discount').fill('7,5');
  await form.getByLabel('Monthly income').fill('0');
  await form.getByLabel('New password').fill('segredo');
  // One letter too many makes the passwords differ, and together with the zero income it keeps the
  // form invalid.
  await form.getByLabel('Once more').fill('segredos');
  await form.getByLabel('Once more').blur();
  await expect(form.getByText('Informe um valor acima de zero')).toBeVisible();
  await expect(state).toContainText('"valid": false');
  // A point followed by three digits groups thousands, so this is 32500 and not 32.5.
  await form.getByLabel('Monthly income').fill('32.500');
  await form.getByLabel('Once more').fill('segredo');
  await expect(state).toContainText('"valid": true');
  await expect(state).toContainText('"email": "ana@kavori.com.br"');
  await expect(state).toContainText('"income": 32500');
  await expect(state).toContainText('"contract": 30, "agrees": true');
});

test('fields that validate themselves show errors when the user leaves them', async ({ page }) => {
  const email = page.locator('validated-text-input').first();
  await email.getByRole('textbox').focus();
  await email.getByRole('textbox').blur();
  await expect(email).toContainText('Preencha este campo');
  await email.getByRole('textbox').focus();
  // The error is hidden while the user is in the field, and checked again on leaving it.
  await expect(email).not.toContainText('Preencha este campo');
  // A domain without a dot counts as incomplete.
  await page.keyboard.type('ana@kavori');
  await email.getByRole('textbox').blur();
  await expect(email).toContainText('não está completo');

  const [description, cpf] = [page.locator('input-item').first(), page.locator('input-item').last()];
  await description.getByRole('textbox').fill('529.982.247-24, com a esposa');
  // The text has 28 characters. It isn't cut at 20, but the counter changes its colour.
  await expect(description.getByText('28/20')).toHaveClass(/color-danger/);
  await cpf.getByRole('textbox').blur();
  await cpf.getByRole('textbox').focus();
  await cpf.getByRole('textbox').blur();
  await expect(cpf).toContainText('O CPF não é válido');
});

test('a text area is as high as its text, up to its limit', async ({ page }) => {
  const [short, long] = [page.getByLabel('Notes', { exact: true }), page.getByLabel('Long notes')];
  // The long text has reached the limit, so it scrolls inside. The short one grows with its text
  // and needs no scrollbar.
  await expect(long).toHaveCSS('height', '100px');
  await expect(long).toHaveCSS('overflow-y', 'auto');
  await expect(short).toHaveCSS('overflow-y', 'hidden');
  const before = (await short.boundingBox())!.height;
  await short.fill('one\ntwo');
  expect((await short.boundingBox())!.height).toBeGreaterThan(before);
});
