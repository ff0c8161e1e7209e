/*
 * Tests the features picker, the cutting of feature lists, the features in a property's details
 * and the owners editor. The components are created with bindings as a parent would give them, and
 * are judged by what they draw, by what they pass to the stubbed screen's close, or by the bound
 * signal. The catalogue and the close mock are shared, so the mock is cleared before each test.
 */
import { inputBinding, signal, twoWayBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { ContactEditor } from '#contacts/inputs/contact-editor.service';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { fillPropertyFeature, type PropertyFeature } from '#settings/property-feature';
import type { OwnerShare } from '../property';
import { featureGroups, featuresByCategory } from './feature-choice';
import { FeaturesComponent } from './features.component';
import { PropertyDetailsFeaturesComponent } from './property-details-features.component';
import { PropertyFormOwnersComponent } from './property-form-owners.component';

/**
 * Frozen, so that code which changes a feature of the shared catalogue throws instead of
 * disturbing later tests.
 */
const feature = (db_id: number, name = `F${db_id}`): PropertyFeature =>
  Object.freeze(fillPropertyFeature({ db_id, name }));
/**
 * "Piscina" stands in two categories with the keys 1 and 12, to show that a name is looked up
 * within its category.
 */
const catalogue = {
  Imóvel: [feature(1, 'Piscina'), feature(2, 'Varanda')],
  'Áreas Comuns': [feature(12, 'Piscina')],
  features_by_url: [feature(20)],
};
const close = vi.fn();

beforeEach(() => {
  // Without this, calls[0] below could be the call of an earlier test.
  close.mockClear();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Screen, useValue: { kind: 'modal', close } },
      { provide: Navigation, useValue: {} },
      { provide: ContactEditor, useValue: {} },
    ],
  });
});

describe('the features picker', () => {
  // Creates the picker with the catalogue, which `given` may override, and waits until it is drawn
  // before counting the tabs.
  async function open(given: object): Promise<{ picker: FeaturesComponent; tabs: number }> {
    const bindings = Object.entries({ features: catalogue, ...given }).map(([name, value]) =>
      inputBinding(name, () => value),
    );
    const fixture = TestBed.createComponent(FeaturesComponent, { bindings });
    await fixture.whenStable();
    const tabs = (fixture.nativeElement as HTMLElement).querySelectorAll('[role=tab]').length;
    return { picker: fixture.componentInstance, tabs };
  }

  // Each row has the inputs, the keys expected on sending and the number of tabs. The text '12'
  // must find the numeric key 12, and choosing feature 20 from features_by_url brings a fourth
  // tab.
  it.each([
    ['nothing', {}, [], 3],
    ['a name, in its own category alone', { featuresSelected: { 'Áreas Comuns': [{ name: 'Piscina' }] } }, [12], 3],
    ['a key, in any category', { rotationFeatureSelected: [{ db_id: '12' }, { db_id: 20 }] }, [12, 20], 4],
  ])('begins with %s', async (_, given, keys, segments) => {
    const { picker, tabs } = await open(given);
    picker.sendFeatures();
    expect(close).toHaveBeenCalledWith(keys.map((db_id) => expect.objectContaining({ db_id }) as unknown));
    expect(tabs).toBe(segments);
  });

  // The first picker selects feature 1 and never sends it. The second uses the same catalogue, so
  // feature 1 would turn up in its result if a selection were kept outside the picker.
  it('drops a selection that was not confirmed', async () => {
    (await open({})).picker.selectFeature(catalogue.Imóvel[0]!);
    const { picker } = await open({});
    picker.selectFeature(catalogue.Imóvel[1]!);
    picker.sendFeatures();
    expect(featuresByCategory(catalogue, close.mock.calls[0]![0] as PropertyFeature[])).toEqual({
      Imóvel: [catalogue.Imóvel[1]],
      'Áreas Comuns': [],
      features_by_url: [],
    });
  });
});

it('cuts a list of features across its categories', () => {
  const ten = Array.from({ length: 10 }, (_, i) => feature(i));
  // The limit of 13 takes all 10 of a and 3 of b, so c gets no group, and neither does the empty
  // category.
  const groups = featureGroups({ accessLevel: 'read' as never, empty: [], a: ten, b: ten, c: ten }, 13);
  expect(groups.map(({ category, features }) => `${category}${features.length}`)).toEqual(['a10', 'b3']);
});

// The columns are the number of features, the age in years, the expected words and whether a
// button offers the rest. With exactly 13 features the button is there although all are shown; a
// negative age is a year still to come.
it.each([
  [12, 5, 'built_in 5 years_ago', false],
  [13, 1, 'built_in 1 year_ago', true],
  [20, 0, 'built_less_than_year', true],
  [20, -3, 'year_delivery', true],
])('shows %i features of a property aged %i', async (count, age, words, isCut) => {
  const featureList = { Imóvel: Array.from({ length: count }, (_, i) => feature(i)) };
  // Counted back from the current year, so that the expected words hold in any year.
  const given = { featureList, featureLimit: 'true', built: new Date().getFullYear() - age };
  const bindings = Object.entries(given).map(([name, value]) => inputBinding(name, () => value));
  const fixture = TestBed.createComponent(PropertyDetailsFeaturesComponent, { bindings });
  const host = fixture.nativeElement as HTMLElement;
  const shown = (): unknown => [host.querySelectorAll('li').length, !!host.querySelector('button')];
  await fixture.whenStable();
  expect(host.textContent).toContain(words);
  expect(shown()).toEqual([Math.min(count, 13), isCut]);
  // The case with 12 features has no button to click and must stay as it is.
  host.querySelector('button')?.click();
  await fixture.whenStable();
  expect(shown()).toEqual([count, false]);
});

describe('the owners editor', () => {
  const ana: OwnerShare = { id: '7', type: 'person', code: '3', name: 'Ana', rate: '0', percentage: '60' };
  const found = (db_id: string, code: string): FoundContact =>
    ({ db_id, code, type: 'person', fullname: 'Rui' }) as FoundContact;

  // Ana holds 60 percent, so an accepted second owner gets the remaining 40. The same contact
  // again leaves Ana's row alone, while a contact that waits on the device leaves the second row
  // without an id.
  it.each([
    ['another contact', found('8', '4'), [ana, { id: '8', name: 'Rui', percentage: 40 }], []],
    ['the same contact', found('7', '3'), [ana], ['same_owner']],
    ['a contact that waits on the device', found('0', '0'), [ana, { id: null }], ['contact_not_uploaded_yet']],
  ])('accepts or refuses %s in a second row', (_, contact, expected, notices) => {
    const owners = signal([ana]);
    const fixture = TestBed.createComponent(PropertyFormOwnersComponent, {
      bindings: [twoWayBinding('owners', owners)],
    });
    // Brings the bound owners into the component before its methods are called.
    fixture.detectChanges();
    fixture.componentInstance.addOwner();
    // Row 1 is the one just added; Ana has row 0.
    fixture.componentInstance.ownerSelected(contact, 1);
    // Ignores further properties of a row, but the number of rows must match.
    expect(owners()).toMatchObject(expected);
    expect(
      TestBed.inject(NoticeService)
        .notices()
        .map(({ text }) => text),
    ).toEqual(notices);
  });
});
