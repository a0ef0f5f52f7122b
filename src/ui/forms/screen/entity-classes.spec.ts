import { expect, it } from 'vitest';
import { RouteDetails } from '#api/messages/route-administration';
import { GroupRoute, PersonRoute, Route } from '#api/messages/routes';
import { FieldTypes } from '../contract/field-types';
import { describeFields } from '../contract/fields';
import { EntityClasses } from './entity-classes';

const route = describeFields(Route, {}, { name: FieldTypes.StringNotNull(50) });
const personRoute = describeFields(PersonRoute, {}, { personId: FieldTypes.IntNull() }, { base: route });
const groupRoute = describeFields(GroupRoute, {}, { name: FieldTypes.StringNotNull(9) }, { base: route });
const details = describeFields(RouteDetails, {}, { route: FieldTypes.InlineNotNull(route) });
const classes = new EntityClasses({
  entityName: 'Route',
  fields: details,
  subclasses: [personRoute, groupRoute],
});

it('shows an entity with the fields of its class, wherever it is wrapped', () => {
  const fieldsOf = (entity: Route) => [
    ...classes.fieldsOf(RouteDetails.of({ route: entity })).byField.keys(),
  ];
  expect(fieldsOf(PersonRoute.of({ id: 1 }))).toEqual(['route', 'route.name', 'route.personId']);
  expect(fieldsOf(GroupRoute.of({ id: 1 }))).toEqual(['route', 'route.name']);
  expect(fieldsOf(Route.of({ id: 1 }))).toEqual(['route', 'route.name']);
  const mixed = [PersonRoute.of({ id: 1 }), GroupRoute.of({ id: 2 })].map((entity) =>
    RouteDetails.of({ route: entity }),
  );
  expect([...classes.fieldsOf(...mixed).byField.keys()]).toEqual(['route', 'route.name']);
  expect(classes.entityIn(RouteDetails.of({ route: Route.of({ id: 4 }) })).id).toBe(4);
});

it('makes new entities of the wanted class', () => {
  expect(classes.create('GroupRoute')).toMatchObject({ route: expect.any(GroupRoute) });
  expect(new EntityClasses({ entityName: 'Route', fields: route }).create('Route')).toBeInstanceOf(Route);
});
