export { chooseDesktopMedia, screenChoiceApp } from '../screen-choice/choose-desktop-media';
