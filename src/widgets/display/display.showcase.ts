import { Component } from '@angular/core';

@Component({ selector: 'display-showcase', template: `` })
export class DisplayShowcase {}
