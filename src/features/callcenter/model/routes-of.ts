import type { CcDashboardConfig } from './dashboard-config';
import type { CcConfigItem, CcRouteConfigItem } from './items';

const ownRoutes = (item: CcConfigItem): readonly number[] => {
  if (item.type === 'Route') return item.routeId > 0 ? [item.routeId] : [];
  if (item.type === 'Unknown') return [];
  return item.type === 'ActiveCalls' ? item.selectedRouteIds : item.routeIds;
};

/** Every line that the dashboard names somewhere. */
const routeIdsOf = ({ items }: CcDashboardConfig): readonly number[] => [
  ...new Set(items.flatMap(ownRoutes)),
];

/** Boxes without lines of their own follow the others. */
export function routesOfItem(item: CcConfigItem, config: CcDashboardConfig): readonly number[] {
  const own = ownRoutes(item);
  if (own.length || item.type === 'Route' || item.type === 'Unknown') return own;
  const routes = config.items.filter(({ type }) => type === 'Route').flatMap(ownRoutes);
  return item.type === 'Agents' && routes.length ? [...new Set(routes)] : routeIdsOf(config);
}

/** The box that says which calls of a line count for its people; one that counts where calls ended is preferred. */
export function countingItem(routeId: number, { items }: CcDashboardConfig): CcRouteConfigItem | undefined {
  const candidates = items.filter((item) => item.type === 'Route' && item.routeId === routeId);
  const found = candidates as CcRouteConfigItem[];
  return found.find(({ initialTargetRoute }) => !initialTargetRoute) ?? found[0];
}
