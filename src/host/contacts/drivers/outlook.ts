import type { ContactProgram } from './program-driver';
import { type ProgramRunner, scriptedProgram } from './run-script';

/** Outlook's own object model, which every installation of the program has. */
const readContacts = `
$ErrorActionPreference = 'Stop'
[Console]::OutputEncoding = [System.Text.Encoding]::UTF8
$session = (New-Object -ComObject Outlook.Application).GetNamespace('MAPI')
$folders = New-Object System.Collections.ArrayList
function Read-Folder($folder) {
  $contacts = @(foreach ($item in $folder.Items) {
    if ($item.Class -ne 40) { continue }
    @{
      entryId = $item.EntryID
      entryType = $(if ($item.FirstName -or $item.LastName) { 'Person' } else { 'Company' })
      companyName = $item.CompanyName; firstName = $item.FirstName; lastName = $item.LastName
      address = @{
        streetAndNumber = $item.BusinessAddressStreet; postalCode = $item.BusinessAddressPostalCode
        location = $item.BusinessAddressCity; country = $item.BusinessAddressCountry
        website = $item.WebPage; email = $item.Email1Address; fax = $item.BusinessFaxNumber
        phone1 = $item.BusinessTelephoneNumber; phone2 = $item.Business2TelephoneNumber
        phone3 = $item.CompanyMainTelephoneNumber; phonePrivate = $item.HomeTelephoneNumber
        mobile1 = $item.MobileTelephoneNumber
      }
    }
  })
  [void]$folders.Add(@{ id = $folder.EntryID; name = $folder.Name; contacts = $contacts })
  foreach ($sub in $folder.Folders) { Read-Folder $sub }
}
Read-Folder $session.GetDefaultFolder(10)
ConvertTo-Json -Depth 6 -Compress -InputObject @($folders)
`;

/** Only looks whether the program is installed, and so doesn't start it. */
const checkAccess = "[void][Type]::GetTypeFromProgID('Outlook.Application', $true)";

export const outlook = (name: () => string, run?: ProgramRunner): ContactProgram =>
  scriptedProgram(
    {
      driverName: 'Outlook',
      name,
      program: 'powershell.exe',
      // In the form in which no quotes can get lost.
      args: (script) => [
        '-NoProfile',
        '-NonInteractive',
        '-EncodedCommand',
        Buffer.from(script, 'utf16le').toString('base64'),
      ],
      checkAccess,
      readContacts,
    },
    run,
  );
