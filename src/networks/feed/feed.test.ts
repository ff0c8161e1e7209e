import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { ApplicationRef, signal, type Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { fillDealSearchProfile } from '#deals/deal-search-profile';
import { ProfileCardComponent } from '#deals/inputs/profile-card.component';
import { Device } from '#platform/device/device';
import { fillProperty, type PropertyPhoto } from '#properties/property';
import { type NetworkPost, newNetworkPost, type PostComment, PostOwnerType } from '../network-post';
import { CommentItemComponent } from './comment-item.component';
import { unreadReplies } from './comment-thread';
import { FeedComponent } from './feed.component';
import { OpenedFeed } from './opened-feed.service';
import { PostContentComponent } from './post-content.component';
import { PostEditModalComponent } from './post-edit-modal.component';

/**
 * The same id as the author in `post`, so the posts are the user's own unless a test says
 * otherwise.
 */
const user = { uid: 'ana', fullname: 'Ana', database: 'own' };
let http: HttpTestingController;
let closed: unknown[];
let told: string[];

beforeEach(() => {
  [closed, told] = [[], []];
  // Accepts calls but never reports a size, so nothing in these tests depends on layout.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe = (): void => undefined;
      disconnect = (): void => undefined;
    },
  );
  // `push` returns the new length, which serves as the number that a notice call gives back.
  const tell = (text: string): number => told.push(text);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideTranslateService(),
      OpenedFeed,
      { provide: Navigation, useValue: {} },
      { provide: Device, useValue: {} },
      { provide: Dialogs, useValue: {} },
      { provide: NoticeService, useValue: { show: tell, error: tell, notices: () => [] } },
      { provide: CurrentUserService, useValue: { user: signal({ uid: 'ana', profile: user }) } },
      { provide: Screen, useValue: new Screen('modal', '', {}, (result) => closed.push(result)) },
    ],
  });
  http = TestBed.inject(HttpTestingController);
});
afterEach(() => {
  vi.unstubAllGlobals();
  // Fails if a request was sent that the test didn't answer, which also catches requests that
  // shouldn't have been made.
  http.verify();
});

/**
 * The timeout lets waiting promise callbacks run first, and the tick then runs effects and renders
 * what they changed.
 */
const settle = async (): Promise<void> => {
  await new Promise((resolve) => setTimeout(resolve));
  TestBed.tick();
};

function show<T>(component: Type<T>, inputs: object): { fixture: ComponentFixture<T>; view: HTMLElement } {
  const fixture = TestBed.createComponent(component);
  // Required inputs have to be set before the first tick, because reading one without a value
  // throws.
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  TestBed.tick();
  return { fixture, view: fixture.nativeElement as HTMLElement };
}

/** Answers the next request and returns what it sent. */
async function answer(path: string, body: object, status = 200): Promise<unknown> {
  // Throws unless exactly one open request has this URL, so it also proves that a double click
  // sent only one.
  const asked = http.expectOne(TestBed.inject(ApiUrlService).apiUrl() + path);
  asked.flush(JSON.stringify(body), { status, statusText: String(status) });
  await settle();
  // A request without a body gives null.
  return JSON.parse((asked.request.body as string | null) ?? 'null');
}

/**
 * Setting `value` from code fires no event, so the input event is sent by hand.
 */
function type(view: HTMLElement, text: string): void {
  const field = view.querySelector('textarea')!;
  field.value = text;
  field.dispatchEvent(new Event('input'));
  TestBed.tick();
}

const send = (view: HTMLElement): void => (view.querySelector<HTMLElement>('.button.main')!.click(), TestBed.tick());
const post = (given: Partial<NetworkPost> = {}): NetworkPost =>
  newNetworkPost({ db_id: '7', content: 'Bom dia', user_id: 'ana', ...given });
/**
 * Numbered from 1: `photos(2)` has the URLs `/1.jpg` and `/2.jpg`.
 */
const photos = (count: number): PropertyPhoto[] =>
  Array.from({ length: count }, (_, i) => ({ url: `/${i + 1}.jpg` }) as PropertyPhoto);
/**
 * Written by someone other than the current user, with the id as its text.
 */
const comment = (db_id: string, given: Partial<PostComment> = {}): PostComment => ({
  db_id,
  content: db_id,
  user: { db_id: 'diego', fullname: 'Diego', profile_image_url: null, company_name: '' },
  user_id: 'diego',
  created_at: '2026-03-05T12:00:00Z',
  replies: [],
  replies_count: 0,
  ...given,
});

