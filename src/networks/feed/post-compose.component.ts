/*
 * Edits a post that the parent holds through the two-way post model, and sends it if it is new.
 * Each change puts a new object into the model instead of altering the old one. Choosing an
 * attachment and sending exclude each other through busy. Both note the target feed when they
 * start, and compare it when they finish, because the user may have moved to another feed by then.
 * In edit mode send() does nothing, and the host saves the text.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  Injector,
  input,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { NoticeService } from '#core/notices/notice.service';
import type { UserProfile } from '#core/user/user-profile';
import { ProfileCardComponent } from '#deals/inputs/profile-card.component';
import { growToText } from '#widgets/fields/grow-to-text';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type NetworkPost, PostEditorMode, PostOwnerType } from '../network-post';
import { PostsService } from '../posts.service';
import { feedFailure } from './feed-refusals';
import type { Attachment, PostAttachments } from './post-attachments.service';
import { PostDrafts } from './post-drafts.service';

/**
 * Spread before a newly chosen attachment, so that it replaces the previous one. A picture chosen
 * after a property sets the type to 'image' and leaves the property null.
 */
const NOTHING_ATTACHED = { type: 'text', deal_profile: null, property: null, image_url: '' } as const;

/**
 * Writes a post: a text and at most one picture, property or search profile. When editing, only the text can be
 * changed.
 */
@Component({
  selector: 'post-compose',
  imports: [ProfileCardComponent, ProfileImageComponent, TranslatePipe],
  templateUrl: './post-compose.component.html',
  styleUrl: './post-compose.component.css',
})
export class PostComposeComponent {
  readonly user = input<UserProfile>();
  readonly post = model<NetworkPost>();
  readonly postAction = input<PostEditorMode>(PostEditorMode.create);
  readonly networkDatabase = input('');
  readonly postParent = input<PostOwnerType>(PostOwnerType.RealEstate);
  readonly onAfterSendPost = output<NetworkPost>();

  readonly #posts = inject(PostsService);
  readonly #drafts = inject(PostDrafts);
  readonly #notices = inject(NoticeService);
  readonly #platform = inject(PlatformService);
  readonly #injector = inject(Injector);
  readonly #life = inject(DestroyRef);
  protected readonly postBody = viewChild<ElementRef<HTMLTextAreaElement>>('postBody');
  protected readonly inputFile = viewChild<ElementRef<HTMLInputElement>>('inputFile');

  protected readonly fileType = 'image/*';
  protected readonly isNew = computed(() => this.postAction() === PostEditorMode.create);
  /** Empty for the agency's own feed. */
  protected readonly target = computed(() =>
    this.postParent() === PostOwnerType.NetworkGroup ? this.networkDatabase() : '',
  );
  protected readonly sending = signal(false);
  /** The attachment is still being chosen or resized. A post sent now would lack it. */
  readonly #attaching = signal(false);
  protected readonly busy = computed(() => this.sending() || this.#attaching());

  constructor() {
    // A field that isn't displayed has no offsetParent, and its text height couldn't be measured.
    // Then, as for an empty text, the inline height is removed.
    afterRenderEffect(() => {
      const [field, content] = [this.postBody()?.nativeElement, this.post()?.content];
      if (content && field?.offsetParent) growToText(field, 320);
      else field?.style.removeProperty('height');
    });
  }

  focus(): void {
    const field = this.postBody()?.nativeElement;
    // The browser's own scrolling on focus is suppressed, because the next line centres the field
    // instead.
    field?.focus({ preventScroll: true });
    field?.scrollIntoView({ block: 'center' });
  }

  protected change(changes: Partial<NetworkPost>): void {
    // Builds a new object, so that the signal notifies its readers. Without a post, the value
    // stays undefined.
    this.post.update((post) => post && { ...post, ...changes });
  }

  protected addPicture(): void {
    // In the installed app the user chooses between camera and library. Elsewhere the click opens
    // the browser's file dialog, and detectFiles receives the result.
    if (this.#platform.isInstalledApp) void this.#attach((from) => from.photo());
    else this.inputFile()?.nativeElement.click();
  }

  protected detectFiles(event: Event): void {
    const picker = event.target as HTMLInputElement;
    const file = picker.files?.[0];
    // Otherwise the same file couldn't be picked again.
    picker.value = '';
    if (file) void this.#attach((from) => from.file(file));
  }

  protected add(kind: 'property' | 'profile'): void {
    void this.#attach((from) => from[kind]());
  }

  protected removeAttachs(): void {
    this.change(NOTHING_ATTACHED);
  }

  protected async send(): Promise<void> {
    // Post and target are read once, before the request, so that the rest of the method deals with
    // what was really sent.
    const [post, target] = [this.post(), this.target()];
    if (!post || !this.isNew() || this.busy()) return;
    const content = post.content.trim();
    // A text of nothing but spaces is empty after trimming. A post with an attachment may go
    // without text.
    if (post.type === 'text' && !content) {
      this.#notices.error('post_add_something');
      return this.focus();
    }
    this.sending.set(true);
    try {
      const sent = await firstValueFrom(this.#posts.createPost({ ...post, content }, target));
      // Takes the original object, not the trimmed copy, because the draft is found by identity.
      this.#drafts.forget(post);
      // The post has been sent in either case. The event is skipped if the user has moved on, and
      // an output must not emit after its component was destroyed.
      if (this.#stillIn(target)) this.onAfterSendPost.emit(sent);
    } catch (error) {
      this.#notices.error(feedFailure(error, 'post_send_error'));
    } finally {
      this.sending.set(false);
    }
  }

  async #attach(choose: (from: PostAttachments) => Promise<Attachment | undefined>): Promise<void> {
    if (this.busy()) return;
    const target = this.target();
    this.#attaching.set(true);
    try {
      // The import is inside the try block, so that a failed download is reported, too. The
      // service comes from the injector, because inject() can't be called after an await.
      const { PostAttachments } = await import('./post-attachments.service');
      const chosen = await choose(this.#injector.get(PostAttachments));
      // Undefined means that nothing was chosen, and the present attachment stays.
      if (chosen && this.#stillIn(target)) this.change({ ...NOTHING_ATTACHED, ...chosen });
    } catch {
      this.#notices.error('page_load_error');
    } finally {
      this.#attaching.set(false);
    }
  }

  /**
   * False once the component is destroyed or its target has changed, so that a late picture
   * doesn't land in the post for another feed.
   */
  #stillIn(target: string): boolean {
    return !this.#life.destroyed && target === this.target();
  }
}
