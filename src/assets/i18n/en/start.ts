import generic from './generic.json';
import login from './login.json';
import widgets from './widgets.json';
import window from './window.json';

export const texts = {
  ...generic,
  ...login,
  ...widgets,
  ...window,
};
