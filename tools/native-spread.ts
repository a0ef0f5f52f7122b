import type { Plugin } from 'esbuild';

/**
 * The Angular CLI writes `{ ...call }` in the way of former browsers, to spare them a fault that is long gone. Today it
 * takes ten to twenty times as long, and this application copies objects with every news.
 */
const nativeSpread: Plugin = {
  name: 'native-spread',
  setup({ initialOptions }) {
    initialOptions.supported = { ...initialOptions.supported, 'object-rest-spread': true };
  },
};

export default nativeSpread;
