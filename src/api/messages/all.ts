export * from './custom-fields';
export * from './data-access';
export * from './envelope';
