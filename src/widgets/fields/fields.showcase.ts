import { Component } from '@angular/core';

@Component({ selector: 'fields-showcase', template: `` })
export class FieldsShowcase {}
