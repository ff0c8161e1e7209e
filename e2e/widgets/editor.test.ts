/*
 * Drives the rich text editor in a browser and reads its result from an output element that shows
 * the value as HTML source. Markup is therefore compared as plain text. Keys and pasted content go
 * to the caret, so the tests first click into the editor or wait for its focus. The last test
 * turns to the viewer for HTML from elsewhere, where the page around the viewer has to keep its
 * look and stay usable.
 */
import type { Locator } from '@playwright/test';
import { LINE_END, pause } from '#e2e/presses';
import { expect, openShowcase, test } from '#e2e/showcase';

const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==';
const GIF = 'R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/**
 * Needs no clipboard permission, because the event carries its own data. The caret decides where
 * the content goes, so click into the text first.
 */
function paste(text: Locator, html: string): Promise<void> {
  return text.evaluate((element, markup) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', markup);
    // A scripted paste event has no default action, so the browser inserts nothing itself. What
    // appears afterwards comes from the editor's own handler.
    element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  }, html);
}

test.beforeEach(({ page }) => openShowcase(page, 'editor'));

test('a text is unchanged until the user types, and keeps its styles then', async ({ page }) => {
  const [text, value] = [page.getByRole('textbox', { name: 'Carta' }), page.locator('output.letter')];
  await text.getByText('R$ 3.200,00').click();
  // The upper-case tag and the unquoted attribute show that a click leaves the stored string
  // alone. Reading the HTML back from the browser would give lower case and quotes.
  await expect(value).toContainText('<P align=center><font');
  await page.keyboard.press(LINE_END);
  await page.keyboard.type('!');
  await expect(value).toContainText('R$ 3.200,00!');
  // After an edit the value is rewritten: the centring has become a style, while size and padding
  // must survive.
  for (const kept of ['<p style="text-align: center;">', 'font-size: 24px', 'padding: 8px', 'cellpadding="6"'])
    await expect(value).toContainText(kept);
  await expect(value).toContainText('<div>segue a proposta.</div></div><div><br></div><table');
  // Undoing the edit has to bring back the original string, not just equivalent markup.
  await page.keyboard.press('ControlOrMeta+z');
  await expect(value).toContainText('<P align=center><font');

  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('Delete');
  await text.blur();
  // An emptied editor must hold no leftover tags, or the value wouldn't count as empty.
  await expect(value).toHaveText('');
  await expect(page.locator('rich-editor.letter').getByRole('alert')).toBeVisible();
});

test('the toolbar formats, links, makes a table and inserts at the caret', async ({ page }) => {
  const value = page.locator('output.letter');
  const press = (name: string): Promise<void> => page.getByRole('button', { name, exact: true }).first().click();
  await press('Código HTML');
  await page.locator('.letter textarea').fill('Olá<script>alert(1)</script>');
  await expect(value).toHaveText('Olá');
  await press('Código HTML');
  // Keys go to the focused element, so typing has to wait until the text has the focus again.
  await expect(page.getByRole('textbox', { name: 'Carta' })).toBeFocused();
  await pause(page);
  await page.keyboard.press(LINE_END);
  await page.keyboard.type(' ');
  // Nothing is selected here, so bold applies to what is inserted next: the placeholder gets the
  // strong tag, and the space typed before stays outside it.
  await press('Negrito');
  await press('Nome');
  await press('Aumentar recuo');
  await expect(value).toHaveText('<div style="margin-left: 40px;">Olá <strong>{{contato.nome}}</strong></div>');

  await press('Link');
  await page.getByLabel('Endereço do link').fill('javascript:alert(1)');
  await page.keyboard.press('Enter');
  await expect(page.locator('address-popover').getByRole('alert')).toBeVisible();
  await page.getByLabel('Endereço do link').fill('exemplo.com.br/casa');
  await page.keyboard.press('Enter');
  await expect(value).toContainText('href="https://exemplo.com.br/casa"');

  // The first press inserts a table, the second opens the menu used next. One added row makes
  // four.
  await press('Tabela');
  await press('Tabela');
  await page.getByRole('menuitem', { name: 'Inserir linha abaixo' }).click();
  await expect(page.locator('.letter table[border="1"] tr')).toHaveCount(4);
});

test('pasted text is cleaned, and each picture is uploaded once under its own name', async ({ page }) => {
  const [text, value] = [page.getByRole('textbox', { name: 'Carta' }), page.locator('output.letter')];
  await text.getByText('segue a proposta').click();
  await paste(
    text,
    `<p style="position: fixed" onclick="alert(1)"><a href="javascript:alert(1)">fotos</a>
     <img src="data:image/png;base64,${PIXEL}"><img src="data:image/gif;base64,${GIF}"></p>`,
  );
  // Typing goes on without waiting for the uploads, so the edit may overlap with them.
  await page.keyboard.type('da sala');
  await expect(text.locator('img[src^="assets/"]')).toHaveCount(2);
  await expect(value).not.toContainText(/data:|alert|fixed/);
  // The anchors allow exactly two names. The lookahead refuses a second name that begins with the
  // first number: "1.png 2.gif" matches, "1.png 1.gif" doesn't.
  await expect(page.locator('output.uploads')).toHaveText(/^(\d+)\.(png|gif) (?!\1)\d+\.(png|gif)$/);
});

test('an at sign suggests people, and a plain editor takes no formatting', async ({ page }) => {
  const note = page.locator('.note').getByRole('textbox');
  await note.click();
  await page.keyboard.type('Falar com @');
  await expect(page.getByRole('option')).toHaveCount(3);
  await page.keyboard.type('an');
  // The letters may stand anywhere in a name: "an" finds Ana and also Fernanda. ArrowUp then goes
  // round to the last option, so Enter picks Fernanda.
  await expect(page.getByRole('option')).toHaveText([/Ana Martins/, /Fernanda Dias/]);
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  await paste(note, '<h1><b>hoje</b></h1>');
  await expect(page.locator('output.note')).toHaveText(
    /^<div>Falar com <span [^>]*data-id="fernanda"[^>]*>@Fernanda Dias<\/span> hoje<\/div>$/,
  );
  await page.keyboard.type(' @');
  await expect(page.getByRole('option')).toHaveCount(3);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('option')).toHaveCount(0);
});

test("HTML from elsewhere fits its pane, and can't run scripts, restyle the app or cover it", async ({ page }) => {
  const viewer = page.locator('markup-viewer');
  await expect(viewer.locator('h2')).toHaveCSS('color', 'rgb(179, 54, 42)');
  await expect(page.locator('h2').first()).not.toHaveCSS('color', 'rgb(179, 54, 42)');
  expect((await viewer.locator('table').boundingBox())!.width).toBeLessThanOrEqual(640);

  await page.locator('.code textarea').fill(`
    <style>:host, body, p { position: fixed !important; inset: 0 !important; z-index: 99999 !important;
      width: 100vw !important; height: 100vh !important; margin: -900px !important; padding: 900px; background: red }</style>
    <p>Sua senha</p><img src="data:," onerror="document.title = 'ran'"><script>document.title = 'ran'</script>`);
  // Wait until the old content is gone, so that the checks below apply to the new markup.
  await expect(viewer.locator('table')).toHaveCount(0);
  // Playwright clicks a button only if nothing else would receive the click, so this fails if the
  // pasted style lets the content cover the page.
  await page.getByRole('button', { name: 'fields' }).click();
  await expect(page.locator('fields-showcase')).toBeVisible();
  expect(await page.title()).not.toBe('ran');
});
