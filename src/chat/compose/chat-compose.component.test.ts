/*
 * Tests the message field through its DOM events, with message sending and proposal creation
 * replaced by mocks, and tests the text edits behind the emoji picker directly. compose builds a
 * fresh component and returns helpers that set inputs, type and press Enter. The drafts and
 * notices come from the real services, so the tests can watch a draft survive a change of room and
 * read the notices.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { type ChatMessageItem, LONGEST_MESSAGE, newChatMessage } from '../chat-message';
import { ChatService } from '../chat.service';
import { ChatItems } from '../messages/chat-items.service';
import { ProposalItemComponent } from '../messages/proposal-item.component';
import { ChatComposeComponent } from './chat-compose.component';
import { eraseAt, insertAt } from './compose-rules';

/**
 * It has no proposal_key, so sending it must first create the proposal.
 */
const item: ChatMessageItem = { type: 'deal', itemId: '7', itemCode: '3', title: 'Sion', profile_image_url: '' };

async function compose() {
  const sendMessage = vi.fn().mockResolvedValue('1');
  const createProposal = vi.fn().mockResolvedValue({ ...item, proposal_key: 'k' });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ChatService, useValue: { sendMessage } },
      { provide: ChatItems, useValue: { createProposal } },
      { provide: CurrentUserService, useValue: { user: signal({ uid: 'ana' }) } },
      { provide: PlatformService, useValue: { name: 'core' } },
      { provide: Navigation, useValue: {} },
    ],
  }).overrideTemplate(ProposalItemComponent, '');
  const fixture = TestBed.createComponent(ChatComposeComponent);
  // Sets the inputs, then waits for a timer, so that settled promises and effects have run. An
  // empty object only waits.
  const given = async (inputs: object): Promise<void> => {
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    await new Promise((done) => setTimeout(done));
    await fixture.whenStable();
  };
  await given({ user: { uid: 'ana' }, roomId: 'ana+diego', userId: 'diego' });
  const field = (fixture.nativeElement as HTMLElement).querySelector('textarea')!;
  // Setting the value in code fires no event, so the input event is sent by hand.
  const type = (text: string): boolean => Object.assign(field, { value: text }).dispatchEvent(new Event('input'));
  const enter = (keys = {}): boolean => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ...keys }));
  return { sendMessage, createProposal, given, field, type, enter };
}

it('doesn’t send empty or too long messages, or on Shift+Enter', async () => {
  const { sendMessage, type, field, enter } = await compose();
  type('  ');
  enter();
  type('x'.repeat(LONGEST_MESSAGE + 1));
  enter();
  // The refused text stays in the field, where the user can shorten it.
  expect(field.value).toHaveLength(LONGEST_MESSAGE + 1);
  type('Oi');
  enter({ shiftKey: true });
  expect(sendMessage).not.toHaveBeenCalled();
  enter();
  expect(sendMessage).toHaveBeenCalledWith(expect.objectContaining({ content: 'Oi' }), 'ana+diego', 'diego');
});

it('keeps prepared messages and drafts separate for each room', async () => {
  const { given, field, type } = await compose();
  await given({ message: newChatMessage({ type: 'proposal', content: 'Olá', item }) });
  type('Olá, Diego');
  await given({ roomId: 'ana+bruno', message: undefined });
  expect(field.value).toBe('');
  await given({ roomId: 'ana+diego' });
  expect(field.value).toBe('Olá, Diego');
});

it('keeps the app from reloading itself while a message is unsent', async () => {
  const { type, enter } = await compose();
  // dispatchEvent returns false if a listener called preventDefault, which is how a page asks the
  // browser to hold back a reload.
  const mayReload = (): boolean => dispatchEvent(new Event('beforeunload', { cancelable: true }));
  type('Oi');
  expect(mayReload()).toBe(false);
  enter();
  // No wait is needed, because send clears the draft before it waits for the delivery.
  expect(mayReload()).toBe(true);
});

it('creates one proposal, even after a second tap or a failed message', async () => {
  const { sendMessage, createProposal, given, field, type, enter } = await compose();
  // Only the first message fails. Later calls resolve to '1' again.
  sendMessage.mockRejectedValueOnce(new Error('refused'));
  await given({ message: newChatMessage({ type: 'proposal', content: 'Olá', item }) });
  // Enter ignores a prepared message while its text is empty, so no proposal is created yet.
  type('');
  enter();
  expect(createProposal).not.toHaveBeenCalled();
  type('Olá');
  enter();
  // This second press comes while the proposal is still being created, so busy stops it.
  enter();
  await given({});
  expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'chat_send_error' }]);
  expect(field.value).toBe('Olá');
  enter();
  await given({});
  expect(createProposal).toHaveBeenCalledOnce();
  // Both attempts carry the same key, because the first one failed after the proposal was made and
  // its draft came back with the key.
  expect(sendMessage.mock.calls.map(([sent]) => (sent as { item: ChatMessageItem }).item.proposal_key)).toEqual([
    'k',
    'k',
  ]);
  expect(field.value).toBe('');
});

it('inserts and erases an emoji as a whole', () => {
  // The emoji takes two UTF-16 units, so the cursor goes from 1 to 3. Erasing removes both units
  // and brings it back to 1.
  const inserted = insertAt({ content: 'oi', cursor: 1 }, '😀');
  expect(inserted).toEqual({ content: 'o😀i', cursor: 3 });
  expect(eraseAt(inserted)).toEqual({ content: 'oi', cursor: 1 });
  expect(eraseAt({ content: 'oi', cursor: 0 })).toEqual({ content: 'oi', cursor: 0 });
});
