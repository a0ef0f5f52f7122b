export { chooseSource, screenChoiceApp } from '../screen-choice/choose-source';
