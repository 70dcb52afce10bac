/*
 * Lists, creates and updates the top-up plans that tell what a site's credit costs, and keeps one
 * unarchived default among them. Making a plan the default first takes the flag from the current
 * holder, and the flag cannot simply be removed from a default plan. All checks run before the
 * first change, because dropDefault alters a stored plan at once and a later error would leave the
 * site without a default.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { SupplierTopupPlan, SupplierTopupPlanInput } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { patched } from '../../shared/patches'
import { textOrNull } from '../../shared/textOrNull'
import { positiveSafeInt, requiredSafeInt, supplierInputError } from './amounts'
import { defaultTopupPlan, newRecordId, ofSite, requireSite } from './records'

/** What a plan says of its price, checked. */
function checkedTerms(plan: SupplierTopupPlanInput) {
  const name = plan.name?.trim()
  if (!name) throw supplierInputError('充值档位名称不能为空')
  const { paidAmountMicrounits, landedCnyMicrounits, creditedStationMicrounits } = plan
  // The landed cost and the credit must both be above zero; the paid amount goes through the check
  // for a required integer instead.
  return {
    name,
    paidAmountMicrounits: requiredSafeInt(paidAmountMicrounits, 'paidAmountMicrounits'),
    landedCnyMicrounits: positiveSafeInt(
      landedCnyMicrounits,
      'landedCnyMicrounits',
      '落地人民币成本必须大于 0',
    ),
    creditedStationMicrounits: positiveSafeInt(
      creditedStationMicrounits,
      'creditedStationMicrounits',
      '到账站内额度必须大于 0',
    ),
    notes: textOrNull(plan.notes),
  }
}

const defaultRequired = (message: string) => refusal(400, 'SUPPLIER_DEFAULT_TOPUP_REQUIRED', message)

/** What credit costs at a site: yuan paid for credit landed. One plan of each site is the default. */
export function createTopupPlanOperations({ state, nowText, adminRead, writeOnce }: DemoContext) {
  function dropDefault(siteId: string): void {
    const current = defaultTopupPlan(state, siteId)
    if (current) current.isDefault = false
  }

  return {
    supplierTopupPlans: siteId =>
      adminRead(
        () => {
          requireSite(state, siteId)
          return state.supplierTopupPlans.filter(ofSite(siteId))
        },
        { emptyValue: [] },
      ),

    createSupplierTopupPlan: (siteId, input, key) =>
      writeOnce('admin.supplier-topup.create', key, { siteId, input }, () => {
        requireSite(state, siteId)
        const terms = checkedTerms(input)
        const id = newRecordId(state.supplierTopupPlans, input.id, 'supplier-topup')
        // Comes after the terms and the id have been accepted, so a refused plan does not cost the
        // current one its flag.
        if (input.isDefault) dropDefault(siteId)
        const now = nowText()
        // The new plan is not in the list yet when isDefault is worked out. It becomes the default
        // if the old one was just dropped or if the site had none, even when the input did not ask
        // for it.
        const plan: SupplierTopupPlan = {
          id,
          siteId,
          ...terms,
          paidCurrency: textOrNull(input.paidCurrency)?.toUpperCase() ?? 'CNY',
          // A site with plans always has a default one.
          isDefault: defaultTopupPlan(state, siteId) === null,
          validFrom: input.validFrom ?? null,
          validTo: input.validTo ?? null,
          archivedAt: null,
          createdAt: now,
          updatedAt: now,
        }
        state.supplierTopupPlans.push(plan)
        return plan
      }),

    updateSupplierTopupPlan: (siteId, planId, input, key) =>
      writeOnce('admin.supplier-topup.update', key, { siteId, planId, input }, () => {
        const plan = state.supplierTopupPlans.find(other => other.id === planId && other.siteId === siteId)
        if (!plan) throw notFoundError('充值档位')
        const merged = patched(plan, input)
        // Checks the merged plan and not the patch alone, so fields that were left out are judged
        // by their stored values.
        const terms = checkedTerms(merged)
        if (merged.archivedAt && merged.isDefault) {
          throw defaultRequired('默认充值档位不能归档，请先切换默认档位')
        }
        // The default moves only by setting the flag on another plan, which clears it here through
        // dropDefault.
        if (plan.isDefault && !merged.isDefault) {
          throw defaultRequired('每个有生效档位的站点必须保留一个默认充值档位')
        }

        // If this plan is already the default, its own flag is cleared for a moment; merged was
        // made earlier and sets it again below.
        if (input.isDefault) dropDefault(siteId)
        const paidCurrency = merged.paidCurrency.trim().toUpperCase()
        return Object.assign(plan, merged, terms, { paidCurrency, updatedAt: nowText() })
      }),
  } satisfies Partial<QichuanApi['admin']>
}
