/** An entry of a choice list. The popover closes with this same object, so openers may add fields of their own. */
export interface PopoverItem {
  /** A translation key or a text. Also a CSS class of the label. */
  name: string;
  interpolate?: object;
  description?: string;
  /** A description with markup, such as a link. */
  richDescription?: string;
  /** "item-inactive" marks an entry of an inactive user. Openers may use other values. */
  type?: string;
  /** The address of a picture. */
  image?: string;
  icon?: string;
  disabled?: boolean;
  /** Colors the entry as destructive. */
  remove?: boolean;
}

/** An entry of an action menu. Openers identify the chosen entry by its name. */
export interface PopoverMenuItem {
  name: string;
  /** "input" opens a file chooser, "copy" copies `value`; other types only look different. */
  type?: 'input' | 'copy' | 'image' | 'image_text' | 'offer_letter' | (string & {});
  /** The name of an icon. For "image", "image_text" and picture buttons, the address of a picture. */
  icon?: string;
  /** The entry can be chosen only if this is true. */
  enabled?: boolean;
  /** The translation key of a text below the name, such as why the entry is disabled. */
  description?: string;
  /** The files that "input" accepts; all by default. */
  accept?: string;
  value?: unknown;
  /** A CSS class for the row, such as "btn-add". */
  cssSelector?: string;
}
