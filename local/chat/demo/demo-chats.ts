/*
 * Turns scripted talks into stored rooms and messages. The agency's story decides which talks are
 * written: those between colleagues are first converted line by line and dated from the demo book,
 * while those with partners arrive as finished messages. Both end in the same writer, which
 * derives the room's key, the seen marks and the preview from the messages alone. Attachments are
 * stored as files on the way, so that messages can link to them.
 */
import { type ChatMessage, type ChatMessageItem, messagesOf, newMessageId } from '#chat/chat-message';
import { type ChatRoom, peerOf, roomIdOf } from '#chat/chat-room';
import type { StoredContact } from '#local/contacts/contact-records';
import { toContact } from '#local/contacts/contact-view';
import { plainPdf } from '#local/files/plain-pdf';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { momentOf } from '#local/mail/office-hours';
import { livingRoom } from '#local/properties/demo/drawings/inside';
import type { Services } from '#local/services';
import { type Attached, type ChatLine, type Said, talks } from './demo-chat-talks.ts';
import { partnerTalks, sharedProperty } from './demo-partner-talks.ts';

/** Writes the chats between colleagues. If the partner agency already exists, also those with its users. */
export function writeDemoChats(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  if (story === 'crowd') for (const { said, unseen } of partnerTalks(services, book)) writeTalk(services, said, unseen);
  if (story !== 'homes') return;
  for (const { lines, unseen } of talks) {
    const said = lines.map((line) => ({
      ...toMessage(services, database, book, line),
      date: momentOf(book, line.when),
    }));
    writeTalk(services, said, unseen);
  }
}

/** Writes a room with its messages, the oldest first. Both members must have sent at least one. */
export function writeTalk({ documents }: Services, said: readonly Said[], unseen = 0): void {
  // Repeated senders collapse into one key each, which leaves the members of the room.
  const users = Object.fromEntries(said.map(({ userFrom }) => [userFrom, true as const]));
  const chatId = roomIdOf(users);
  // The ids are made from the dates of the messages, not from the present. They are kept because
  // the room refers to the last one.
  const ids = said.map(({ date }) => newMessageId(Date.parse(date)));
  // With 11 messages and 2 unseen, indexes 0 to 8 are seen, and 9 and 10 aren't.
  said.forEach((message, i) =>
    documents.set(messagesOf(chatId), ids[i]!, { ...message, seen: i < said.length - unseen }),
  );
  // There must be at least one message.
  const { content, date, item, type, status, userFrom } = said.at(-1)!;
  // The unseen count belongs to the member who didn't send the last message. So the unseen
  // messages at the end should all come from the same sender. For a shared item, the preview takes
  // the item's type, such as deal, over that of the message.
  const room: ChatRoom = {
    users,
    chatId,
    lastMessage: content,
    date,
    lastMessageType: item?.type ?? type,
    lastMessageStatus: status,
    lastMessageId: ids.at(-1)!,
    messagesNotSeenCount: { [peerOf(chatId, userFrom)]: unseen },
  };
  // This document stays empty, as the rights on it demand. The data of the room is in chatUser.
  documents.set('chat', chatId, {});
  documents.set('chatUser', chatId, room);
}

/**
 * Leaves out the date, which the caller adds.
 */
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
  if ('request' in carried) {
    // A request shows only the name and picture of the person. The full contact that sharedContact
    // puts into object is replaced, and added is dropped in favour of a pending status.
    const { object: _, added: __, ...asked } = sharedContact(services, database, book.find('contact', carried.request));
    const object = JSON.stringify({ fullname: asked.title, profile_image_url: asked.profile_image_url });
    return { ...plain, type: 'contactRequest', item: { ...asked, object, status: 'pending' } };
  }
  // Only documents and pictures are left here.
  return { ...plain, ...attachment(services, userFrom, carried) };
}

/**
 * The object field holds the contact as JSON text, as it was when shared, so later changes to the
 * contact don't reach the message.
 */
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
  carried: Attached,
): Pick<ChatMessage, 'type' | 'fileTitle' | 'filePath' | 'fileUrl'> {
  const picture = 'picture' in carried;
  // The type also names the folder below, with an s added: images or documents.
  const [type, fileTitle] = picture ? (['image', carried.picture] as const) : (['document', carried.document] as const);
  // The path has an id of its own instead of the title, so files with the same title can be told
  // apart.
  const filePath = `users/${uid}/messages/attachment/${type}s/${newMessageId()}`;
  // A picture is a drawing in SVG, whatever its title says. A document shows its title as a
  // heading: 'Orçamento 2217.pdf' prints 'Orçamento 2217'.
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
