/**
 * What the tour of small windows points at, in its order. An element takes part by its name, as in
 * `<div small-ui-tour-step="DialAppPad">`; steps without an element on the screen are left out.
 */
export type SmallUiTourStep =
  | 'Intro'
  | 'BottomBarArea'
  | 'BottomBarAreaNav'
  | 'BottomBarAreaPresence'
  | 'BottomBarAreaChat'
  | 'BottomBarAreaCalls'
  | 'BottomBarAreaDial'
  | 'DialApp'
  | 'DialAppTabs'
  | 'DialAppSearch'
  | 'DialAppPad'
  | 'DialAppQuickAndRedial'
  | 'TopBarArea'
  | 'TopBarAreaStatus'
  | 'TopBarAreaLeft'
  | 'SwitchTabs'
  | 'Outro';
