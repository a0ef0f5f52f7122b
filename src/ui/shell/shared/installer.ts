export { findInstaller, type InstallerPlatform } from '../areas/notices/installer';
