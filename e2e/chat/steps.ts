/*
 * Holds the steps that the chat tests share. The usual path is openChats, which signs in and shows
 * the list, then openRoom, then say, and each waits for its result on the screen, so that the next
 * can start without a pause of its own.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Product, signIn } from '#e2e/product';

const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
/**
 * The picture is made in memory, so the tests need no file on disk. They find it in the chat by
 * this name.
 */
export const PHOTO = { name: 'Sala.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') };

export const button = (within: Page | Locator, name: string): Locator =>
  within.getByRole('button', { name, exact: true });
export const composer = (page: Page): Locator => page.getByRole('textbox', { name: 'Escreva uma mensagem' });
export const lastMessage = (page: Page): Locator => page.locator('view-message').last();
export const roomRow = (page: Page, peer: string): Locator =>
  page.locator('chats-list').getByRole('row').filter({ hasText: peer });

/** Signs in and opens the chat from the menu. */
export async function openChats(page: Page, product: Product, who: string): Promise<void> {
  await signIn(page, product, who);
  await expect(page.locator('home-page')).toBeVisible();
  // Below 1024 pixels the menu must be opened first: a width of 1023 needs the click, 1024
  // doesn't. A page without a fixed size would throw here.
  if (page.viewportSize()!.width < 1024) await button(page, 'Menu').click();
  await page.locator('#menu-crewTalk').click();
  await expect(page.locator('chats-list').getByRole('row').first()).toBeVisible();
}

export async function openRoom(page: Page, peer: string): Promise<void> {
  await roomRow(page, peer).click();
  // The heading must change first. Until then the last message could still be that of the room
  // before.
  await expect(page.locator('chat h2')).toHaveText(peer);
  await expect(lastMessage(page)).toBeInViewport();
}

export async function say(page: Page, text: string): Promise<void> {
  await composer(page).fill(text);
  await button(page.locator('chat-compose'), 'Enviar').click();
  // Waits for the message on the sender's own page. What the other side sees must be checked
  // there.
  await expect(lastMessage(page)).toContainText(text);
}
