import { Plus } from 'lucide-react'
import { useState } from 'react'
import type { Invite } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useIssued } from '../../../shell/kit/data/useIssued'
import { Button, useToast } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { useCreationOpen } from '../../shared/CreationDialog'
import { bindableGroups } from '../../shared/modelGroups'
import { CreatedInviteDialog } from './CreatedInviteDialog'
import { CreateInviteDialog, INVITE_CREATION } from './CreateInviteDialog'
import { InviteList } from './InviteList'
import './invites.css'
import { ReferralCampaignPanel } from './ReferralCampaignPanel'

/** What an invitation brings, and all codes that open a registration. */
export function AdminInvitesPage() {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [isCreating, setIsCreating] = useCreationOpen(INVITE_CREATION)
  const [created, setCreated] = useIssued<Invite>('invite')
  const [refresh, setRefresh] = useState(0)
  const groups = useAsyncResource(() => bindableGroups(api.admin), [api])

  return (
    <AdminPage
      title={t('aop.inviteCodesTitle')}
      actions={
        <Button variant="primary" small onClick={() => setIsCreating(true)}>
          <Plus size={16} className="qc-icon" />
          {t('新建大众邀请码')}
        </Button>
      }
    >
      <ReferralCampaignPanel />
      <InviteList refresh={refresh} groups={groups} />
      {isCreating && (
        <CreateInviteDialog
          groups={groups}
          onClose={() => setIsCreating(false)}
          onIssued={invite => invite.code && setCreated(invite)}
          onCreated={({ code, label }) => {
            setIsCreating(false)
            setRefresh(count => count + 1)
            if (!code) toast(t('已创建 · {name}', { name: t(label || '大众邀请码') }))
          }}
        />
      )}
      {created && <CreatedInviteDialog invite={created} onClose={() => setCreated(null)} />}
    </AdminPage>
  )
}
