/*
 * Measures the chats between two users, with a short and a long history: opening the list and a
 * room, sending a message, its arrival in a second browser, and the longest blocks while
 * scrolling. `fill` marks the oldest message with a known text, by which `toTheTop` later sees
 * that the whole history is loaded. `write` prepares a message without sending it, so that the
 * measures can begin with the sending.
 */
import type { Page } from '@playwright/test';
import type { UserProfile } from '#core/user/user-profile';
import { writeTalk } from '#local/chat/demo/demo-chats';
import type { Services } from '#local/services';
import type { Bench } from './kit/bench.ts';
import { clickUntil, followUntil, openAt, scrollThrough, timed } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';
import { signIn } from './kit/stage.ts';

const ROOM = 'chats-list [role=row]';
const MESSAGE = 'view-message';
const FIRST = 'O começo de tudo';
const WORDS = 'Gostou da planta, mas achou o condomínio alto. ';
const [ANA, THIAGO] = ['ana-martins', 'thiago-barreto'];

/** Adds a chat with `count` messages, and a tenth as many other chats. */
function fill(services: Services, _database: string, count: number): void {
  // Messages are an hour apart and the last is `ago` milliseconds old: with a length of 2 and a
  // day, they are 25 and 24 hours old. Senders alternate, beginning with the peer, and the texts
  // vary from one to four repetitions.
  const talk = (peer: string, length: number, ago: number): void =>
    writeTalk(
      services,
      Array.from({ length }, (_, i) => ({
        type: 'text',
        status: 'sended',
        userFrom: i % 2 ? ANA : peer,
        content: i ? WORDS.repeat(1 + (i % 4)) : FIRST,
        date: new Date(Date.now() - ago - (length - i - 1) * 3_600_000).toISOString(),
      })),
    );
  // The new users are copies of this profile with their own identity, so it must exist before.
  const like = services.documents.get<UserProfile>('usersProfile', THIAGO)!;
  for (let i = 0; i < count / 10; i++) {
    const [uid, email] = [`broker-${i}`, `broker-${i}@kavori.local`];
    services.documents.set('usersProfile', uid, { ...like, uid, email, nickname: uid, fullname: `Corretor ${i}` });
    talk(uid, 2, 86_400_000);
  }
  // Ends now, a day after the other chats, which makes this the most recent one.
  talk(THIAGO, count, 0);
}

const inList = (page: Page): Promise<void> => openAt(page, 'chats', ROOM);
/**
 * The room's key stays the same for both users, and only the peer differs: Ana opens it with
 * Thiago, and the second browser with Ana.
 */
const inRoom = (page: Page, peer = THIAGO): Promise<void> =>
  openAt(page, `chats/${peer}/${encodeURIComponent(`${ANA}+${THIAGO}`)}`, MESSAGE);

async function toTheTop(page: Page): Promise<void> {
  const isThere = (): Promise<boolean> =>
    page.evaluate((first) => !!document.querySelector('.days')?.textContent.includes(first), FIRST);
  for (let stretch = 0; !(await isThere()); stretch++) {
    if (stretch > 200) throw new Error('The room never came to its beginning.');
    // Repeated in each round, because the beginning is reached only after several pages, and rows
    // added above can move the list away from its top.
    await page.evaluate(() => void (document.querySelector('[role=log]')!.scrollTop = 0));
    await page.waitForTimeout(300);
  }
}

async function allLoaded(page: Page): Promise<void> {
  await inRoom(page);
  await toTheTop(page);
}

/**
 * Shared by all pages of this process and only ever rising, so that the text of an earlier message
 * can't pass for the one awaited.
 */
let sent = 0;

/** Types a message and returns the selector of its future row. */
async function write(page: Page): Promise<string> {
  await page.locator('chat-compose textarea').fill(`Mensagem ${++sent}`);
  // Marks the messages already shown, so that the returned selector matches only rows drawn later.
  // This has to happen before the message is sent.
  await page.evaluate(() =>
    document.querySelectorAll('view-message').forEach((one) => one.setAttribute('data-old', '')),
  );
  return `${MESSAGE}:not([data-old])`;
}

/**
 * A context of its own keeps the second sign-in apart from the first. Opening the room and typing
 * come before the clock starts; it stops when the message shows both in the first user's list and
 * in the open room.
 */
async function reachesTheOther(page: Page): Promise<number> {
  const context = await page
    .context()
    .browser()!
    .newContext({ baseURL: new URL(page.url()).origin, locale: 'pt-BR', serviceWorkers: 'block' });
  try {
    const other = await context.newPage();
    await other.goto('/');
    await signIn(other, 'thiago');
    await inRoom(other, ANA);
    await write(other);
    return await timed(async () => {
      await other.keyboard.press('Enter');
      await page.locator(ROOM, { hasText: `Mensagem ${sent}` }).waitFor();
      await page.locator(MESSAGE).last().getByText(`Mensagem ${sent}`).waitFor();
    });
  } finally {
    await context.close();
  }
}

async function send(page: Page): Promise<void> {
  await page.keyboard.press('Enter');
  // Leaves time for the work that follows the key press, which would otherwise fall outside the
  // recording.
  await page.waitForTimeout(1000);
}

/**
 * For a sent message, `write` is awaited as an argument, so it has finished before `clickUntil`
 * starts its clock. `runs` stands after the spread, as it must replace the value from `time`.
 */
export const bench: Bench = {
  crowd: { few: 100, many: 2000, fill },
  rows: [
    pageSize('chats', ROOM),
    time('the rooms show', (page) => followUntil(page, 'chats', ROOM), { limit: A_MOMENT }),
    time('a room opens', (page) => clickUntil(page, ROOM, MESSAGE), { before: inList, limit: A_MOMENT }),
    {
      ...time('a sent message shows', async (page) => clickUntil(page, 'chat-compose .send', await write(page)), {
        before: allLoaded,
      }),
      runs: 2,
    },
    { ...time('it reaches the other browser', reachesTheOther, { before: inRoom, limit: A_MOMENT }), runs: 2 },
    block('longest block while all pages are added', toTheTop, { before: inRoom }),
    block('longest block on the way back down', (page) => scrollThrough(page, MESSAGE, 20), { before: allLoaded }),
    block('longest block when a message is added', send, { before: (page) => allLoaded(page).then(() => write(page)) }),
  ],
};