describe('a post', () => {
  // At most four photos are drawn, and the label counts the rest: 7 photos give 4 pictures and
  // `+3`. With exactly 4 there is no label, so its text is undefined.
  it.each([
    [0, 0, undefined],
    [2, 2, undefined],
    [4, 4, undefined],
    [5, 4, '+1'],
    [7, 4, '+3'],
  ])('of a property with %i photos draws %i', (count, drawn, rest) => {
    const property = { ...fillProperty({}), photos: photos(count) };
    const { view } = show(PostContentComponent, { post: post({ type: 'property', property }) });
    expect(view.querySelectorAll('img')).toHaveLength(drawn);
    expect(view.querySelector('post-property-photos b')?.textContent).toBe(rest);
  });

  // These posts name a kind but carry no picture, profile or property to go with it.
  it.each([
    ['image', 'image_not_found'],
    ['deal', 'profile_not_found'],
    ['property', 'property_not_found'],
  ] as const)('of the kind %s says that what it carried is gone', (type, text) => {
    expect(show(PostContentComponent, { post: post({ type }) }).view.querySelector('.not-found')?.textContent).toBe(
      text,
    );
  });

  it('shows its text as text, with links', () => {
    const { view } = show(PostContentComponent, { post: post({ content: '<b>2 < 3</b> em www.casa.exemplo' }) });
    expect(view.querySelector('.text')?.textContent).toBe('<b>2 < 3</b> em www.casa.exemplo');
    expect(view.querySelector('.text a')?.getAttribute('href')).toBe('http://www.casa.exemplo');
  });
});

it('shows the property before the search profile, and its cover before its first photo', () => {
  const profile = fillDealSearchProfile({ type: 'Sítio', stage: 'launch', bedroom: 1, bathroom: 2 });
  expect(show(ProfileCardComponent, { profile }).view.textContent).toContain('launch · 1 bed · 2 bathrooms');
  const property = { ...fillProperty({ property_type: 'Casa', bedroom: 3 }), photos: photos(2) };
  // Gives undefined if no picture is drawn.
  const picture = (given: object): string | null | undefined =>
    show(ProfileCardComponent, { property: { ...property, ...given } })
      .view.querySelector('img')
      ?.getAttribute('src');
  expect(show(ProfileCardComponent, { profile, property }).view.textContent).toMatch(/^Casa\s*3 beds$/);
  // A cover wins over the photos, without one the first photo is taken, and `photos` that isn't a
  // list draws no picture.
  expect([{ cover_photo: { url: '/cover.jpg' } }, {}, { photos: {} }].map(picture)).toEqual([
    '/cover.jpg',
    '/1.jpg',
    undefined,
  ]);
});

describe('the edit dialog', () => {
  it.each([
    [PostOwnerType.RealEstate, '/post/7'],
    [PostOwnerType.NetworkGroup, '/network/net/post/7'],
  ])('of owner %i saves a copy at %s, and can try again', async (postParent, path) => {
    // Kept to check that the dialog works on a copy: its content must stay `Bom dia` throughout.
    const stored = post();
    const { view } = show(PostEditModalComponent, { post: stored, postParent, network_database: 'net' });
    type(view, '');
    // An empty text post is turned down before any request. If this click did send one, `answer`
    // below would find two and throw.
    send(view);
    expect(view.textContent).toContain('post_add_something');
    type(view, 'Boa tarde');
    send(view);
    await answer(path, {}, 500);
    // After the failed request the dialog is still open and holds the typed text, so the next
    // click sends it again.
    expect([closed, stored.content]).toEqual([[], 'Bom dia']);
    expect(view.textContent).toContain('error_update');
    send(view);
    expect(await answer(path, {})).toMatchObject({ post: { type: 'text', content: 'Boa tarde' } });
    // The new text reaches the caller only as the result of the closed screen.
    expect([closed, stored.content]).toEqual([['Boa tarde'], 'Bom dia']);
  });

  it('lets a picture stand without a text, but keeps the picture', async () => {
    const { view } = show(PostEditModalComponent, { post: post({ type: 'image', image_url: '/1.jpg' }) });
    // The dialog offers no button at the picture, so the text is all that changes.
    expect(view.querySelector('.edit-image button')).toBeNull();
    type(view, '');
    send(view);
    await answer('/post/7', {});
    expect(closed).toEqual(['']);
  });
});

