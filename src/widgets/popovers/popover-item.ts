/** An entry of a choice list. It comes back as it was given, with whatever else its opener has put into it. */
export interface PopoverItem {
  /** A translation key or a plain text. It is also the label's style class. */
  name: string;
  interpolate?: object;
  description?: string;
  /** "item-inactive" marks what belongs to somebody inactive; any other value is the opener's own. */
  type?: string;
  /** The address of a picture. */
  image?: string;
  icon?: string;
  disabled?: boolean;
  /** Choosing it takes something away. */
  remove?: boolean;
}

/** An entry of an action menu. Openers tell by its name what was chosen. */
export interface PopoverMenuItem {
  name: string;
  /** "input" chooses files, "copy" copies the value; the others differ in their look alone. */
  type?: 'input' | 'copy' | 'image' | 'image_text' | 'offer_letter' | (string & {});
  /** The name of an icon; the address of a picture for "image", "image_text" and picture buttons. */
  icon?: string;
  /** Only true lets it be chosen. */
  enabled?: boolean;
  /** A translation key of what stands below the name, such as why it can't be chosen. */
  description?: string;
  /** The kinds of file that an "input" takes; all of them unless said otherwise. */
  accept?: string;
  value?: unknown;
  /** A style class of the row, such as "btn-add". */
  cssSelector?: string;
}
