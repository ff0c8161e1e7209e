export {};

declare module '#core/navigation/names' {
  interface Screens {
    'user-profile': Opens<{ nickname: string }>;
  }
}
