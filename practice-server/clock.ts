export { type Clock, systemClock } from '../src/foundation/clock';
