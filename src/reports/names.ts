export {};

declare module '#core/navigation/names' {
  interface Screens {
    home: Opens;
    'reports-page': Opens;
  }
}
