import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { NetworkPost, NetworkPostList, PostComment, PostCommentList } from './network-post';

/**
 * Reads and writes the posts and comments of the agency and its partner networks. Network feeds need the network's
 * `database`, the agency's own feed needs none. Errors are passed on unchanged.
 */
@Injectable({ providedIn: 'root' })
export class PostsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getRealEstatePosts(cursor: string): Observable<NetworkPostList> {
    return this.#get('/posts', cursor && toQueryText({ cursor }));
  }

  /** Reading the first page also marks the network's posts as seen. */
  getNetworkPosts(database: string, cursor = ''): Observable<NetworkPostList> {
    return this.#get(`${feed(database)}/posts`, cursor && toQueryText({ cursor }));
  }

  /** Returns the post as the feed shows it. */
  createPost(post: NetworkPost, networkDatabase = ''): Observable<NetworkPost> {
    return this.#post(`${feed(networkDatabase)}/posts`, { post });
  }

  updateNetworkPost(database: string, post: NetworkPost, id: string): Observable<unknown> {
    return this.#post(`${feed(database)}/post/${encodeURIComponent(id)}`, { post });
  }

  updateRealEstatePost(post: NetworkPost, id: string): Observable<unknown> {
    return this.#post(`/post/${encodeURIComponent(id)}`, { post });
  }

  /** Also deletes its comments. */
  removePost(id: string, networkDatabase = ''): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}${feed(networkDatabase)}/post/${encodeURIComponent(id)}`);
  }

  /** The earliest come first, each with its earliest reply. */
  getComments(postId: string, cursor = '', networkDatabase = ''): Observable<PostCommentList> {
    return this.#get(comments(postId, networkDatabase), cursor && toQueryText({ cursor }));
  }

  getReplies(postId: string, commentId: string, networkDatabase = ''): Observable<PostComment[]> {
    return this.#get(`${comments(postId, networkDatabase)}/${encodeURIComponent(commentId)}/replies`);
  }

  /** Adds a comment to a post, or a reply to one of its comments. */
  sendComment(postId: string, content: string, commentId = '', networkDatabase = ''): Observable<PostComment> {
    return this.#post(comments(postId, networkDatabase), { content, ...(commentId && { comment_id: commentId }) });
  }

  /** Also deletes its replies. */
  removeComment(postId: string, commentId: string, networkDatabase = ''): Observable<unknown> {
    return this.#requests.new_delete(
      `${this.#api.apiUrl()}${comments(postId, networkDatabase)}/${encodeURIComponent(commentId)}`,
    );
  }

  removeReply(postId: string, replyId: string, networkDatabase = ''): Observable<unknown> {
    return this.removeComment(postId, replyId, networkDatabase);
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }

  #post<T>(path: string, body: object): Observable<T> {
    return this.#requests.new_post<T>(this.#api.apiUrl() + path, JSON.stringify(body));
  }
}

const feed = (networkDatabase: string): string => networkDatabase && `/network/${encodeURIComponent(networkDatabase)}`;
const comments = (postId: string, networkDatabase: string): string =>
  `${feed(networkDatabase)}/post/${encodeURIComponent(postId)}/comments`;
