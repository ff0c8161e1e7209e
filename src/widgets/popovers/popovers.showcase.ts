import { Component } from '@angular/core';

@Component({ selector: 'popovers-showcase', template: `` })
export class PopoversShowcase {}
