/*
 * Shows the editor in four setups, with an output under the first two that prints the current
 * value. One form field feeds the first editor, its output and the read-only editor, so a change
 * in the first reaches the others. In the same way, one signal joins the code editor and the
 * viewer. Uploads are simulated: nothing is sent, only the file names are collected.
 */
import { Component, signal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { map, timer } from 'rxjs';
import type { Mentionable, PictureUpload } from './editor-options';
import { MarkupViewerComponent } from './markup-viewer.component';
import { RichEditorComponent } from './rich-editor.component';
import { type EditorToolbar, PAGE_TOOLBAR } from './toolbars';

/**
 * Old-fashioned HTML: unquoted attributes, a font element, loose text after a paragraph and cells
 * that are never closed. For size 5, readMarkup looks up index 4 of its sizes, 24px.
 */
const LETTER = `<P align=center><font color="#1565c0" size=5>Proposta de locação</font></P>
<div style="padding: 8px; background: #f1f6fa"><p>Prezada <b>Helena</b>,</p>segue a proposta.<br></div><br>
<table border=1 cellpadding=6 style="border-collapse: collapse"><tr><td>Aluguel<td>R$ 3.200,00</table>`;

/**
 * Its style rules name body, h2 and button, which the surrounding page has too, and its table is
 * wider than the 640 pixels that the viewer gets.
 */
const NEWSLETTER = `<style>body { font-family: Georgia } h2, button { color: #b3362a } td { padding: 24px; background: #fcf2dd }</style>
<h2>Lançamentos da semana</h2>
<table width="1200" style="min-width: 1200px"><tr><td>Vila Madalena<td>Pinheiros<td>Perdizes<td><a href="exemplo.com.br">Ver todos</a></table>`;

@Component({
  selector: 'editor-showcase',
  imports: [FormField, MarkupViewerComponent, RichEditorComponent],
  template: `
    <h2>Editor in a form</h2>
    <rich-editor
      #letter
      class="letter"
      label="Carta"
      [formField]="fields.body"
      [toolbar]="toolbar"
      [bindButton]="{ icon: 'data_object', name: 'name' }"
      [upload]="upload"
      (bind)="letter.insert(field)"
    />
    <output class="letter">{{ fields.body().value() }}</output>
    <output class="uploads">{{ uploads().join(' ') }}</output>
    <h2>Lines and mentions</h2>
    <rich-editor
      class="note"
      mode="plain"
      placeholder="Escreva @ para mencionar"
      [mentions]="people"
      [(value)]="note"
    />
    <output class="note">{{ note() }}</output>
    <h2>Read only</h2>
    <rich-editor class="fixed" readonly [value]="fields.body().value()" />
    <h2>Code, and the viewer that shows it</h2>
    <rich-editor class="code" mode="code" label="HTML" [(value)]="foreign" />
    <markup-viewer class="card" [html]="foreign()" />
  `,
  styles: `
    output {
      display: block;
      margin-block: 8px;
      color: var(--ink-quiet);
      font-size: 12px;
      overflow-wrap: anywhere;
    }
    .note,
    .code {
      --editor-height: 72px;
    }
    markup-viewer {
      max-inline-size: 640px;
      margin-block-start: 12px;
    }
  `,
})
export class EditorShowcase {
  protected readonly fields = form(signal({ body: LETTER }), (letter) => required(letter.body));
  protected readonly note = signal<string | null>('');
  protected readonly foreign = signal<string | null>(NEWSLETTER);
  protected readonly uploads = signal<string[]>([]);
  /**
   * Kept in a field because Angular would evaluate the double braces if they stood in the
   * template.
   */
  protected readonly field = '{{contato.nome}}';
  protected readonly toolbar: EditorToolbar = {
    ...PAGE_TOOLBAR,
    full: ['bind', ...PAGE_TOOLBAR.full, 'strikethrough'],
  };
  protected readonly people: Mentionable[] = [
    { id: 'ana', name: 'Ana Martins' },
    { id: 'bruno', name: 'Bruno Araújo' },
    { id: 'fernanda', name: 'Fernanda Dias', inactive: true },
  ];
  /**
   * Emits once after 300 ms. The file name in the query gives differently named pictures different
   * addresses. The list is copied, not changed in place, because a signal notices only a new
   * array.
   */
  protected readonly upload: PictureUpload = ({ name }) => {
    this.uploads.update((names) => [...names, name]);
    return timer(300).pipe(map(() => `assets/icon/kavori.svg?${name}`));
  };
}
