export {};

declare module '#core/navigation/names' {
  interface Screens {
    chats: Opens<{ userId?: string; roomId?: string }>;
  }
}