it('keeps a draft, and a post that is being sent, in the feed where it was written', async () => {
  const { fixture, view } = show(FeedComponent, { database: 'a', postParent: PostOwnerType.NetworkGroup, user });
  // A changed database makes the feed read its first page, which has to be answered before the box
  // is checked.
  const open = async (database: string): Promise<string> => {
    fixture.componentRef.setInput('database', database);
    TestBed.tick();
    await answer(`/network/${database}/posts`, { posts: [], cursor: '' });
    return view.querySelector('textarea')!.value;
  };
  // Sets the value that the input already has, so this only answers the read started by `show`.
  await open('a');
  type(view, 'Só para a');
  send(view);
  await answer('/network/a/posts', {}, 500);
  // The items are evaluated in order: the feed is switched to `b`, where the box is empty, and
  // back to `a`, where the unsent text returns.
  expect([told, await open('b'), await open('a')]).toEqual([['post_send_error'], '', 'Só para a']);

  send(view);
  // The second click comes while the first request is open and must not send another.
  send(view);
  await open('b');
  await answer('/network/a/posts', post());
  // The post for `a` arrives while `b` is open and must not appear there.
  expect(view.querySelector('post-content')).toBeNull();
  expect(await open('a')).toBe('');
});

describe('comments', () => {
  it.each([
    ['their author', 'diego', 'ana', true],
    ["the network's owner", 'ana', 'ana', true],
    ['another member', 'bruno', 'ana', false],
    ["a colleague in the agency's feed", 'ana', undefined, false],
  ])('can be deleted by %s', async (_, userId, networkOwnerId, offered) => {
    // The script and the `onerror` handler must be gone from the rendered comment, while the bold
    // text and the image remain.
    const content = '<b>Oi</b><script>x()</script><img src="x" onerror="x()">';
    const { view } = show(CommentItemComponent, { comment: comment('1', { content }), userId, networkOwnerId });
    expect(!!view.querySelector('.remove-post')).toBe(offered);
    await TestBed.inject(ApplicationRef).whenStable();
    expect(view.querySelector('.words')?.innerHTML).toContain('<b>Oi</b><img src="x"></div>');
  });

  it('keep correct counts while comments are written and deleted', async () => {
    const feed = TestBed.inject(OpenedFeed);
    // The first page is passed in, so no request for posts is made.
    feed.open('', { posts: [post()], cursor: '' });
    const thread = feed.threadOf(post());
    const count = (): number => feed.list.rows()[0]!.comments_count;
    const first = (): PostComment => thread.list.rows()[0]!;
    thread.toggle();
    const comments = [comment('1', { replies: [comment('2')], replies_count: 3 })];
    await answer('/post/7/comments', { comments, cursor: '' });
    // The post's count follows the single page of comments and becomes 1. Of 3 replies 1 is
    // loaded, so 2 are unread.
    expect([count(), unreadReplies(first())]).toEqual([1, 2]);

    // The only loaded reply is deleted; the others must still be reachable.
    void thread.removeReply('2', '1');
    await answer('/post/7/comments/2', {});
    // Deleting leaves 2 replies on record and none loaded, so the thread reads them on its own.
    await answer('/post/7/comments/1/replies', [comment('3'), comment('4')]);
    expect([first().replies.length, unreadReplies(first())]).toEqual([2, 0]);

    thread.replyTo(first());
    thread.text.set('1 < 2\nnão?');
    // The handler is attached before the answer, so the rejection is already caught when it comes.
    const refused = thread.send().catch(() => 'refused');
    await answer('/post/7/comments', {}, 500);
    expect(await refused).toBe('refused');
    // Nothing is typed again: the text and the comment it replies to outlive the failed attempt.
    void thread.send();
    expect(await answer('/post/7/comments', comment('5'))).toEqual({ content: '1 &lt; 2<br>não?', comment_id: '1' });
    // A reply raises the comment's own number from 2 to 3 but not the post's count, which covers
    // only top-level comments.
    expect([count(), first().replies_count, thread.text(), thread.answered()]).toEqual([1, 3, '', undefined]);

    void thread.removeComment('1');
    await answer('/post/7/comments/1', {});
    expect([count(), thread.list.rows()]).toEqual([0, []]);
  });
});
