import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of, Subject } from 'rxjs';
import { AddressSearch } from '#core/places/address-search';
import { AddressService, type PostalAddress } from '#core/places/address.service';
import { AddressFieldsComponent, fillAddress } from './address-fields.component';

it('keeps the street that is typed while the postal code is looked up', async () => {
  const answer = new Subject<PostalAddress>();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      {
        provide: AddressService,
        useValue: { getAddressByZipcode: () => answer, getGeolocation: () => of(null) },
      },
    ],
  });
  TestBed.overrideComponent(AddressFieldsComponent, {
    set: { providers: [{ provide: AddressSearch, useValue: { suggest: () => of([]) } }] },
  });
  const fields = TestBed.createComponent(AddressFieldsComponent);
  fields.componentRef.setInput('address', fillAddress({ address: 'Rua Antiga, 1', neighborhood: 'Centro' }));
  fields.componentRef.setInput('country', 'Brasil');
  await fields.whenStable();

  const [code, , street] = (fields.nativeElement as HTMLElement).querySelectorAll<HTMLInputElement>(
    'input-field input',
  );
  const type = (field: HTMLInputElement, text: string): void => {
    field.value = text;
    field.dispatchEvent(new Event('input', { bubbles: true }));
  };
  type(code!, '01424001');
  type(street!, 'Alameda Lorena, 1050');
  answer.next({ logradouro: 'Alameda Lorena', bairro: 'Jardim Paulista', localidade: 'São Paulo', uf: 'SP' });
  await fields.whenStable();
  expect(fields.componentInstance.address()).toMatchObject({
    address: 'Alameda Lorena, 1050',
    neighborhood: 'Jardim Paulista',
    city: 'São Paulo',
  });
});
