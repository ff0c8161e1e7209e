/*
 * Checks that text typed into the address form survives a postal code lookup and a search without
 * a choice. `open` renders the component with replaced services, `type` imitates the user, and
 * `answer` lets a test decide when the lookup responds.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of, Subject } from 'rxjs';
import { AddressSearch } from '#core/places/address-search';
import { AddressService, type PostalAddress } from '#core/places/address.service';
import { type Address, AddressFieldsComponent, fillAddress } from './address-fields.component';

let answer: Subject<PostalAddress>;

async function open(address: Partial<Address>): Promise<ComponentFixture<AddressFieldsComponent>> {
  // Made anew for each test and before the component exists. The lookup stays pending until a test
  // calls `next`.
  answer = new Subject();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      {
        provide: AddressService,
        useValue: { getAddressByZipcode: () => answer, getGeolocation: () => of(null) },
      },
    ],
  });
  // The component provides its own `AddressSearch`, which would win over one from the testing
  // module, so it has to be replaced here.
  TestBed.overrideComponent(AddressFieldsComponent, {
    set: { providers: [{ provide: AddressSearch, useValue: { suggest: () => of([]) } }] },
  });
  const fields = TestBed.createComponent(AddressFieldsComponent);
  // Both inputs are required and must be set before the first rendering reads them.
  fields.componentRef.setInput('address', fillAddress(address));
  fields.componentRef.setInput('country', 'Brasil');
  await fields.whenStable();
  return fields;
}

/**
 * Setting the value from code fires no event, so the field would not notice it.
 */
const type = (field: HTMLInputElement, text: string): void => {
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
};

it('keeps the street that is typed while the postal code is looked up', async () => {
  const fields = await open({ address: 'Rua Antiga, 1', neighborhood: 'Centro' });
  // In page order the first two fields are the postal code and the street.
  const [code, street] = (fields.nativeElement as HTMLElement).querySelectorAll<HTMLInputElement>('input-field input');
  type(code!, '01424001');
  type(street!, 'Alameda Lorena, 1050');
  // Answers only after the street was typed. The untouched "Centro" gives way to the found
  // neighborhood, while the typed street keeps its number.
  answer.next({ logradouro: 'Alameda Lorena', bairro: 'Jardim Paulista', localidade: 'São Paulo', uf: 'SP' });
  await fields.whenStable();
  expect(fields.componentInstance.address()).toMatchObject({
    address: 'Alameda Lorena, 1050',
    neighborhood: 'Jardim Paulista',
    city: 'São Paulo',
  });
});

// The first text is taken as a street, the second as a postal code without its hyphen. The lookup
// never answers here, so the old street stays in the second case.
it.each([
  ['Rua Nova, 7', { address: 'Rua Nova, 7', zip_code: '05409002' }],
  ['01424-001', { address: 'Rua Antiga, 1', zip_code: '01424001' }],
])('keeps "%s", which was typed into the search but not found', async (text, expected) => {
  const fields = await open({ address: 'Rua Antiga, 1', zip_code: '05409002' });
  const search = (fields.nativeElement as HTMLElement).querySelector<HTMLInputElement>('input-autocomplete input')!;
  type(search, text);
  await fields.whenStable();
  // Leaving the input without choosing a suggestion is what hands over the typed text.
  search.dispatchEvent(new Event('blur'));
  await vi.waitFor(() => expect(fields.componentInstance.address()).toMatchObject(expected));
});
