/*
 * Drives the support chat widget with commands and tracks its state from the events that come
 * back. `start` queues the website and the listener, preceded by the token of a signed-in user,
 * and loads the script. From then on `#hear` updates the streams and flags that the rest of the
 * app reads. Unless both the script and the website are configured, `#do` drops every command.
 */
import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { settings } from '../settings';
import { SupportChat } from './support-chat';

/** A command for the script: its name and its values. */
type Command = readonly [name: string, ...values: unknown[]];

interface ChatWindow {
  supportChat?: { push(command: Command): unknown };
}

interface ChatEvents {
  ready: { unread: number; phone?: string };
  opened: undefined;
  closed: undefined;
  message: { unread: number };
}

/**
 * Talks to the chat script through the queue `window.supportChat`. Commands wait in it until the script has loaded,
 * runs them and replaces the queue. The command "listen" passes a listener, which receives the events of `ChatEvents`.
 */
@Injectable()
export class ScriptSupportChat extends SupportChat {
  override readonly ready = new BehaviorSubject(false);
  override readonly unreadCount = new BehaviorSubject(0);
  readonly #configured = !!settings.supportChatScript && !!settings.supportChatWebsite;
  #started = false;
  #userToken = '';
  #phone = '';
  /**
   * Follows the script's reports of "opened" and "closed", whereas `#visible` changes as soon as
   * this class sends "show" or "hide".
   */
  #open = false;
  #visible = false;

  override get visible(): boolean {
    return this.#visible;
  }

  override start(user?: { token: string; phone?: string }): void {
    // A visitor's start leaves `#userToken` empty, so a later start with a user gets through. Once
    // a token is set, further calls do nothing until `reset` clears it.
    if (!this.#configured || this.#userToken) return;
    if (user) {
      this.#userToken = user.token;
      this.#phone = user.phone ?? '';
      this.#do('token', user.token);
    }
    this.#do('website', settings.supportChatWebsite, { mergeSessions: true });
    // A listener hears of "ready" again, with what the chat knows of this user.
    this.#do('listen', (name: keyof ChatEvents, detail?: ChatEvents[keyof ChatEvents]) => this.#hear(name, detail));
    // A start after a sign-in or a reset only queues commands; the script element is added once.
    if (this.#started) return;
    this.#started = true;
    const script = document.createElement('script');
    script.async = true;
    script.src = settings.supportChatScript;
    document.head.append(script);
  }

  override setUser(user: { email: string; nickname: string }): void {
    this.#do('user', user);
  }

  override setCompany(name: string, company: object): void {
    this.#do('company', name, company);
  }

  override setSessionData(data: [key: string, value: string][]): void {
    this.#do('data', data);
  }

  override setSegments(segments: string[]): void {
    this.#do('segments', segments);
  }

  override toggle(): void {
    if (this.#open) {
      this.#do('close');
      this.hide();
    } else {
      this.#show();
      this.#do('open');
    }
  }

  override hide(): void {
    this.#visible = false;
    this.#do('hide');
  }

  override reset(): void {
    this.#userToken = '';
    this.#phone = '';
    this.unreadCount.next(0);
    this.#do('reset');
    this.hide();
  }

  #show(): void {
    this.#visible = true;
    this.#do('show');
  }

  #hear(name: keyof ChatEvents, detail?: { unread?: number; phone?: string }): void {
    // A missing or unreadable count becomes 0, since `Number(undefined)` is NaN.
    const unread = Number(detail?.unread) || 0;
    if (name === 'ready') {
      this.unreadCount.next(unread);
      // Sends the phone from `start` only when the chat reports none, so a number it already has
      // isn't overwritten.
      if (!detail?.phone && this.#phone) this.#do('user', { phone: this.#phone });
      this.ready.next(true);
    } else if (name === 'opened') {
      this.#open = true;
      this.unreadCount.next(0);
    } else if (name === 'closed') {
      this.#open = false;
      this.hide();
    } else if (name === 'message') {
      this.#show();
      // In an open chat the message counts as read. With the chat closed, an event with `unread` 3
      // emits 3.
      this.unreadCount.next(this.#open ? 0 : unread);
    }
  }

  #do(...command: Command): void {
    if (!this.#configured) return;
    const page = window as ChatWindow;
    // Creates the queue only if nothing is there: replacing it would lose waiting commands or cut
    // the link to the loaded script.
    page.supportChat ??= [] as Command[];
    page.supportChat.push(command);
  }
}
