import { Plus, ReceiptText, Ticket } from 'lucide-react'
import { useState } from 'react'
import type { NewRechargeCodeBatch } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useIssued } from '../../../shell/kit/data/useIssued'
import { useKept } from '../../../shell/kit/data/useKept'
import { Button, TabLine } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { useCreationOpen } from '../../shared/CreationDialog'
import { CODES_CREATION, CreateRechargeCodesDialog } from './CreateRechargeCodesDialog'
import './codesPage.css'
import { IssuedRechargeCodesDialog } from './IssuedRechargeCodesDialog'
import { RechargeCodeBatchList } from './RechargeCodeBatchList'
import { RechargeOrderList } from './RechargeOrderList'

const CODES_PAGE_TABS = [
  { value: 'codes', label: '充值码批次', Icon: Ticket },
  { value: 'orders', label: '充值订单', Icon: ReceiptText },
] as const

type CodesPageTab = (typeof CODES_PAGE_TABS)[number]['value']

const FIRST_VISIT: { readonly tab: CodesPageTab; readonly visit: number } = { tab: 'codes', visit: 0 }

/** Recharge codes: issued in batches, followed and voided. Beside them the online orders, for lost payments. */
export function AdminCodesPage() {
  const { t } = useI18n()
  const [{ tab, visit }, setView] = useKept('tab', FIRST_VISIT)
  const [isCreating, setIsCreating] = useCreationOpen(CODES_CREATION)
  const [issued, setIssued] = useIssued<NewRechargeCodeBatch>('codes')
  const [refresh, setRefresh] = useState(0)
  // A tab that is opened anew has no filter; one that the user comes back to is as it was left.
  const keep = `${tab} ${visit}`

  return (
    <AdminPage
      title={t('act.redeemCodesTitle')}
      actions={
        tab === 'codes' && (
          <Button variant="primary" small onClick={() => setIsCreating(true)}>
            <Plus size={16} className="qc-icon" />
            {t('生成充值码')}
          </Button>
        )
      }
    >
      <TabLine
        className="qc-codes-tabs"
        label={t('充值码与充值订单页签')}
        options={CODES_PAGE_TABS.map(({ value, label, Icon }) => ({
          value,
          label: t(label),
          mark: <Icon size={16} className="qc-icon" />,
        }))}
        value={tab}
        onChange={chosen => chosen !== tab && setView({ tab: chosen, visit: visit + 1 })}
      />
      {tab === 'codes' ? (
        <RechargeCodeBatchList refresh={refresh} keep={keep} />
      ) : (
        <RechargeOrderList keep={keep} />
      )}
      {isCreating && (
        <CreateRechargeCodesDialog
          onClose={() => setIsCreating(false)}
          onIssued={setIssued}
          onCreated={() => {
            setIsCreating(false)
            setRefresh(count => count + 1)
          }}
        />
      )}
      {issued && <IssuedRechargeCodesDialog batch={issued} onClose={() => setIssued(null)} />}
    </AdminPage>
  )
}
