/*
 * Tests the partner feed from both sides and then the life of a single post. The first test keeps
 * two signed-in pages open at once and switches between them, so each step on one page prepares
 * what the other must show. The second stays on one page and follows the top of the feed as posts
 * are added, edited and deleted.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from '#e2e/product';
import { enter, menuEntry, openFeed, postWith, useOptions } from './feed-steps.ts';

const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

/**
 * Needs the post's comments to be open, with a single text box in it. Waiting for the text in the
 * last comment makes sure it has arrived before the other page looks for it.
 */
async function comment(post: Locator, text: string): Promise<void> {
  await post.getByRole('textbox').fill(text);
  await post.getByRole('button', { name: 'Enviar' }).click();
  await expect(post.locator('comment-item').last()).toContainText(text);
}

test('a property is posted; a partner sees the badge, comments and gets a reply', async ({
  page,
  product,
  elsewhere,
}) => {
  const partner = await elsewhere();
  await Promise.all([enter(page, product, 'ana'), enter(partner, product, 'diego')]);
  const badge = menuEntry(partner).locator('.badge');
  await openFeed(page);
  // Starting point for the count: the partner has nothing unread before the post is published.
  await expect(badge).toBeHidden();

  const box = page.locator('post-compose');
  await box.getByRole('button', { name: 'Imóvel' }).click();
  await page.locator('search-properties').getByRole('searchbox').fill('Aspicuelta');
  await page
    .locator('search-properties property-item')
    .filter({ hasText: 'Studio' })
    .filter({ hasText: 'Aspicuelta' })
    .first()
    .click();
  await expect(box.locator('profile-card')).toContainText('R$');
  await box.getByRole('textbox').fill('Chaves na portaria');
  await box.getByRole('button', { name: 'Publicar' }).click();
  const ours = postWith(page, 'Chaves na portaria');
  await expect(ours.locator('profile-card')).toContainText('R$');
  // Publishing empties the compose box, including the attached property.
  await expect(box.locator('profile-card')).toBeHidden();

  // The partner's page has not been touched since signing in, so the badge must update by itself.
  await expect(badge).toHaveText('1');
  await openFeed(partner);
  // Opening the feed counts as having seen the post.
  await expect(badge).toBeHidden();
  const theirs = postWith(partner, 'Chaves na portaria');
  await theirs.getByRole('button', { name: 'Ver fotos' }).click();
  await partner.getByRole('dialog').getByRole('button', { name: 'Fechar' }).click();
  // An open dialog would block the clicks on the post behind it.
  await expect(partner.getByRole('dialog')).toBeHidden();
  await theirs.getByRole('button', { name: '0 comentário' }).click();
  await comment(theirs, 'Aceita pet?');

  // The button on this page still reads 0 although Diego has commented; opening the comments
  // brings his in, and with it the reply button.
  await ours.getByRole('button', { name: '0 comentário' }).click();
  await ours.getByRole('button', { name: 'Responder' }).click();
  await expect(ours).toContainText('Respondendo a Diego Vale');
  await comment(ours, 'Aceita, até 15 kg.');

  // Diego's page counts his own comment. Closing and reopening the list makes it show the reply
  // that came in meanwhile.
  const count = theirs.getByRole('button', { name: '1 comentário' });
  await count.click();
  await expect(theirs.locator('post-comments')).toBeHidden();
  await count.click();
  await expect(theirs.locator('.answers')).toContainText('Aceita, até 15 kg.');
  // Two comments are visible, his and Ana's answer, but he may delete only one of them.
  await expect(theirs.getByRole('button', { name: 'Excluir' })).toHaveCount(1);
});

test('a picture and a search profile are posted, edited and deleted', async ({ page, product }) => {
  await enter(page, product, 'ana');
  await openFeed(page);
  const box = page.locator('post-compose').first();
  // Means whatever post is on top at that moment, so its target changes with each publishing and
  // deletion.
  const first = page.locator('post-content').first();
  // Nothing has been entered yet, so publishing must be refused with a hint.
  await box.getByRole('button', { name: 'Publicar' }).click();
  await expect(page.getByText('Escreva algo para publicar.')).toBeVisible();

  await box
    .locator('[type=file]')
    .setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') });
  // The preview shows that the picture has been taken in; publishing sooner could find the box
  // still empty.
  await expect(box.getByRole('img', { name: 'Imagem' })).toBeVisible();
  await box.getByRole('button', { name: 'Publicar' }).click();
  await expect(first.getByRole('img', { name: 'Imagem' })).toHaveAttribute('src', /\/files\//);

  const dialog = page.locator('post-edit-modal');
  await useOptions(first, 'Editar');
  await dialog.getByRole('textbox').fill('Desisti');
  await dialog.getByRole('button', { name: 'Cancelar' }).click();
  // Cancelling after a change asks first, and the post must keep its old content.
  await page.getByRole('button', { name: 'Descartar' }).click();
  await expect(dialog).toBeHidden();
  await expect(first).not.toContainText('Desisti');
  await useOptions(first, 'Editar');
  await dialog.getByRole('textbox').fill('Nossa fachada');
  await dialog.getByRole('button', { name: 'Salvar' }).click();
  await expect(first).toContainText('Nossa fachada');

  await box.getByRole('button', { name: 'Perfil de busca' }).click();
  await page.locator('deal-search').getByRole('searchbox').fill('Primeiro apartamento');
  await page.locator('deal-search').getByRole('row').filter({ hasText: 'Primeiro apartamento' }).first().click();
  // The deal offers profiles to pick from; the one for Sion is what the card must show, before and
  // after publishing.
  await page.locator('deal-profile-select label').filter({ hasText: 'Sion' }).click();
  await page.getByRole('button', { name: 'Selecionar' }).click();
  await expect(box.locator('profile-card')).toContainText('Sion');
  await box.getByRole('button', { name: 'Publicar' }).click();
  await expect(first.locator('profile-card')).toContainText('Sion');

  // The search profile is on top now. Once it is deleted, the picture post edited earlier moves
  // back up.
  await useOptions(first, 'Excluir');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Excluir' }).click();
  await expect(first).toContainText('Nossa fachada');
});
