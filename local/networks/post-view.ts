/*
 * Builds the answers for posts and comments of one feed, as seen by one caller. A post brings
 * along its author, its comment count and its property, which comes from the caller's own view or,
 * in a network feed, from the partners' view. Comments and replies are read under the feed's
 * owner, so that must be the key they are stored under.
 */
import type { UserProfile } from '#core/user/user-profile';
import { propertyRecords } from '#local/properties/property-records';
import { PropertyView } from '#local/properties/property-view';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { NetworkPost, PostAuthor, PostComment, PostProperty } from '#networks/network-post';
import type { StoredNetwork } from './network-records.ts';
import { PartnerProperties } from './partner-properties.ts';
import { partnerOf } from './partners.ts';
import { commentRecords, type StoredComment, type StoredPost } from './post-records.ts';
import { sharedWith } from './shared-properties.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

/** Shows the posts and comments of one feed to one user. */
export class PostView {
  readonly #services: Services;
  readonly #call: Caller;
  readonly #feed: { owner: string; network?: StoredNetwork };
  readonly #authors = new Map<string, PostAuthor>();
  readonly #own: PropertyView;
  readonly #partners: PartnerProperties;

  constructor(services: Services, call: Caller, feed: { owner: string; network?: StoredNetwork }) {
    this.#services = services;
    this.#call = call;
    this.#feed = feed;
    this.#own = new PropertyView(services, call);
    this.#partners = new PartnerProperties(services, call.database);
  }

  post(stored: StoredPost): NetworkPost {
    // Takes out the fields that the spread must not pass on: the code, the agency and the bare
    // property number.
    const { db_id, code: _, agency, property_id, ...post } = stored;
    // Only direct comments are counted: two comments with three replies between them give 2.
    return {
      ...post,
      db_id: String(db_id),
      property: property_id === null ? null : this.#property(agency, property_id),
      comments_count: commentRecords(this.#services).count(this.#feed.owner, { post: db_id, reply_to: 0 }),
      user: this.#author(post.user_id, agency),
    };
  }

  /** With the earliest of its replies. */
  comment({ db_id, post, content, user_id, agency, created_at }: StoredComment): PostComment {
    // Each reply goes through this method again, so a chain of replies is nested down to one
    // without replies, with one reply shown per level.
    const page = commentRecords(this.#services).page(this.#feed.owner, {
      where: { post, reply_to: db_id },
      order: ['at'],
      limit: 1,
    });
    return {
      db_id: String(db_id),
      content,
      user: this.#author(user_id, agency),
      user_id,
      created_at,
      replies: page.rows.map((reply) => this.comment(reply)),
      replies_count: page.count,
    };
  }

  /** Partners see a posted property as its proposals allow, and null once it is no longer shared. */
  #property(agency: string, id: number): PostProperty | null {
    const [{ database }, { network }] = [this.#call, this.#feed];
    // The caller's own property is read directly, even in a network feed. Testing network here
    // also lets TypeScript treat it as present wherever isPartners is true.
    const isPartners = !!network && agency !== database;
    const stored = isPartners
      ? sharedWith(this.#services, database, network.database, { db_id: String(id) })?.stored
      : propertyRecords(this.#services).get(agency, id);
    if (!stored) return null;
    const row = isPartners ? this.#partners.row(network, agency, stored) : this.#own.row(stored);
    // Private photos are left out for the caller's own properties too. The filter makes a new
    // array, so sorting leaves the stored order alone.
    const photos = stored.photos.filter((photo) => !photo.private).sort((a, b) => a.position - b.position);
    return { ...row, photos } as PostProperty;
  }

  #author(uid: string, agency: string): PostAuthor {
    // The agency is part of the key because the same user may write for two agencies, and
    // company_name then differs.
    const key = `${uid}:${agency}`;
    let author = this.#authors.get(key);
    if (!author) {
      const { fullname = 'user_not_found', profile_image_url = null } =
        this.#services.documents.get<UserProfile>('usersProfile', uid) ?? {};
      author = { db_id: uid, fullname, profile_image_url, company_name: partnerOf(this.#services, agency).name };
      this.#authors.set(key, author);
    }
    return author;
  }
}
