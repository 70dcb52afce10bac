import type { QichuanApi } from '../../src/vNext/core/api/QichuanApi'
import { ACCOUNTS } from './accounts'

type SampleCalls = {
  readonly [Namespace in keyof QichuanApi]?: {
    readonly [Name in keyof QichuanApi[Namespace]]?: (api: QichuanApi) => unknown
  }
}

const KEY = 'sample-key'
const PNG =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
const MODEL = 'gpt-5.6-turbo'
const PICTURE = { model: 'nano-banana', prompt: '江边的清晨' }
const CLIP = { model: 'sd_2.0_special_720p', prompt: '江边的清晨', seconds: 6 }
const SCRIPT = { name: '渡口', scriptText: '雨夜，渡口只剩一盏灯。'.repeat(20) }
const ERASURE = { currentPassword: 'x', acknowledgeRetention: true } as const
const TEXT_FILE = { name: 'a.txt', mime: 'text/plain', dataBase64: 'aGk=', extractedText: 'hi' }

async function requestErasure({ auth, accountErasure }: QichuanApi) {
  await auth.login({ email: ACCOUNTS.user, password: 'x' })
  return accountErasure.request(ERASURE, KEY)
}

/** An administrator takes the user's request on. */
async function claimErasure(api: QichuanApi) {
  const { request } = await requestErasure(api)
  await api.auth.login({ email: ACCOUNTS.admin, password: 'x' })
  const dueAt = new Date(Date.now() + 86_400_000).toISOString()
  return api.admin.claimAccountErasure(request.id, { dueAt })
}

const generateClip = async ({ videos }: QichuanApi) => (await videos.generate(CLIP, 'clip')).task.id

/** A character of the plaza, opened for a chat. */
async function playedChat({ roleplay }: QichuanApi) {
  await roleplay.attest()
  const [card] = await roleplay.plaza('character')
  return roleplay.startConversation(card?.id ?? '', undefined, 'play')
}

async function ownScript({ roleplay }: QichuanApi) {
  await roleplay.attest()
  return (await roleplay.createScript(SCRIPT)).id
}

async function requestedPublish(api: QichuanApi) {
  return (await api.roleplay.requestPublish(await ownScript(api))).request.id
}

