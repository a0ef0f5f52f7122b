import { Component } from '@angular/core';

@Component({ selector: 'entity-app', template: '' })
export class EntityAppComponent {}
