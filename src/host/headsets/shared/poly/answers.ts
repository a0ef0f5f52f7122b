/** How the hub's answers are to be read; it numbers their types. */
export const SpokesResponseType = {
  Unknown: 0,
  Error: 1,
  Bool: 2,
  Integer: 3,
  DeviceInfo: 4,
  DeviceInfoArray: 5,
  DeviceEventArray: 6,
  SessionHash: 7,
  String: 8,
  Plain: 9,
  CallStateArray: 10,
  ContactArray: 11,
  StringArray: 12,
} as const;

export interface PolyResponse {
  readonly type?: number;
  readonly typeName?: string;
  readonly description?: string;
  readonly isError: boolean;
  readonly err?: SpokesError;
  readonly result?: unknown;
}

const errorKeys = { type: 'Type', description: 'Description', errorCode: 'Error_Code' } as const;

const deviceKeys = {
  uid: 'Uid',
  devicePath: 'DevicePath',
  internalName: 'InternalName',
  isattached: 'IsAttached',
  manufacturerName: 'ManufacturerName',
  productId: 'ProductId',
  productName: 'ProductName',
  serialNumber: 'SerialNumber',
  vendorId: 'VendorId',
  versionNumber: 'VersionNumber',
  usbversionNumber: 'USBVersionNumber',
  baseFirmwareVersion: 'BaseFirmwareVersion',
  bluetoothFirmwareVersion: 'BluetoothFirmwareVersion',
  remoteFirmwareVersion: 'RemoteFirmwareVersion',
  baseSerialNumber: 'BaseSerialNumber',
  headsetSerialNumber: 'HeadsetSerialNumber',
} as const;

const eventKeys = {
  eventLogTypeName: 'Event_Log_Type_Name',
  eventLogTypeId: 'Event_Log_Type_Id',
  eventName: 'Event_Name',
  eventId: 'Event_Id',
  timestamp: 'Timestamp',
  age: 'Age',
} as const;

const contactKeys = {
  id: 'Id',
  name: 'Name',
  email: 'Email',
  phone: 'Phone',
  sipUri: 'SipUri',
  workPhone: 'WorkPhone',
  homePhone: 'HomePhone',
  mobilePhone: 'MobilePhone',
  friendlyName: 'FriendlyName',
} as const;

type Numbers = 'type' | 'errorCode' | 'productId' | 'vendorId' | 'eventLogTypeId' | 'eventId' | 'age';
type RecordOf<Keys> = {
  readonly [K in keyof Keys]?: K extends 'isattached' ? boolean : K extends Numbers ? number : string;
};

export type SpokesError = RecordOf<typeof errorKeys>;
export type PolyDeviceInfo = RecordOf<typeof deviceKeys>;
export type SpokesEvent = RecordOf<typeof eventKeys>;

type Json = Readonly<Record<string, unknown>>;

const reader =
  <Keys extends Readonly<Record<string, string>>>(keys: Keys) =>
  (json: Json | null | undefined): RecordOf<Keys> | undefined =>
    json
      ? (Object.fromEntries(Object.entries(keys).map(([name, key]) => [name, json[key]])) as RecordOf<Keys>)
      : undefined;

export const jsonToSpokesError = reader(errorKeys);
export const jsonToPolyDeviceInfo = reader(deviceKeys);
export const jsonToSpokesEvent = reader(eventKeys);
export const jsonToSpokesContact = reader(contactKeys);
