import { Maskito, type MaskitoOptions, type MaskitoPreprocessor } from '@maskito/core';
import type { FieldMask } from './field-masks';

/** Formats the text of a native input while the user types. Call `destroy` to stop. */
export function guide(input: HTMLInputElement, mask: FieldMask): { destroy(): void } {
  return new Maskito(input, guideOptions(mask));
}

export function guideOptions(mask: FieldMask): MaskitoOptions {
  /** How many separators the user has typed. */
  let signs = 0;
  /** Formats a whole text. A text without a value is kept as far as it fits the mask. */
  const rewrite = (text: string): string => {
    const value = mask.read(text);
    return value === null ? (mask.typing?.({ text, caret: text.length }, '')?.text ?? '') : mask.show(value);
  };
  const preprocess: MaskitoPreprocessor = ({ elementState, data }, action) => {
    const { value, selection } = elementState;
    const [from, to] = selection;
    // The user starts a new value.
    if (data.length > 1 || to - from === value.length) signs = 0;
    if (/^[.,]$/.test(data)) signs++;
    if (action === 'insert' && data.length > 1) {
      // A pasted text replaces the whole value.
      const text = rewrite(data);
      return text ? { elementState: { value: '', selection: [0, 0] }, data: text } : { elementState, data: '' };
    }
    if (action !== 'deleteBackward' && action !== 'deleteForward') return { elementState, data };
    const isSeparator = to - from === 1 && from > 0 && /[^\dA-Z]/i.test(value[from]!) && /\d/.test(value.slice(to));
    if (!isSeparator) return { elementState, data };
    // The mask puts separators back, so delete the digit beside the separator.
    const digit =
      action === 'deleteForward'
        ? from + value.slice(from).search(/[\dA-Z]/i)
        : value.slice(0, from).search(/[\dA-Z][^\dA-Z]*$/i);
    return digit < 0
      ? { elementState: { value, selection: [from, from] }, data }
      : { elementState: { value, selection: [digit, digit + 1] }, data };
  };
  return {
    mask: /^[^]*$/,
    preprocessors: [preprocess],
    postprocessors: [
      ({ value, selection }, before) => {
        const typed = mask.typing?.({ text: value, caret: selection[1], signs }, before.value);
        if (value !== before.value)
          return typed ? { value: typed.text, selection: [typed.caret, typed.caret] } : before;
        // The text didn't change by single keystrokes: the browser's autofill or a phone's keyboard inserted it.
        if (typed && mask.read(typed.text) === mask.read(value))
          return { value: typed.text, selection: [typed.caret, typed.caret] };
        const text = rewrite(value);
        return { value: text, selection: [text.length, text.length] };
      },
    ],
  };
}
