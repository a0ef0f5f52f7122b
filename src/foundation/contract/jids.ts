export { JidHelper } from '../jid';
