/*
 * Checks the pure functions that edit, merge and send the home page, the rules for its sections,
 * and that every layout has a sketch. The cases start from one default page and derive changed
 * copies from it, so they share no changes and can run in any order. The merge cases pass three
 * versions: the page both users started from, the user's own and the colleague's.
 */
import {
  fillSiteConfiguration,
  type HomeSection,
  layoutList,
  type SiteTextField,
  type SiteTexts,
} from './site-configuration';
import { sketchOf } from './drawings/sketches';
import {
  homeToSave,
  showsTextGroup,
  withNewSection,
  withOwnHome,
  withOwnTexts,
  withSearchType,
  withSections,
} from './home-rules';
import { filterCards, newSection, sectionFaults, sectionWords } from './sections/section-rules';

/**
 * Its five sections have the keys 1 to 5 in this order, which the expected keys and positions
 * below rely on.
 */
const home = fillSiteConfiguration();
/**
 * Has no key unless a case passes one, like a section that was never saved.
 */
const section = (more: Partial<HomeSection>): HomeSection => ({
  type: 'highlights',
  name: 'header',
  active: true,
  position: 1,
  highlight_type: 'square',
  ...more,
});

// The order of the names counts too, because toEqual compares arrays place by place.
it.each([
  ['all', ['mosaic', 'main_highlight', 'title_square', 'columns', 'html_code']],
  ['contents', ['mosaic', 'main_highlight', 'title_square', 'columns']],
  ['personalized', ['html_code']],
  ['sections', []],
])('offers under %s the kinds %j', (segment, names) =>
  expect(filterCards(segment).map(({ name }) => name)).toEqual(names),
);

it('creates a section with the places of its kind, and a code block without any', () => {
  // Picks title_square and html_code by their places, so it depends on the order checked above.
  const [, , square, , code] = filterCards('all');
  const common = { active: true, subtitle: '', name: 'Novos', position: 3 };
  expect(newSection(square!, 'Novos', 3)).toEqual({
    ...common,
    type: 'highlights',
    highlight_type: 'square',
    highlight: { total: 6 },
  });
  // An exact comparison: a highlight_type or highlight with a value would fail here.
  expect(newSection(code!, 'Novos', 3)).toEqual({ ...common, type: 'custom' });
});

it('gives new sections different keys while they are edited, and sends them without a key', () => {
  const two = withNewSection(withNewSection(home, section({ name: 'a' })), section({ name: 'b' }));
  // The added sections got the keys -1 and -2. Removing -1 and reversing leaves -2, 5, 4, 3, 2, 1.
  // The next key is one below the lowest, -3, so it can't meet the remaining -2.
  const edited = withNewSection(withSections(two, two.sections.toSpliced(5, 1).toReversed()), section({ name: 'c' }));
  expect(new Set(edited.sections.map(({ db_id }) => db_id)).size).toBe(7);
  const { sections } = homeToSave(edited);
  expect(sections.map(({ db_id }) => db_id)).toEqual([undefined, 5, 4, 3, 2, 1, undefined]);
  expect(sections.map(({ position }) => position)).toEqual([1, 2, 3, 4, 5, 6, 7]);
});

it.each<[Partial<HomeSection>, string, string]>([
  [{ subtitle: '' }, 'header', '<subtitle_square>'],
  [{ title: 'white', subtitle: 'none' }, 'white', 'none'],
  [{ type: 'brokers', title: '' }, '<brokers_title>', '<brokers_description>'],
  [{ type: 'custom' }, 'header', ''],
  [{ highlight_type: 'carousel' as never }, 'header', ''],
])('shows for the section %j its own texts, or those of its kind', (more, title, subtitle) =>
  expect(sectionWords(section(more), (key) => `<${key}>`)).toEqual({ title, subtitle }),
);

