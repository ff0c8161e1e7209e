/*
 * Checks which address `PhoneCallService` hands to a fake device, in the installed app and in a
 * browser. The fake records attempts in order, so a failed dial followed by the "tel:" fallback
 * shows up as two entries.
 */
import { TestBed } from '@angular/core/testing';
import { PlatformService } from '#core/environment/platform.service';
import { Device } from '#platform/device/device';
import { PhoneCallService } from './phone-call.service';

describe('PhoneCallService', () => {
  const number = '(11) 97412-5580';
  // Columns after the title: installed app, dialling works, expected attempts. The prefix "55" has
  // no "+", so dialling puts it before the number as typed, while the "tel:" address drops it and
  // the punctuation.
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
    const calls = TestBed.inject(PhoneCallService);
    await calls.callTo(number, '55');
    expect(done).toEqual(expected);
    for (const [given, prefix, dialled] of [
      ['099 123 456', '+598', '+59899123456'],
      ['+1 212 555 0123', '+55', '+12125550123'],
      ['+55 11 97412-5580', '+55', '+5511974125580'],
    ] as const) {
      // A "+" in the number wins over the prefix: "+1 212…" stays American despite "+55".
      await calls.callTo(given, prefix);
      expect(done.at(-1)).toBe((isInstalledApp && canDial ? 'dial ' : 'tel:') + dialled);
    }
  });
});
