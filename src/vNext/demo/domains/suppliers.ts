/*
 * Joins the site, top-up plan, group, mapping and price import operations into one `admin`
 * section. All five are built on the same context object, so a price list committed through one
 * set is what the others work on.
 */
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { createMappingOperations } from './suppliers/mappings'
import { createPriceImportOperations } from './suppliers/priceImport'
import { createSiteGroupOperations } from './suppliers/siteGroups'
import { createSiteOperations } from './suppliers/sites'
import { createTopupPlanOperations } from './suppliers/topupPlans'

/** The stations that models can be bought from, and what they ask. */
export function createSuppliersDomain(context: DemoContext) {
  return {
    admin: {
      ...createSiteOperations(context),
      ...createTopupPlanOperations(context),
      ...createSiteGroupOperations(context),
      ...createMappingOperations(context),
      ...createPriceImportOperations(context),
    },
  } satisfies ApiPart
}
