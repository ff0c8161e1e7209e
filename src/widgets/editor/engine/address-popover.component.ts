/*
 * Asks for an address in a small form and closes its screen with the answer. What is typed runs
 * through one computed value that completes or rejects it; both the error message and the submit
 * handler rely on that value. There are three ways out: a valid address, chosen picture files, or
 * an empty address that stands for removing the link.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputFileComponent } from '#widgets/pictures/input-file.component';
import { PICTURE_TYPES } from './embedded-pictures';

export interface ChosenAddress {
  /** Empty removes the link. */
  address: string;
  text: string;
  files?: File[];
}

/**
 * The typed address with its scheme added; empty if it isn't an address. Templates may use a field such as "{{link}}".
 */
function wholeAddress(typed: string): string {
  const text = typed.trim();
  // Kept as typed: known schemes, a template field, and paths that begin with a slash.
  if (/^((https?:\/\/|mailto:|tel:)\S+|\{\{[\w.]+\}\}|\/\S*)$/i.test(text)) return text;
  // No colon may stand before the at sign, so text with some other scheme isn't mistaken for an
  // e-mail address.
  if (/^[^\s@/:]+@[^\s@/]+\.[^\s@/]+$/.test(text)) return `mailto:${text}`;
  // Needs at least one dot, so "localhost" is rejected; a port, path, query or fragment may follow
  // the host.
  return /^[\p{L}\p{N}-]+(\.[\p{L}\p{N}-]+)+(:\d+)?([/?#]\S*)?$/u.test(text) ? `https://${text}` : '';
}

/** Asks for the address of a link or a picture. */
@Component({
  selector: 'address-popover',
  imports: [InputFieldComponent, InputFileComponent, TranslatePipe],
  template: `
    <form novalidate (submit)="apply($event)">
      <h2>{{ (kind() === 'link' ? 'editor_link' : 'editor_picture') | translate }}</h2>
      @if (kind() === 'picture') {
        <input-file message="editor_choose_picture" [fileType]="pictureTypes" (fileHandle)="close({ files: $event })" />
      }
      <input-field
        [label]="(kind() === 'link' ? 'editor_link_address' : 'editor_picture_address') | translate"
        [errors]="errors()"
        [touched]="tried()"
        [(value)]="typed"
      />
      @if (asksText()) {
        <input-field [label]="'editor_link_text' | translate" [(value)]="text" />
      }
      <footer>
        @if (address()) {
          <button type="button" class="button" (click)="close({})">{{ 'editor_remove_link' | translate }}</button>
        }
        <button type="submit" class="button main">{{ 'apply' | translate }}</button>
      </footer>
    </form>
  `,
  styles: `
    form {
      display: grid;
      gap: 12px;
      inline-size: min(340px, 100vw - 16px);
      padding: 16px;
    }
    h2 {
      margin: 0;
      font-size: inherit;
    }
    footer {
      display: flex;
      justify-content: end;
      gap: 8px;
    }
  `,
})
export class AddressPopoverComponent {
  readonly kind = input.required<'link' | 'picture'>();
  readonly address = input('');
  /** Also asks for the text of the link, because none is selected. */
  readonly asksText = input(false);

  readonly screen = inject<Screen<ChosenAddress>>(Screen);
  protected readonly pictureTypes = PICTURE_TYPES.join(',');
  /**
   * Starts with the given address, can be edited, and starts over if the input changes.
   */
  protected readonly typed = linkedSignal<string | number | null>(() => this.address());
  protected readonly text = signal<string | number | null>('');
  /**
   * Holds the error back until the first attempt to submit; from then on it follows the typing.
   */
  protected readonly tried = signal(false);
  readonly #whole = computed(() => wholeAddress(String(this.typed() ?? '')));
  protected readonly errors = computed(() =>
    this.tried() && !this.#whole() ? [{ kind: 'url', message: 'url_invalid' }] : [],
  );

  protected apply(event: Event): void {
    // Otherwise the browser would submit the form itself and load a new page.
    event.preventDefault();
    this.tried.set(true);
    // The text is never empty here: without one, the address as typed is used, and if only blanks
    // remain, the completed address.
    if (this.#whole())
      this.close({ address: this.#whole(), text: String(this.text() || this.typed()).trim() || this.#whole() });
  }

  /**
   * Fills in what is left out, so {} means "remove the link". Chosen files also come with an empty
   * address, so callers must look at the files first.
   */
  protected close(chosen: Partial<ChosenAddress>): void {
    this.screen.close({ address: '', text: '', ...chosen });
  }
}
