/** Whoever sets up telephones goes back and forth between these lists. */
export const neighbours = [
  'app.voipDomain.list',
  'app.route.list',
  'app.device.list',
  'app.autoconfigDevice.list',
];
