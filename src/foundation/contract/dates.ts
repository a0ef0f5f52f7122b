// Apart from the other formats, as the date library is not needed to log in.
export { DateHelper } from '../format/dates';
