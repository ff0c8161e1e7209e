import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { NetworkPost, NetworkPostList, PostComment, PostCommentList } from './network-post';

/**
 * The feeds of the agency and of its partner networks, with their comments. A network's feed is
 * named by the network's data set, the agency's by nothing. Failures are the requests' own.
 */
@Injectable({ providedIn: 'root' })
export class PostsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getRealEstatePosts(cursor: string): Observable<NetworkPostList> {
    return this.#get('/posts', cursor && toQueryText({ cursor }));
  }

  /** The first page also tells the server that the user has seen the network's posts. */
  getNetworkPosts(database: string, cursor = ''): Observable<NetworkPostList> {
    return this.#get(`${feed(database)}/posts`, cursor && toQueryText({ cursor }));
  }

  /** Gives the post as the feed shows it. */
  createPost(post: NetworkPost, networkDatabase = ''): Observable<NetworkPost> {
    return this.#post(`${feed(networkDatabase)}/posts`, { post });
  }

  updateNetworkPost(database: string, post: NetworkPost, id: string): Observable<unknown> {
    return this.#post(`${feed(database)}/post/${encodeURIComponent(id)}`, { post });
  }

  updateRealEstatePost(post: NetworkPost, id: string): Observable<unknown> {
    return this.#post(`/post/${encodeURIComponent(id)}`, { post });
  }

  /** Its comments go with it. */
  removePost(id: string, networkDatabase = ''): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}${feed(networkDatabase)}/post/${encodeURIComponent(id)}`);
  }

  /** The earliest first, each with its earliest reply. */
  getComments(postId: string, cursor = '', networkDatabase = ''): Observable<PostCommentList> {
    return this.#get(comments(postId, networkDatabase), cursor && toQueryText({ cursor }));
  }

  /** All replies of a comment. */
  getReplies(postId: string, commentId: string, networkDatabase = ''): Observable<PostComment[]> {
    return this.#get(`${comments(postId, networkDatabase)}/${encodeURIComponent(commentId)}/replies`);
  }

  /** Comments on a post, or replies to one of its comments. */
  sendComment(postId: string, content: string, commentId = '', networkDatabase = ''): Observable<PostComment> {
    return this.#post(comments(postId, networkDatabase), { content, ...(commentId && { comment_id: commentId }) });
  }

  /** Its replies go with it. */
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
