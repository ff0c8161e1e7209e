/*
 * Opens popovers and smart lists with sample data and prints what they return. A button passes its
 * entry of EXAMPLES to open, which waits for the popover and hands the result to #show. The smart
 * lists appear twice, in a modal and in a pane on the page, and both use the source page
 * "properties" that the constructor registers. The pane returns no result: its choice goes into
 * the filter signal, which labels the button that opens it again.
 */
import { Component, inject, signal, type Type } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { ScreenParams } from '#core/navigation/screen';
import { SmartListCatalog } from '#widgets/smart-lists/smart-list-catalog.service';
import { SmartListModalComponent } from '#widgets/smart-lists/smart-list-modal.component';
import { SmartListComponent } from '#widgets/smart-lists/smart-list.component';
import { UsersSelectComponent } from '#widgets/users/users-select.component';
import type { PopoverItem, PopoverMenuItem } from './popover-item';
import { PopoverItemsComponent } from './popover-items.component';
import { PopoverMenuComponent } from './popover-menu.component';
import { PopoverTextListComponent } from './popover-text-list.component';

/**
 * Serves as the image of a choice and also as the icon of a menu entry.
 */
const PICTURE = './assets/images/google-play-badge.svg';
const FIRST = ['Ana', 'Bruno', 'Célia', 'Diego', 'Érica', 'Fábio', 'Gabriela', 'Heitor', 'Inês', 'João'];
const LAST = ['Almeida', 'Barros', 'Camargo', 'Duarte', 'Esteves', 'Figueiredo', 'Gouveia', 'Holanda'];
/**
 * Makes a repeatable name from an index: 0 gives "Ana Almeida 1" and 85 gives "Fábio Almeida 86".
 * First and last names repeat after 80 people, so the number at the end keeps the names distinct.
 */
const nameOf = (i: number): string => `${FIRST[i % 10]} ${LAST[Math.floor(i / 10) % 8]} ${i + 1}`;

/**
 * The entries cover the options one by one: description, type, picture, icon, long texts, disabled
 * and remove. The same objects are passed at each opening, and open relies on this to recognize a
 * returned entry.
 */
const states: PopoverItem[] = [
  { name: 'active' },
  { name: 'Ana Martins', description: 'Atende locação e temporada' },
  { name: 'Bruno Nakamura', type: 'item-inactive' },
  { name: 'Com uma figura', image: PICTURE },
  { name: '', type: 'Google Play', image: PICTURE },
  { name: 'Com um ícone', icon: 'add' },
  {
    name: 'Um nome comprido, que ocupa mais de uma linha quando a tela é estreita',
    description: 'E também uma descrição que não cabe em uma linha só',
  },
  { name: 'not_found', disabled: true },
  { name: 'remove', remove: true },
];
/**
 * The last entry is the only one that isn't enabled, so both states can be compared in one menu.
 */
const actions: PopoverMenuItem[] = [
  { name: 'edit', icon: 'edit', enabled: true },
  { name: 'WhatsApp', type: 'image_text', enabled: true },
  { name: 'Ficha do imóvel', type: 'offer_letter', enabled: true },
  { name: 'documents', icon: 'attach_file', type: 'input', accept: 'image/*,.txt', enabled: true },
  { name: 'copy', icon: 'content_copy', type: 'copy', value: 'https://kavori.example/AP0042', enabled: true },
  { name: 'Google Play', icon: PICTURE, type: 'image', enabled: true },
  { name: 'delete', icon: 'delete', enabled: false },
];
/**
 * Here the value differs from the name, as in "Vendas" for "Vendas (Compra)", so the printed
 * result tells which of them came back.
 */
const groups: PopoverMenuItem[] = [
  { name: 'Vendas (Compra)', value: 'Vendas', enabled: true },
  { name: 'Locação (Aluguel)', value: 'Locação', enabled: true },
  { name: 'add', icon: 'add_circle_outline', cssSelector: 'btn-add', enabled: true },
];
/**
 * Steps of 7 vary the first names: user 1 is nameOf(7), "Heitor Almeida 8", and user 11 is
 * nameOf(77), "Heitor Holanda 78".
 */
const users = Array.from({ length: 12 }, (_, i) => ({ uid: `${i}`, db_id: `${i}`, fullname: nameOf(i * 7) }));
/**
 * The same person as the second of the users, with the same db_id and name, so that the Members
 * example starts with someone from its own list.
 */
const members = [{ db_id: '1', name: nameOf(7), action: 'CREATE' }];

interface Example {
  name: string;
  component: Type<unknown>;
  /**
   * Passed on to the popover unchanged. Type<unknown> says nothing about inputs, so the compiler
   * can't tell whether these names fit the component.
   */
  params: ScreenParams;
  /**
   * Without a style, open uses "popover-default".
   */
  style?: string;
}

/**
 * Names must be unique, because the template tracks the buttons by them. The arrays are built
 * once, when the module loads, and range from no entries to 2,000.
 */
