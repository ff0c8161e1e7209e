/**
 * Makes this a module, so that the declaration below extends Screens instead of replacing the
 * module's types.
 */
export {};

declare module '#core/navigation/names' {
  interface Screens {
    showcase: Opens<{ section?: string }>;
  }
}
