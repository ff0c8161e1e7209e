import { TestBed } from '@angular/core/testing';
import { PlatformService } from '#core/environment/platform.service';
import { Device } from '#platform/device/device';
import { PhoneCallService } from './phone-call.service';

describe('PhoneCallService', () => {
  const number = '(11) 97412-5580';
  it.each([
    ['dials from the installed app, with the prefix', true, true, [`dial 55${number}`]],
    ['leaves the call to the system when dialling fails', true, false, [`dial 55${number}`, 'tel:11974125580']],
    ['leaves it to the system in a browser', false, true, ['tel:11974125580']],
  ])('%s', async (_, isInstalledApp, canDial, expected) => {
    const done: string[] = [];
    const device = {
      dial: async (to: string) => {
        done.push(`dial ${to}`);
        if (!canDial) throw new Error('no');
      },
      openInSystem: (address: string) => done.push(address),
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: PlatformService, useValue: { isInstalledApp } },
        { provide: Device, useValue: device },
      ],
    });
    await TestBed.inject(PhoneCallService).callTo(number, '55');
    expect(done).toEqual(expected);
  });
});
