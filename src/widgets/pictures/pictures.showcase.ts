import { Component } from '@angular/core';

@Component({ selector: 'pictures-showcase', template: `` })
export class PicturesShowcase {}
