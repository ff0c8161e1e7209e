/*
 * Changes galleries while the server can't be reached or hasn't answered yet, and checks that the
 * queued work arrives complete, in order and once. Each test first makes its changes on the phone,
 * confirms that they show there, and then lets the connection or the held request go on. The
 * stored photos are compared at the end, including the changes that a colleague made in the
 * meantime.
 */
import type { Locator } from '@playwright/test';
import { actAsInstalledApp, appIsKept } from '#e2e/installed-app';
import { expect, test } from '#e2e/product';
import { changeHouse, house, openHouse, useMenu } from './details-steps.ts';
import { beginOffline, button, field, save, stored } from './form-steps.ts';
import { gallery, openGallery, photo, pick, tile, useGalleryMenu } from './gallery-steps.ts';

test.use({ serviceWorkers: 'allow' });

const ADDRESS = 'Estrada do Sítio, 4';

/**
 * An empty set passes at once, and a picture that failed to load counts as complete too. Callers
 * therefore wait for the expected items or address first.
 */
const areDrawn = (pictures: Locator): Promise<void> =>
  expect.poll(() => pictures.evaluateAll((all: HTMLImageElement[]) => all.every((one) => one.complete))).toBe(true);

test('a property and its photos that are registered without a connection reach the server later, once', async ({
  page,
  context,
  product,
  faults,
}) => {
  faults.expect(/ERR_INTERNET_DISCONNECTED/);
  await beginOffline(page, product, ADDRESS);
  await save(page);

  await openGallery(page);
  await pick(page, button(page, 'Escolher da galeria'), [photo('a.jpg'), photo('b.jpg'), photo('c.jpg')]);
  await button(page.locator('photo-category-form'), 'Salvar').click();
  // The two covers are different photos: b.jpg is the public one and c.jpg the internal one, which
  // is also stored as private.
  await button(tile(page, 'b.jpg'), 'Capa').click();
  await button(tile(page, 'c.jpg'), 'Capa interna').click();
  await button(gallery(page), 'Salvar').click();
  await button(gallery(page), 'Adicionar').click();
  await pick(page, button(page, 'Tirar uma foto'), [photo('camera.jpg')]);
  await button(page.locator('photo-category-form'), 'Salvar').click();
  await button(gallery(page), 'Fechar').click();
  await useGalleryMenu(page, 'Selecionar');
  // Three photos were chosen, one was taken and this one goes before anything is sent, so 3 + 1 -
  // 1 = 3 are left waiting.
  await tile(page, 'a.jpg').getByRole('checkbox').click();
  await useGalleryMenu(page, 'Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(gallery(page).getByText('Aguarda envio')).toHaveCount(3);

  // Queued photos survive a reload. Wait for them first: a picture that is still loading would lose its object URL.
  await areDrawn(gallery(page).locator('img'));
  await page.reload();
  await button(page, 'Menu').click();
  await page.locator('#menu-properties').click();
  await page.getByRole('row').filter({ hasText: ADDRESS }).click();
  const cover = page.locator('property-header .cover');
  // A blob address shows that the cover still comes from the phone itself.
  await expect(cover).toHaveAttribute('src', /^blob:/);
  await areDrawn(cover);
  expect(stored(product, ADDRESS)).toEqual([]);
  // The phone is online again, but the first upload of each photo gets no reply.
  await page.route('**/photos', (route) => route.abort('internetdisconnected'), { times: 3 });
  await context.setOffline(false);
  // Photos are sorted by position, as their order in the record may differ. Covers are traced by
  // address back to a file name, so a cover that points to no stored photo gives undefined. The
  // camera's photo gets a name made of digits.
  await expect
    .poll(
      () =>
        stored(product, ADDRESS).map(({ photos, cover_photo, cover_photo_private }) => ({
          photos: photos.toSorted((a, b) => a.position - b.position).map((one) => [one.image_name, one.private]),
          covers: [cover_photo, cover_photo_private].map(
            (cover) => photos.find((one) => one.url === cover?.url)?.image_name,
          ),
        })),
      { timeout: 45_000 },
    )
    .toEqual([
      {
        photos: [
          ['b.jpg', false],
          ['c.jpg', true],
          [expect.stringMatching(/^\d+\.jpg$/), false],
        ],
        covers: ['b.jpg', 'c.jpg'],
      },
    ]);
  // The page has to swap its local picture for the stored one without a reload.
  await expect(cover).toHaveAttribute('src', stored(product, ADDRESS)[0]!.cover_photo!.url);
  await expect(page.locator('property-header')).toContainText('3 Fotos');
});

test("a known property's gallery is changed without a connection, and follows once that has gone up", async ({
  page,
  context,
  product,
}) => {
  const { photos: before } = changeHouse(product, {
    multimidias: [{ db_id: 90, category: 'videos', url: 'https://youtu.be/a', position: 1, private: false }],
  });
  // Leaves out the photo that will be deleted, then skips one more and takes the next two. One is
  // changed here and the other by the colleague.
  const [hidden, other] = before.filter(({ description }) => description !== 'Cozinha').slice(1);
  // Empty replies keep the video from needing the real service.
  await page.route(/youtube|ytimg/, (route) => route.fulfill({ body: '' }));
  await actAsInstalledApp(context);
  await openHouse(page, product);
  // The gallery has to work from what the app has stored, so this must finish before the
  // connection is cut.
  await appIsKept(page);
  await openGallery(page);
  await context.setOffline(true);
  await useGalleryMenu(page, 'Selecionar');
  await tile(page, 'Cozinha').getByRole('checkbox').click();
  await useGalleryMenu(page, 'Excluir');
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await button(gallery(page), 'Adicionar').click();
  await pick(page, button(page, 'Escolher das fotos da câmera'), [photo('new.jpg')]);
  await page.getByRole('checkbox', { name: 'new.jpg' }).click();
  await button(page, /Avançar/).click();
  await button(page.locator('photo-category-form'), 'Salvar').click();
  await button(gallery(page), 'Fechar').click();
  await expect(tile(page, 'new.jpg')).toContainText('Aguarda envio');
  await useGalleryMenu(page, 'Selecionar');
  await tile(page, hidden!.description).getByRole('checkbox').click();
  await useGalleryMenu(page, 'Tornar a foto privada');
  await button(gallery(page), 'Encerrar a seleção').click();
  await expect(tile(page, hidden!.description).getByAltText('Privado')).toBeVisible();
  // A colleague changes the same gallery in the meantime.
  changeHouse(product, {
    photos: before.map((one) => (one === other ? { ...one, private: true, description: 'Só para nós' } : one)),
    multimidias: house(product).multimidias.map((video) => ({ ...video, private: true })),
    cover_photo: { db_id: other!.db_id, url: other!.url },
  });

  await context.setOffline(false);
  await expect(tile(page, 'new.jpg').getByRole('img')).toHaveAttribute('src', /^\/files\//);
  await expect(tile(page, 'Cozinha')).toHaveCount(0);
  const kept = before.filter(({ description }) => description !== 'Cozinha').map(({ image_name }) => image_name);
  // The remaining photos keep their order, and the new one goes to the end.
  expect(house(product).photos.map(({ image_name }) => image_name)).toEqual([...kept, 'new.jpg']);
  const saved = house(product);
  const find = ({ db_id }: { db_id: number }): object | undefined => saved.photos.find((one) => one.db_id === db_id);
  // Each photo has to keep the change made to it: hiding one on the phone must not undo the
  // colleague's edit of the other, nor the new cover or the private video.
  expect(find(hidden!)).toMatchObject({ private: true, description: hidden!.description });
  expect(find(other!)).toMatchObject({ private: true, description: 'Só para nós' });
  expect(saved.cover_photo?.db_id).toBe(other!.db_id);
  expect(saved.multimidias).toMatchObject([{ db_id: 90, private: true }]);
});

test.describe('while a copied property is being sent', () => {
  // Requests made by a service worker can bypass the page's routes, and the held request below has
  // to go through one.
  test.use({ serviceWorkers: 'block' });

  test('its photos are put in order, and one of them goes', async ({ page, context, product }) => {
    // Gives the descriptions in order of position, and an empty list as long as the copy isn't
    // stored.
    const named = (): string[] =>
      stored(product, ADDRESS)
        .flatMap(({ photos }) => photos.filter(({ category }) => category === 'photos'))
        .toSorted((a, b) => a.position - b.position)
        .map(({ description }) => description);
    const before = house(product).photos.filter(({ category }) => category === 'photos');
    const [first, second, third, ...others] = before.map(({ description }) => description);
    await actAsInstalledApp(context);
    await openHouse(page, product);
    let send = (): void => undefined;
    // The promise runs its function immediately, so `send` is already the real release when the
    // route is set up.
    const held = new Promise<void>((done) => (send = done));
    await page.route('**/v1/properties', async (route) => {
      // Holds back the creation of the copy, so that its gallery is changed before the server
      // knows the property.
      if (route.request().method() === 'POST') await held;
      await route.continue();
    });
    await useMenu(page, 'Duplicar');
    await page.getByText('Uma cópia').click();
    await button(page, 'Avançar').click();
    await field(page, 'Rua e número *').fill(ADDRESS);
    await page.keyboard.press('Escape');
    await save(page);

    await openGallery(page);
    await useGalleryMenu(page, 'Selecionar');
    await tile(page, third!).getByRole('checkbox').click();
    await useGalleryMenu(page, 'Excluir');
    await button(page.getByRole('alertdialog'), 'Excluir').click();
    await expect(tile(page, third!)).toHaveCount(0);
    await useGalleryMenu(page, 'Ordenar fotos');
    // One press moves the first photo behind the second. With A, B, C and D, deleting C and moving
    // A gives B, A, D.
    await button(gallery(page), `Mover ${first}`).press('ArrowRight');
    await button(gallery(page), 'Salvar').click();
    // Nothing may be stored yet, which proves that the changes above were made while the request
    // was held.
    expect(named()).toEqual([]);
    send();
    await expect.poll(named).toEqual([second, first, ...others]);
  });
});