it.each<[Partial<HomeSection>, string[]]>([
  [{ name: ' ' }, ['name']],
  [{ button_label: 'Ver', button_url: '/alugar' }, []],
  [{ button_label: 'Ver' }, ['button_url']],
  [{ button_url: 'https://azul.exemplo' }, ['button_label']],
  [{ button_label: 'Ver', button_url: 'javascript:alert(1)//https://' }, ['button_url']],
])('finds in %j the mistakes %j', (more, fields) => expect(Object.keys(sectionFaults(section(more)))).toEqual(fields));

it('resets the banner when it is chosen, and keeps it when another style is chosen', () => {
  const own = { ...home, banner: { total: 3, speed: 2 } };
  // The whole banner is replaced, so the speed is gone as well as the old total.
  expect(withSearchType(own, 'banner').banner).toEqual({ total: 8 });
  // Compares by identity: the other styles must pass the same banner object on.
  expect(withSearchType(own, 'grouped_buttons').banner).toBe(own.banner);
});

it('updates pictures whose file was replaced or deleted, unless the user has picked another one', () => {
  const before = { ...home, logo: 'a', pin: 'b', land: 'c' };
  const now = { ...home, logo: 'a2', pin: '', land: 'c2' };
  // The logo and pin are as they were before, so the latest ones win. The user changed land from c
  // to d, so d stays although the colleague has c2.
  expect(withOwnHome(before, { ...before, land: 'd', search_type: 'banner' }, now)).toMatchObject({
    logo: 'a2',
    pin: '',
    land: 'd',
    search_type: 'banner',
  });
});

it("merges the user's changes into what a colleague has saved since", () => {
  const [tags, highlights, ...others] = home.sections;
  const titled = (section: HomeSection | undefined, title: string): HomeSection => ({ ...section!, title });
  // Both lists are numbered anew before the merge, so a case sets positions by order alone.
  const outcome = (own: readonly HomeSection[], now: readonly HomeSection[]): unknown[] =>
    withOwnHome(home, withSections(home, own), withSections({ ...home, stamp: '2' }, now)).sections.map(
      ({ db_id, title, active, position }) => [db_id, title, active, position],
    );
  // Sections that neither user touches keep their places: the first of them stands third.
  const untouched = others.map(({ db_id }, i) => [db_id, undefined, true, i + 3]);
  // Both users edit the same section, and each adds one.
  expect(
    outcome(
      [titled(tags, 'own'), highlights!, ...others, section({ db_id: -1, title: 'new' })],
      [{ ...tags!, active: false }, titled(highlights, 'theirs'), ...others, section({ db_id: 6, title: 'added' })],
    ),
  ).toEqual([[1, 'own', false, 1], [2, 'theirs', true, 2], ...untouched, [6, 'added', true, 6], [-1, 'new', true, 7]]);
  // One user moves sections, the other deletes one.
  expect(outcome([...others, tags!, highlights!], [tags!, ...others])).toEqual([
    ...others.map(({ db_id }, i) => [db_id, undefined, true, i + 1]),
    [1, undefined, true, 4],
  ]);
  // The colleague deleted this section, but the user has given it a title, so it stays and there
  // are five.
  expect(outcome([tags!, titled(highlights, 'kept'), ...others], [tags!, ...others])).toHaveLength(5);
  // The user deleted a section that the colleague still has. Its key was known before, so it isn't
  // taken for a new one and stays deleted.
  expect(outcome([tags!, ...others], home.sections)).toHaveLength(4);

  const text = (value: string): SiteTextField => ({ field_id: value, title: '', type: '', value });
  const texts = (...values: string[]): SiteTexts => ({ about: values.map(text) });
  // Fields are matched by their place in the group. The first is unchanged by the user and takes
  // the latest text; the second was edited and stays.
  expect(withOwnTexts(texts('a', 'b'), texts('a', 'own'), texts('theirs', 'b'))).toEqual(texts('theirs', 'own'));
});

it('has a sketch of every layout, and a main title in all but the fourth', () => {
  // Filtering instead of counting makes a failure list the layouts that lack a sketch.
  expect(layoutList.filter(({ name }) => !sketchOf(name))).toEqual([]);
  expect(layoutList.map(({ name }) => showsTextGroup('main_title', name))).toEqual([true, true, true, false, true]);
});
