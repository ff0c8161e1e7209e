import { Component } from '@angular/core';

@Component({ selector: 'dates-showcase', template: `` })
export class DatesShowcase {}
