import generic from './generic.json';
import login from './login.json';
import widgets from './widgets.json';

export const texts = {
  ...generic,
  ...login,
  ...widgets,
};
