import { Component } from '@angular/core';

/** The ground on which an area's apps stand. */
@Component({ selector: 'plain-area', template: '' })
export class PlainAreaComponent {}
