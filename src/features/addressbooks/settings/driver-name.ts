/** The key of what people call a kind of address book. */
export const driverNameKey = (driverName: string) => `localAddressbook.driver.${driverName.replace(' ', '')}`;