/** Calls that succeed, for the operations that need more than the id of a record. */
export const SAMPLE_CALLS: SampleCalls = {
  auth: {
    updateMe: ({ auth }) => auth.updateMe({ displayName: '林舟' }),
    changePassword: ({ auth }) =>
      auth.changePassword({ currentPassword: 'x', newPassword: 'river-2027-long' }, KEY),
    changeEmail: ({ auth }) =>
      auth.changeEmail({ currentPassword: 'x', newEmail: 'new@example.com', code: '908172' }, KEY),
    register: ({ auth }) =>
      auth.register({ inviteCode: 'QC-GUESTS-4817', email: 'new@example.com', password: 'x' }, KEY),
    login: ({ auth }) => auth.login({ email: 'linzhou@example.com', password: 'x' }),
    resetPassword: ({ auth }) =>
      auth.resetPassword(
        { email: 'linzhou@example.com', code: '908172', newPassword: 'river-2027-long' },
        KEY,
      ),
    sendCode: ({ auth }) => auth.sendCode({ email: 'new@example.com', purpose: 'rebind' }),
  },
  tools: { fetchUrl: ({ tools }) => tools.fetchUrl('https://example.com/a') },
  wallet: {
    redeem: ({ wallet }) => wallet.redeem('QC-PLUM-8391', KEY),
    createRechargeOrder: ({ wallet }) =>
      wallet.createRechargeOrder({ packageId: 'pkg_30', channel: 'zpay' }, KEY),
  },
  apiKeys: {
    create: ({ apiKeys }) => apiKeys.create({ name: '脚本', allowedIps: ['10.0.0.0/8'] }, KEY),
    createBatch: ({ apiKeys }) => apiKeys.createBatch({ name: '脚本', count: 2 }, KEY),
  },
  chat: {
    stream: async ({ chat, conversations }) => {
      const { id: conversationId } = await conversations.create({ model: MODEL }, 'new-chat')
      return chat.stream(
        { conversationId, model: MODEL, content: '你好', tzOffset: 480 },
        { idempotencyKey: KEY },
      )
    },
  },
  presets: {
    create: ({ presets }) => presets.create({ kind: 'scene', name: '向导', body: '你是一位向导' }, KEY),
  },
  memories: { create: ({ memories }) => memories.create({ content: '住在江边' }, KEY) },
  images: {
    generate: ({ images }) => images.generate(PICTURE, KEY),
    sync: ({ images }) => images.sync('img-demo-001'),
    openContent: ({ images }) => images.openContent('img-demo-001'),
  },
  videos: {
    generate: ({ videos }) => videos.generate(CLIP, KEY),
    uploadReferenceImage: ({ videos }) => videos.uploadReferenceImage(PNG),
    task: async api => api.videos.task(await generateClip(api)),
    storyboard: ({ videos }) => videos.storyboard({ story: '一封信顺江而下', shots: 3, model: MODEL }, KEY),
  },
  docs: {
    upload: ({ docs }) => docs.upload(TEXT_FILE, KEY),
    content: async ({ docs }) => docs.content((await docs.upload(TEXT_FILE, KEY)).id),
  },
  feedback: {
    submit: ({ feedback }) => feedback.submit({ content: '很好用', screenshot: PNG }, KEY),
    screenshot: ({ feedback }) => feedback.screenshot('fb-demo-002'),
  },
  accountErasure: {
    request: requestErasure,
    receipt: async api => {
      const { request, receiptToken } = await requestErasure(api)
      return api.accountErasure.receipt({ requestId: request.id, receiptToken })
    },
  },
  roleplay: {
    favorite: async ({ roleplay }) =>
      roleplay.favorite((await roleplay.plaza('character'))[0]?.id ?? '', true),
    createScript: async ({ roleplay }) => {
      await roleplay.attest()
      return roleplay.createScript(SCRIPT)
    },
    uploadMedia: async api => api.roleplay.uploadMedia(await ownScript(api), 'avatar', PNG),
    remove: async api => api.roleplay.remove(await ownScript(api)),
    createLore: async api =>
      api.roleplay.createLore(await ownScript(api), { name: '渡口', content: '江上唯一的渡口' }),
    requestPublish: async api => api.roleplay.requestPublish(await ownScript(api)),
    withdrawPublish: async api => api.roleplay.withdrawPublish(await requestedPublish(api)),
    startConversation: playedChat,
    divination: async api => api.roleplay.divination((await playedChat(api)).conversation.id),
  },
  admin: {
    claimAccountErasure: claimErasure,
    executeAccountErasure: async api => {
      const { id } = (await claimErasure(api)).request
      return api.admin.executeAccountErasure(id, { confirmationId: id, note: '核对无误' })
    },
    setUserRole: ({ admin }) => admin.setUserRole('u-demo-01', 'operator'),
    setUserModelGroups: ({ admin }) => admin.setUserModelGroups('u-demo-01', ['premium']),
    saveModel: ({ admin }) => admin.saveModel('new-model', { displayName: '新模型', status: 'offline' }, KEY),
    setDefaultModel: ({ admin }) => admin.setDefaultModel(null, KEY),
    createSupplierSite: ({ admin }) => admin.createSupplierSite({ name: '新站' }, KEY),
    createSupplierSiteGroup: async ({ admin }) => {
      const [site] = await admin.supplierSites()
      return admin.createSupplierSiteGroup(site?.id ?? '', { externalId: 'new', name: '新分组' }, KEY)
    },
    saveWebSearchConfig: ({ admin }) =>
      admin.saveWebSearchConfig({ provider: 'bocha', apiKey: 'sk-12345678' }),
    activateWebSearchProvider: ({ admin }) => admin.activateWebSearchProvider('tavily'),
    saveWebSearchQuota: ({ admin }) => admin.saveWebSearchQuota({ provider: 'tavily', remaining: 10 }),
    clearWebSearchQuota: ({ admin }) => admin.clearWebSearchQuota('tavily'),
    adjustWallet: ({ admin }) =>
      admin.adjustWallet({ userId: 'u-demo-01', amountMicrounits: 1_000_000, reason: '补偿' }, KEY),
    createRechargeCodes: ({ admin }) =>
      admin.createRechargeCodes({ amountMicrounits: 1_000_000, quantity: 2 }, KEY),
    feedbackScreenshot: ({ admin }) => admin.feedbackScreenshot('fb-demo-002'),
    createFeedbackReply: ({ admin }) => admin.createFeedbackReply('fb-demo-001', { content: '谢谢' }, KEY),
    markFeedbackSeen: ({ admin }) => admin.markFeedbackSeen({ ids: ['fb-demo-001'] }),
    setInviteDisabled: ({ admin }) => admin.setInviteDisabled('inv-fixture-001', true),
    setInviteModelGroups: ({ admin }) => admin.setInviteModelGroups('inv-fixture-001', []),
    createAnnouncement: ({ admin }) => admin.createAnnouncement({ content: '停机维护', image: PNG }, KEY),
    createNotice: ({ admin }) => admin.createNotice({ content: '新模型上架' }, KEY),
    createSuggestion: ({ admin }) => admin.createSuggestion({ text: '写一封信', category: 'write' }, KEY),
    createPreset: ({ admin }) =>
      admin.createPreset({ kind: 'command', name: '润色', body: '把这段话改顺' }, KEY),
    updateCheckinConfig: ({ admin }) => admin.updateCheckinConfig({ expectedRevision: '1', enabled: false }),
    createVideoSample: ({ admin }) =>
      admin.createVideoSample(
        { title: '江', prompt: '江边', modelDisplayName: 'Seedance', durationSeconds: 5 },
        KEY,
      ),
    uploadVideoSampleMedia: async ({ admin }) =>
      admin.uploadVideoSampleMedia((await admin.videoSamples())[0]?.id ?? '', 'poster', PNG),
    roleplayCards: ({ admin }) => admin.roleplayCards('character', { limit: 2 }),
    createRoleplayCard: ({ admin }) => admin.createRoleplayCard({ name: '船家', firstMes: '上船吧' }, KEY),
    approveRoleplayPublishRequest: async api =>
      api.admin.approveRoleplayPublishRequest(await requestedPublish(api)),
    rejectRoleplayPublishRequest: async api =>
      api.admin.rejectRoleplayPublishRequest(await requestedPublish(api), '太短'),
    batchRoleplayCards: ({ admin }) => admin.batchRoleplayCards(['none'], 'hide'),
  },
}
