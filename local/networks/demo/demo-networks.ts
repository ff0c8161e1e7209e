/*
 * Stores the demo's cooperation between the main agency and one partner. writeDemoNetworks runs
 * the steps in an order that matters: the partner's homes come first, then a deal is prepared for
 * sharing, then the networks are created, and only then the posts, proposals and contacts that
 * build on them. Record ids exist only after storing, so the keys of the plans are resolved on the
 * way, through `Sources` for homes and deals and through a map for networks. Memberships, posts
 * and comments go straight into the records with dates in the past.
 */
import type { UserProfile } from '#core/user/user-profile';
import { newContact } from '#local/contacts/new-contact';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { profileFor } from '#local/deals/demo/demo-wishes';
import { pipelineStages } from '#local/deals/pipelines/pipeline-records';
import { type DemoAgency, demoAgencies } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { deals, homes } from '#local/demo/story';
import { pool, tower } from '#local/properties/demo/drawings/outside';
import { plainAddress, propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { writePartnerHomes } from './demo-partner-homes.ts';
import { type DemoPost, feedPlans, networkPlans, proposalPlans, sharedContacts } from './demo-network-plans.ts';
import { newMembership } from '../memberships.ts';
import { EVERYBODY, networkRecords, type StoredNetwork } from '../network-records.ts';
import { createNetwork } from '../network-saving.ts';
import { partnerOf } from '../partners.ts';
import { commentRecords, postRecords } from '../post-records.ts';
import { countUnseen } from '../posts.ts';
import { keepProposal, settleProposal } from '../proposals.ts';

/** The demo's main agency, and the partner that shares with it. */
const [{ database: ours }] = demoAgencies as [DemoAgency];
/**
 * A second user of the partner would end up in the main agency, because only the administrator is
 * recognised. Any other uid, such as 'leticia-prado', falls to `ours`.
 */
const agencyOf = (uid: string, partner: DemoAgency): string =>
  uid === partner.administrator ? partner.database : ours;

/** Runs after the partner's records were written, because both agencies need properties and users to share. */
export function writeDemoNetworks(services: Services, partner: DemoAgency, book: DemoBook): void {
  // A partner with another story gets nothing from here, not even its homes.
  if (partner.story !== 'crowd') return;
  const theirs = writePartnerHomes(services, partner, book);
  // `deal` and `home` read the records at each call, so later steps see what openStage has
  // changed.
  const sources: Sources = {
    partner,
    theirs,
    deal: (key) => dealOf(services, key),
    home: (key) => homeOf(services, key),
  };
  // Needs the partner's homes, because the added wish is modelled on the one with the key 'sion'.
  openStage(services, sources);
  const networks = networkPlans.map((plan): [string, StoredNetwork] => {
    const user = services.documents.get<UserProfile>('usersProfile', plan.owner)!;
    const database = agencyOf(plan.owner, partner);
    const network = createNetwork(
      services,
      { user, database },
      { ...plan.network, profile_image: badge(plan.color) },
      book.at(-plan.since),
    );
    // `join` would date the membership now and notify the owner of a request. Fields that a plan
    // leaves out get the defaults of newMembership, so `all: true` alone gives an accepted
    // membership for the whole agency.
    const joined = plan.joined.map(({ user_id, since, ...part }) =>
      newMembership({ user_id, database: agencyOf(user_id, partner), ...part }, book.at(-since)),
    );
    // The list is stored as a whole, so the memberships from createNetwork have to be repeated.
    // The map keeps the updated record, so that countUnseen later receives the network with those
    // who joined.
    return [
      plan.key,
      networkRecords(services).update(EVERYBODY, network.db_id, { memberships: [...network.memberships, ...joined] })!,
    ];
  });
  const known = new Map(networks);
  // A feed whose key matches no network, such as 'agency', goes to the main agency's own feed. A
  // misspelled key would therefore move its posts there without an error.
  for (const { feed, posts } of feedPlans) writeFeed(services, book, sources, known.get(feed), posts);
  writeProposals(services, book, sources, known);
  writeContacts(services, book, partner);
}

interface Sources {
  partner: DemoAgency;
  /** The partner's properties by their key. */
  theirs: ReadonlyMap<string, StoredProperty>;
  home: (key: string) => StoredProperty;
  deal: (key: string) => StoredDeal;
}

/**
 * The key leads to the home in the story, and its address to the stored record. An unknown key
 * throws, and of several properties at one address the first is taken.
 */
function homeOf(services: Services, key: string): StoredProperty {
  const { address } = homes.find((home) => home.key === key)!;
  return propertyRecords(services).all(ours, { address: plainAddress(address) })[0]!;
}

/**
 * Matches by title, so the deals of the main agency that the plans use need distinct titles.
 */
function dealOf(services: Services, key: string): StoredDeal {
  const { title } = deals.find((deal) => deal.key === key)!;
  return dealRecords(services)
    .all(ours)
    .find((deal) => deal.title === title)!;
}

/** Shares the stage of this deal with partners. Its contact also looks for a home in the partner's city. */
function openStage(services: Services, { deal, theirs }: Sources): void {
  const { db_id, stage, profile, last_entry } = deal('beatriz-perdizes');
  pipelineStages(services).update(ours, stage, { network_sync: true });
  // The wish takes the number after `last_entry`, and the update below raises that counter too, so
  // that the number isn't given out again: with 3 before, both become 4. The wish goes to the end
  // of the list because writeFeed shows the first profile.
  const wish = { ...profileFor(theirs.get('sion')!, ['Sion, Belo Horizonte']), db_id: last_entry + 1 };
  dealRecords(services).update(ours, db_id, { profile: [...profile, wish], last_entry: last_entry + 1 });
}

function badge(color: string): string {
  const drawing =
    `<svg xmlns="http://www.w3.org/2000/svg" width="160" height="160" viewBox="0 0 160 160"><rect width="160" height="160" fill="${color}"/>` +
    `<g fill="none" stroke="#fff" stroke-width="7"><circle cx="80" cy="52" r="16"/><circle cx="48" cy="106" r="16"/><circle cx="112" cy="106" r="16"/><path d="m72 66-16 26M88 66l16 26M64 106h32"/></g></svg>`;
  // Base64 also covers the # of the colours, which in a plain data URL would start the fragment
  // and cut off the drawing.
  return `data:image/svg+xml;base64,${Buffer.from(drawing).toString('base64')}`;
}

/**
 * The path depends only on the scene, so posts with the same picture use the same path.
 */
function drawn({ files }: Services, scene: NonNullable<DemoPost['picture']>): string {
  const drawing = { pool, tower }[scene](randomNumbers(7));
  return files.put(`demo/posts/${scene}.svg`, 'image/svg+xml', Buffer.from(drawing));
}

function writeFeed(
  services: Services,
  book: DemoBook,
  sources: Sources,
  network: StoredNetwork | undefined,
  plans: readonly DemoPost[],
): void {
  const feed = network?.database ?? ours;
  const { partner, theirs, home, deal } = sources;
  for (const { by, when, text, home: key, wish, picture, comments = [], unseen } of plans) {
    const agency = agencyOf(by, partner);
    // The author's agency decides where the key is looked up: 'perdizes' by Ana among the main
    // agency's homes, 'lourdes' by Diego among the partner's.
    const property = key ? (agency === ours ? home(key) : theirs.get(key)!) : undefined;
    const profile = wish ? deal(wish).profile[0]! : undefined;
    const post = postRecords(services).insert(feed, {
      type: property ? 'property' : profile ? 'deal' : picture ? 'image' : 'text',
      content: text,
      deal_profile: profile ? { ...profile } : null,
      property_id: property?.db_id ?? null,
      image_url: picture ? drawn(services, picture) : '',
      user_id: by,
      agency,
      created_at: book.at(...when),
    });
    // `unseen` has no effect in the agency's own feed, where `network` is undefined.
    if (unseen && network) countUnseen(services, network, { uid: by, database: agency });
    for (const { replies = [], ...comment } of comments) {
      const write = (one: { by: string; when: [number, string]; text: string }, reply_to: number): number =>
        commentRecords(services).insert(feed, {
          post: post.db_id,
          reply_to,
          content: one.text,
          user_id: one.by,
          agency: agencyOf(one.by, partner),
          created_at: book.at(...one.when),
        }).db_id;
      // The comment has to be stored before its replies, because they carry its id in `reply_to`.
      // The 0 marks a comment that answers no other.
      const id = write(comment, 0);
      for (const reply of replies) write(reply, id);
    }
  }
}

function writeProposals(
  services: Services,
  book: DemoBook,
  { partner, theirs, home, deal }: Sources,
  networks: ReadonlyMap<string, StoredNetwork>,
): void {
  const { database: network_group_database } = networks.get('open')!;
  for (const { by, on, when, message, answer } of proposalPlans) {
    const member_database = agencyOf(by, partner);
    const owner = member_database === ours ? partner.database : ours;
    // Ana's proposal on 'lourdes' makes the partner the owner, so the home comes from `theirs`.
    // Diego's on 'moema' makes the main agency the owner, so `home` finds it.
    const item = 'wish' in on ? deal(on.wish) : owner === ours ? home(on.home) : theirs.get(on.home)!;
    const proposal = keepProposal(services, {
      kind: 'wish' in on ? 'deal' : 'property',
      item: item.db_id,
      owner,
      member_database,
      user_id: by,
      network_group_database,
      message,
      status: 'pending',
      created_at: book.at(...when),
    });
    // Settled in a second step, so that the answer keeps its own author and time: the proposal of
    // 110 days ago is accepted 109 days ago.
    if (answer) settleProposal(services, proposal, answer.status, answer.by, book.at(...answer.when));
  }
}

/** Adds contacts that the partner has shared. */
function writeContacts(services: Services, book: DemoBook, partner: DemoAgency): void {
  for (const { firstname, lastname, phone, email, status, since } of sharedContacts) {
    const at = book.at(-since, '11:20');
    // The fields after partnerOf win over those of the same name that it returns.
    const network = {
      ...partnerOf(services, partner.database),
      status,
      member_database: partner.database,
      user_id: partner.administrator,
    };
    const values = {
      phone: [{ country_code: '+55', number: phone, type: 'cellphone', alpha2Code: 'br' }],
      email: [email],
    };
    const given = {
      firstname,
      lastname,
      name: `${firstname} ${lastname}`,
      tags: ['client'],
      media_source: 'Indicação',
      manager: 'ana-martins',
      values,
    };
    const contact = { ...newContact({ ...given, created_at: at, updated_at: at }, 'person', 'ana-martins'), network };
    // The contact is kept by the main agency, while its `network` part names the partner as the
    // agency that shared it.
    contactRecords(services).insert(ours, contact);
  }
}
