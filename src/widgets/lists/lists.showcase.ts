import { Component } from '@angular/core';

@Component({ selector: 'lists-showcase', template: `` })
export class ListsShowcase {}
