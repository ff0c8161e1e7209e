export {};

declare module '#core/navigation/names' {
  interface Screens {
    'digital-real-estate-settings': Opens;
    settings: Opens<{ page?: string }>;
  }
}
