/** What Linux needs to let users reach the buttons of these headsets. */
export const jabraRule = {
  path: '/etc/udev/rules.d/80-jabra.rules',
  text: 'ATTRS{idVendor}=="0b0e", MODE="0666", GROUP="users"',
};

/** For those who prefer to do it themselves. */
export const jabraRuleCommand = `echo '${jabraRule.text}' | sudo tee ${jabraRule.path} && sudo udevadm control --reload`;
