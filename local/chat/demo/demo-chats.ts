import { type ChatMessage, type ChatMessageItem, messagesOf, newMessageId } from '#chat/chat-message';
import { type ChatRoom, roomIdOf } from '#chat/chat-room';
import type { StoredContact } from '#local/contacts/contact-records';
import { toContact } from '#local/contacts/contact-view';
import { plainPdf } from '#local/files/plain-pdf';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { momentOf } from '#local/mail/office-hours';
import { livingRoom } from '#local/properties/demo/drawings/inside';
import type { StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { type Carried, type ChatLine, type ChatTalk, talks } from './demo-chat-talks.ts';

/** The conversations of the agency's people. */
export function writeDemoChats(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  if (story !== 'homes') return;
  for (const talk of talks) writeTalk(services, database, book, talk);
}

function writeTalk(
  { documents, ...more }: Services,
  database: string,
  book: DemoBook,
  { lines, unseen = 0 }: ChatTalk,
): void {
  const users = Object.fromEntries([...new Set(lines.map(({ from }) => from))].map((uid) => [uid, true as const]));
  const chatId = roomIdOf(users);
  let room: ChatRoom = { users, chatId };
  for (const [i, line] of lines.entries()) {
    const date = momentOf(book, line.when);
    const id = newMessageId(Date.parse(date));
    const message = {
      ...toMessage({ documents, ...more }, database, book, line),
      date,
      seen: i < lines.length - unseen,
    };
    documents.set(messagesOf(chatId), id, message);
    const { content: lastMessage, item, type, status: lastMessageStatus } = message;
    room = {
      users,
      chatId,
      lastMessage,
      date,
      lastMessageType: item?.type ?? type,
      lastMessageStatus,
      lastMessageId: id,
    };
  }
  const reader = Object.keys(users).find((uid) => uid !== lines.at(-1)!.from)!;
  documents.set('chat', chatId, {});
  documents.set('chatUser', chatId, { ...room, messagesNotSeenCount: { [reader]: unseen } });
}

function toMessage(
  services: Services,
  database: string,
  book: DemoBook,
  { from: userFrom, text: content, with: carried }: ChatLine,
): Omit<ChatMessage, 'date' | 'seen'> {
  const plain = { userFrom, content, status: 'sended' as const };
  if (!carried) return { ...plain, type: 'text' };
  if ('home' in carried)
    return { ...plain, type: 'property', item: sharedProperty(database, book.find('property', carried.home)) };
  if ('person' in carried)
    return { ...plain, type: 'contact', item: sharedContact(services, database, book.find('contact', carried.person)) };
  return { ...plain, ...attachment(services, userFrom, carried) };
}

function sharedProperty(
  database: string,
  { db_id, code, neighborhood, city, cover_photo, sale_value, rental_value }: StoredProperty,
): ChatMessageItem {
  return {
    itemId: String(db_id),
    itemCode: code,
    type: 'property',
    title: `${neighborhood} ${city}`,
    profile_image_url: cover_photo?.url ?? '',
    network_group_database: database,
    sale_value: sale_value ?? 0,
    rental_value: rental_value ?? 0,
  };
}

function sharedContact(services: Services, database: string, contact: StoredContact): ChatMessageItem {
  const { db_id, code, type, name, profile_image_url } = contact;
  const object = JSON.stringify(toContact(services, database, contact));
  return {
    itemId: String(db_id),
    itemCode: code,
    type,
    title: name,
    profile_image_url: profile_image_url ?? '',
    member_database: database,
    object,
    added: false,
  };
}

function attachment(
  { files }: Services,
  uid: string,
  carried: Exclude<Carried, { home: string } | { person: string }>,
): Pick<ChatMessage, 'type' | 'fileTitle' | 'filePath' | 'fileUrl'> {
  const picture = 'picture' in carried;
  const [type, fileTitle] = picture ? (['image', carried.picture] as const) : (['document', carried.document] as const);
  const filePath = `users/${uid}/messages/attachment/${type}s/${newMessageId()}`;
  const content = picture
    ? Buffer.from(livingRoom(randomNumbers(3)))
    : plainPdf([[{ text: fileTitle.replace('.pdf', ''), x: 0, bold: true, size: 16 }]]);
  return {
    type,
    fileTitle,
    filePath,
    fileUrl: files.put(filePath, picture ? 'image/svg+xml' : 'application/pdf', content),
  };
}