const EXAMPLES: Example[] = [
  { name: 'Choices', component: PopoverItemsComponent, params: { items: states } },
  {
    name: '2,000 choices',
    component: PopoverItemsComponent,
    params: { items: Array.from({ length: 2000 }, (_, i) => ({ name: nameOf(i), reference: i })) },
  },
  {
    name: '2,000 described choices',
    component: PopoverItemsComponent,
    params: {
      items: Array.from({ length: 2000 }, (_, i) => ({ name: nameOf(i), description: `Rua das Acácias, ${i + 1}` })),
    },
  },
  { name: 'No choices', component: PopoverItemsComponent, params: { items: [] } },
  { name: 'Actions', component: PopoverMenuComponent, params: { items: actions } },
  { name: 'Actions with lines', component: PopoverMenuComponent, params: { items: groups, showLines: true } },
  {
    name: 'Picture buttons',
    component: PopoverMenuComponent,
    params: { items: [{ name: 'Google Play', icon: PICTURE }], showImage: true },
  },
  {
    name: 'Texts',
    component: PopoverTextListComponent,
    params: { items: ['Rua das Acácias, 120', 'Alameda Lorena, 1304, ap. 92', 'active'] },
  },
  {
    name: 'Users',
    component: UsersSelectComponent,
    params: { users, multipleSelectEnabled: true, oneUseRequired: true },
    style: 'users-popover',
  },
  {
    name: 'Members',
    component: UsersSelectComponent,
    params: { users, usersSelected: members, multipleSelectEnabled: true, userTeam: {} },
    style: 'users-popover',
  },
  { name: 'One user', component: UsersSelectComponent, params: { users }, style: 'users-popover' },
  {
    name: '2,000 users',
    component: UsersSelectComponent,
    params: {
      users: Array.from({ length: 2000 }, (_, i) => ({ uid: `${i}`, db_id: `${i}`, fullname: nameOf(i) })),
      multipleSelectEnabled: true,
    },
    style: 'users-popover',
  },
];

@Component({
  selector: 'popovers-showcase',
  imports: [SmartListComponent],
  template: `
    <div class="examples">
      @for (example of examples; track example.name) {
        <button type="button" class="button" (click)="open(example, $event)">{{ example.name }}</button>
      }
      <button type="button" class="button" (click)="openSmartLists()">Smart lists in a modal</button>
    </div>
    <p>
      Result: <output>{{ result() }}</output>
    </p>
    <div class="pane card">
      @if (paneOpen()) {
        <smart-list
          sourcePage="properties"
          [selectedSmartListFilter]="filter()"
          [countPending]="4"
          [proposalsPending]="0"
          (onSelect)="filter.set($event.filter); paneOpen.set(false)"
          (onClose)="paneOpen.set(false)"
        />
      }
      <div [hidden]="paneOpen()">
        <button type="button" class="button" (click)="paneOpen.set(true)">Smart lists: {{ filter() }}</button>
      </div>
    </div>
  `,
  styles: `
    .examples {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    output {
      overflow-wrap: anywhere;
    }
    .pane {
      inline-size: min(360px, 100%);
      block-size: 420px;
      overflow: hidden;
    }
    .pane .button {
      margin: 12px;
    }
  `,
})
export class PopoversShowcase {
  readonly #navigation = inject(Navigation);
  protected readonly examples = EXAMPLES;
  protected readonly result = signal('');
  protected readonly paneOpen = signal(false);
  /**
   * Starts with the filter of the second registered entry.
   */
  protected readonly filter = signal('actives');

  constructor() {
    // Registered in the constructor, before the template can create the pane's list. The counts
    // are spelled like the inputs countPending and proposalsPending, which the pane sets to 4 and
    // 0.
    inject(SmartListCatalog).register('properties', () => [
      { filter: 'all', name: 'all' },
      { filter: 'actives', name: 'active', description: 'Tudo o que está à venda ou para alugar' },
      {
        filter: 'pending',
        name: 'Para revisar',
        description: 'Chegaram dos sites e esperam por você',
        count: 'countPending',
      },
      { filter: 'pendings', name: 'Propostas de parceria', count: 'proposalsPending' },
      { filter: 'inactives', name: 'inactive' },
    ]);
  }

  /**
   * The click event goes along to the navigation service. The result line changes only after the
   * popover has returned.
   */
  protected async open({ component, params, style }: Example, event: Event): Promise<void> {
    const result = await this.#navigation.openPopover(component, params as object, {
      event,
      style: style ?? 'popover-default',
    });
    // Objects are compared by identity, so the prefix tells a returned entry from a copy with the
    // same content. Examples without items, such as the users, never get it.
    const given = (params['items'] as unknown[] | undefined)?.includes(result) ? 'the very entry: ' : '';
    // JSON would show the files of a FileList as empty objects, so their names are listed instead.
    this.#show(result instanceof FileList ? [...result].map((file) => file.name) : result, given);
  }

  protected async openSmartLists(): Promise<void> {
    const params = {
      sourcePage: 'properties',
      pageFiltered: 'pending',
      propertyPending: 4,
      proposalsPending: 2,
    } as const;
    this.#show(
      await this.#navigation.openModal(SmartListModalComponent, params, {
        style: 'modal-tablet-full-screen modal-desktop-slim-size',
      }),
    );
  }

  /**
   * Prints JSON, so that the text "1" and the number 1 look different. For undefined,
   * JSON.stringify returns undefined rather than a string, and "none" is shown; null is printed as
   * null.
   */
  #show(result: unknown, given = ''): void {
    this.result.set(given + (JSON.stringify(result) ?? 'none'));
  }
}
