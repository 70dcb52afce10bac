import type { QichuanApi } from './QichuanApi'
import {
  ALL_PARAMS,
  BODY,
  del,
  field,
  get,
  KEY,
  OPTIONS,
  optionalField,
  pageQuery,
  param,
  patch,
  post,
  put,
  type Row,
  SIGNAL,
  type Slot,
} from './row'

/** The operations that a row cannot describe; `irregular.ts` has them. */
export interface IrregularNames {
  meta: 'appMeta'
  auth: 'register' | 'login' | 'refresh' | 'resetPassword' | 'logout' | 'sendCode'
  chat: 'stream'
  images: 'contentRequest' | 'refreshedContentRequest' | 'openContent'
  models: 'list'
  roleplay: 'favorite'
  admin: 'setInviteDisabled' | 'upstreamModels' | 'roleplayCards'
}

type RegularName<Namespace extends keyof QichuanApi> = Exclude<
  keyof QichuanApi[Namespace],
  Namespace extends keyof IrregularNames ? IrregularNames[Namespace] : never
>

/** Where an argument can go, by what it is. */
type SlotFor<Argument> = Argument extends AbortSignal
  ? typeof SIGNAL
  : Argument extends string | number | boolean
    ? Extract<Slot, { to: 'path' | 'param' | 'field' | 'key' }>
    : Extract<Slot, { to: 'params' | 'body' | 'field' | 'options' }>

/** A row with a fitting slot for each argument of the operation. */
type RowFor<Operation> = Operation extends (...args: infer Args) => unknown
  ? Row<{ readonly [Index in keyof Required<Args>]: SlotFor<NonNullable<Args[Index]>> }>
  : never

type OperationTable = {
  readonly [Namespace in keyof QichuanApi]: {
    readonly [Name in RegularName<Namespace>]: RowFor<QichuanApi[Namespace][Name]>
  }
}

const ITEMS = { unwrap: 'items' } as const
const FILE = { read: 'file' } as const
const DROPPED = { read: 'dropped' } as const
const ALWAYS = { read: 'always' } as const
const LOCAL_DAYS = { tzOffset: true } as const
const SIGNED_OUT = { auth: false } as const
const RETRY = { retry: true } as const
const PATIENT = { patient: true } as const

/** Every operation of the backend that is one plain request. */
export const OPERATIONS = {
  auth: {
    me: { ...get('auth/me'), wakes: true },
    updateMe: patch('auth/me', BODY),
    changePassword: post('auth/change-password', BODY, KEY),
    registerPolicy: { ...get('auth/register-policy'), ...SIGNED_OUT },
    changeEmail: post('auth/change-email', BODY, KEY),
    sessions: { ...get('auth/sessions'), ...ITEMS },
    revokeSession: del('auth/sessions/{sessionId}'),
  },
  accountErasure: {
    get: get('account/erasure'),
    request: post('account/erasure', BODY, KEY),
    cancel: del('account/erasure/{requestId}'),
    receipt: { ...post('account/erasure/receipt', BODY), ...SIGNED_OUT },
  },
  meta: {},
  tools: {
    fetchUrl: post('tools/fetch-url', field('url')),
  },
  models: {
    groups: get('model-groups'),
  },
  wallet: {
    get: get('wallet'),
    transactions: get('wallet/transactions', pageQuery('from', 'to', 'type')),
    redeem: { ...post('recharge-codes/redeem', field('code'), KEY), ...RETRY },
    rechargeOptions: get('recharge/options'),
    createRechargeOrder: post('recharge/orders', BODY, KEY),
    rechargeOrders: get('recharge/orders', pageQuery('status')),
    rechargeOrderPayment: get('recharge/orders/{orderNo}/payment'),
    rechargeOrder: get('recharge/orders/{orderNo}'),
  },
  apiKeys: {
    list: { ...get('api-keys'), ...ITEMS },
    create: post('api-keys', BODY, KEY),
    reveal: get('api-keys/{keyId}/secret'),
    createBatch: post('api-keys/batch', BODY, KEY),
    update: patch('api-keys/{keyId}', BODY),
    rotate: post('api-keys/{keyId}/rotate', KEY),
    enable: post('api-keys/{keyId}/enable', KEY),
    disable: post('api-keys/{keyId}/disable', KEY),
    disableAll: post('api-keys/disable-all', KEY),
    remove: del('api-keys/{keyId}', KEY),
  },
  conversations: {
    list: get('conversations', pageQuery('kind', 'excludeDivination=1')),
    create: post('conversations', BODY, KEY),
    get: get('conversations/{conversationId}'),
    update: patch('conversations/{conversationId}', BODY),
    remove: del('conversations/{conversationId}'),
    messages: { ...get('conversations/{conversationId}/messages', pageQuery()), query: { imageRefs: '1' } },
    updateMessage: {
      ...patch('conversations/{conversationId}/messages/{messageId}', field('content')),
      body: { imageRefs: true },
    },
    deleteMessage: del('conversations/{conversationId}/messages/{messageId}'),
    duplicate: post('conversations/{conversationId}/duplicate', KEY),
    compact: { ...post('conversations/{conversationId}/compact', field('model'), KEY), ...PATIENT },
    contextInsight: get('conversations/{conversationId}/context-insight'),
    search: { ...get('search', param('q'), param('conversationId')), ...ITEMS },
  },
  chat: {
    cancel: { ...post('chat/requests/{requestId}/cancel', KEY), ...RETRY },
  },
  leaderboard: {
    get: get('leaderboard'),
  },
  announcements: {
    list: { ...get('announcements'), ...ITEMS },
    unacked: { ...get('announcements/unacked'), ...ITEMS },
    ack: post('announcements/{announcementId}/ack'),
    imageContent: { ...get('announcements/{announcementId}/image'), ...FILE },
  },
  suggestions: {
    list: get('suggestions'),
  },
  presets: {
    list: get('presets', param('kind')),
    create: post('presets', BODY, KEY),
    update: patch('presets/{presetId}', BODY),
    remove: { ...del('presets/{presetId}'), ...DROPPED },
  },
  memories: {
    list: get('memories'),
    create: post('memories', BODY, KEY),
    update: patch('memories/{memoryId}', field('content')),
    remove: { ...del('memories/{memoryId}'), ...DROPPED },
    clear: del('memories'),
    setSettings: patch('memories/settings', BODY),
    draft: { ...post('memories/draft', field('conversationId'), field('messageId')), ...PATIENT },
    extract: { ...post('memories/extract', field('conversationId')), ...PATIENT },
  },
  checkin: {
    status: get('checkin'),
    claim: { ...post('checkin', KEY), body: {} },
  },
  images: {
    generate: { ...post('images/generations', BODY, KEY, SIGNAL), ...PATIENT },
    list: get('images', pageQuery()),
    content: { ...get('images/{imageId}/content'), ...FILE, lasting: true },
    sync: { ...post('images/{imageId}/sync', BODY), ...PATIENT },
    remove: del('images/{imageId}'),
  },
  videos: {
    generate: { ...post('videos/generations', BODY, KEY), ...ALWAYS, ...PATIENT },
    uploadReferenceImage: { ...post('videos/reference-images', field('dataUrl')), ...PATIENT },
    task: get('videos/tasks/{taskId}'),
    tasks: get('videos/tasks', pageQuery()),
    list: get('videos', pageQuery()),
    samples: { ...get('videos/samples'), ...ITEMS },
    sampleContent: { ...get('videos/samples/{sampleId}/content/{kind}'), ...FILE },
    storyboard: { ...post('videos/storyboard', BODY, KEY), ...ALWAYS, ...PATIENT },
    series: { ...get('videos/series'), ...ITEMS },
    compose: { ...post('videos/series/{seriesId}/compose', BODY, KEY), ...ALWAYS, ...PATIENT },
    composeTask: get('videos/compose/{taskId}'),
    composeTasks: get('videos/compose', pageQuery()),
  },
  docs: {
    upload: { ...post('docs/files', BODY, KEY), ...ALWAYS, unwrap: 'file', ...PATIENT },
    createJob: { ...post('docs/jobs', BODY, KEY), ...ALWAYS, ...PATIENT },
    job: get('docs/jobs/{jobId}'),
    content: { ...get('docs/files/{fileId}/content'), ...FILE },
  },
  usage: {
    list: get('usage', pageQuery('apiKeyId', 'model')),
    summary: { ...get('usage/summary'), ...LOCAL_DAYS },
    overview: { ...get('usage/overview'), ...LOCAL_DAYS },
    daily: { ...get('usage/daily', param('days')), ...LOCAL_DAYS },
    byModel: { ...get('usage/by-model', param('days')), ...LOCAL_DAYS },
    byKey: { ...get('usage/by-key', param('days')), ...LOCAL_DAYS },
  },
  speech: {
    transcribe: { ...post('audio/transcriptions', BODY, OPTIONS), ...PATIENT },
  },
  feedback: {
    submit: { ...post('feedback', BODY, KEY), ...PATIENT },
    mine: get('feedback/mine', pageQuery()),
    screenshot: { ...get('feedback/{feedbackId}/screenshot'), ...FILE },
    markSeen: post('feedback/seen'),
  },
  notices: {
    list: get('notices', pageQuery()),
    markSeen: { ...post('notices/seen'), ...DROPPED },
    imageContent: { ...get('notices/{noticeId}/image'), ...FILE },
  },
  inbox: {
    poll: get('inbox', param('noticesAfter')),
  },
  invites: {
    mine: get('invites/mine'),
  },
  roleplay: {
    status: get('roleplay/status'),
    attest: post('roleplay/attest'),
    setModelPreference: put('roleplay/model-preference', field('model')),
    plaza: { ...get('roleplay/characters', param('type')), ...ITEMS },
    mine: { ...get('roleplay/mine', param('type')), ...ITEMS },
    detail: get('roleplay/characters/{characterId}'),
    mediaContent: { ...get('roleplay/characters/{characterId}/media/{kind}'), ...FILE },
    createCharacter: post('roleplay/characters', BODY),
    createScript: post('roleplay/scripts', BODY),
    update: put('roleplay/characters/{characterId}', BODY),
    remove: del('roleplay/characters/{characterId}'),
    uploadMedia: { ...put('roleplay/characters/{characterId}/media/{kind}', field('dataUrl')), ...PATIENT },
    removeMedia: del('roleplay/characters/{characterId}/media/{kind}'),
    requestPublish: post('roleplay/characters/{characterId}/publish-request'),
    withdrawPublish: post('roleplay/publish-requests/{requestId}/withdraw'),
    startConversation: post('roleplay/characters/{characterId}/conversations', optionalField('model'), KEY),
    lore: { ...get('roleplay/characters/{characterId}/lore'), ...ITEMS },
    createLore: post('roleplay/characters/{characterId}/lore', BODY),
    updateLore: put('roleplay/characters/{characterId}/lore/{loreId}', BODY),
    deleteLore: del('roleplay/characters/{characterId}/lore/{loreId}'),
    timeline: {
      ...post('roleplay/conversations/{conversationId}/timeline', optionalField('model'), KEY),
      ...PATIENT,
    },
    memoryDraft: {
      ...post('roleplay/conversations/{conversationId}/memory-draft', optionalField('model'), KEY),
      ...PATIENT,
    },
    divination: {
      ...get('roleplay/conversations/{conversationId}/divination'),
      unwrap: 'divination',
    },
    tts: { ...post('roleplay/tts', field('messageId')), ...PATIENT },
    ttsContent: { ...get('roleplay/tts/{ttsId}/content'), ...FILE },
  },
  admin: {
    listAccountErasure: get('admin/account-erasure', ALL_PARAMS),
    claimAccountErasure: post('admin/account-erasure/{requestId}/claim', BODY),
    executeAccountErasure: post('admin/account-erasure/{requestId}/execute', BODY),

    overview: get('admin/overview'),
    activeUsers: get('admin/overview/active-users'),
    activeModels: get('admin/overview/active-models'),
    errors: get('admin/overview/errors'),
    modelHealth: get('admin/model-health', param('windowMinutes')),
    probeModelHealth: { ...post('admin/model-health/{modelId}/probe'), ...PATIENT },
    setModelHealthAutoProbe: put('admin/model-health/auto-probe', BODY),

    users: get('admin/users', pageQuery('query', 'status')),
    updateUserStatus: patch('admin/users/{userId}', field('status')),
    setUserRole: patch('admin/users/{userId}', field('role')),
    resetUserPassword: post('admin/users/{userId}/reset-password', KEY),
    setUserModelGroups: put('admin/users/{userId}/model-groups', field('groupIds')),
    setUserNote: put('admin/users/{userId}/note', field('note')),

    models: { ...get('admin/models'), ...ITEMS },
    saveModel: put('admin/models/{modelId}', BODY, KEY),
    renameModel: post('admin/models/{modelId}/rename', field('newId'), KEY),
    deleteModel: del('admin/models/{modelId}'),
    modelAliases: { ...get('admin/models/{modelId}/aliases'), ...ITEMS },
    createModelAlias: post('admin/models/{modelId}/aliases', field('alias'), KEY),
    deleteModelAlias: del('admin/models/{modelId}/aliases/{alias}'),
    setDefaultModel: put('admin/default-model', field('modelId'), KEY),
    defaultModels: get('admin/default-models'),
    setModuleDefaultModel: put('admin/default-models/{kind}', field('modelId'), KEY),
    modelGroups: { ...get('admin/model-groups', param('includeArchived=true')), ...ITEMS },
    saveModelGroup: put('admin/model-groups/{groupId}', BODY, KEY),
    archiveModelGroup: del('admin/model-groups/{groupId}'),
    restoreModelGroup: post('admin/model-groups/{groupId}/restore', BODY),
    setDefaultModelGroup: post('admin/model-groups/{groupId}/set-default', KEY),

    supplierSites: { ...get('admin/supplier-sites'), ...ITEMS },
    createSupplierSite: post('admin/supplier-sites', BODY, KEY),
    updateSupplierSite: patch('admin/supplier-sites/{siteId}', BODY, KEY),
    supplierTopupPlans: { ...get('admin/supplier-sites/{siteId}/topup-plans'), ...ITEMS },
    createSupplierTopupPlan: post('admin/supplier-sites/{siteId}/topup-plans', BODY, KEY),
    updateSupplierTopupPlan: patch('admin/supplier-sites/{siteId}/topup-plans/{planId}', BODY, KEY),
    supplierSiteGroups: { ...get('admin/supplier-sites/{siteId}/groups'), ...ITEMS },
    createSupplierSiteGroup: post('admin/supplier-sites/{siteId}/groups', BODY, KEY),
    updateSupplierSiteGroup: patch('admin/supplier-sites/{siteId}/groups/{groupId}', BODY, KEY),
    supplierModelMappings: { ...get('admin/supplier-model-mappings', param('siteId')), ...ITEMS },
    updateSupplierModelMapping: patch('admin/supplier-model-mappings', BODY, KEY),
    previewSupplierPriceImport: post('admin/supplier-sites/{siteId}/import-preview', BODY),
    commitSupplierPriceImport: post('admin/supplier-sites/{siteId}/import-commit', BODY, KEY),
    supplierSnapshots: { ...get('admin/supplier-sites/{siteId}/snapshots'), ...ITEMS },
    calculateSupplierPriceComparison: post('admin/supplier-price-comparison/calculate', BODY),
    priceSyncSettings: get('admin/price-sync/settings'),
    updatePriceSyncSettings: put('admin/price-sync/settings', BODY, KEY),
    previewPriceSync: { ...post('admin/supplier-sites/{siteId}/price-sync/preview'), body: {}, ...PATIENT },
    commitPriceSync: { ...post('admin/supplier-sites/{siteId}/price-sync/commit', BODY, KEY), ...PATIENT },

    webSearchConfig: get('admin/web-search'),
    saveWebSearchConfig: put('admin/web-search', BODY),
    activateWebSearchProvider: post('admin/web-search/activate', field('provider')),
    clearWebSearchConfig: del('admin/web-search', param('provider')),
    webSearchQuota: get('admin/web-search/quota'),
    saveWebSearchQuota: { ...put('admin/web-search/quota', BODY), unwrap: 'item' },
    clearWebSearchQuota: { ...del('admin/web-search/quota', param('provider')), unwrap: 'item' },
    webSearchUsage: { ...get('admin/web-search/usage', param('days')), ...LOCAL_DAYS },
    upstreamBalances: { ...get('admin/upstream-balances'), ...ITEMS },
    createUpstreamBalance: post('admin/upstream-balances', BODY, KEY),
    updateUpstreamBalance: put('admin/upstream-balances/{sourceId}', BODY, KEY),
    deleteUpstreamBalance: del('admin/upstream-balances/{sourceId}', KEY),
    refreshUpstreamBalances: { ...post('admin/upstream-balances/refresh'), ...ITEMS, ...PATIENT },

    adjustWallet: post('admin/wallet-adjustments', BODY, KEY),
    rechargeCodeBatches: get('admin/recharge-codes', pageQuery()),
    rechargeCodeBatchCodes: get('admin/recharge-codes/{batchId}/codes'),
    disableRechargeCodeBatch: post('admin/recharge-codes/{batchId}/disable'),
    rechargeOrders: get('admin/recharge-orders', pageQuery('query', 'status')),
    creditRechargeOrder: post('admin/recharge-orders/{orderNo}/credit'),
    createRechargeCodes: post('admin/recharge-codes', BODY, KEY),
    ledger: get('admin/ledger', pageQuery('type', 'query', 'userId', 'from', 'to')),

    feedbackList: get('admin/feedback', pageQuery()),
    feedbackDiag: get('admin/feedback/{feedbackId}/diag'),
    feedbackScreenshot: { ...get('admin/feedback/{feedbackId}/screenshot'), ...FILE },
    feedbackReplies: { ...get('admin/feedback/{feedbackId}/replies'), ...ITEMS },
    createFeedbackReply: post('admin/feedback/{feedbackId}/replies', BODY, KEY),
    feedbackUnreadCount: get('admin/feedback/unread-count'),
    markFeedbackSeen: post('admin/feedback/seen', BODY),

    anomalies: get('admin/anomalies', pageQuery('source', 'query')),
    moderationEvents: get('admin/moderation/events', pageQuery('kind', 'action', 'userId', 'query')),
    moderationSummary: get('admin/moderation/summary', param('hours')),
    moderationSettings: get('admin/moderation/settings'),
    updateModerationSettings: put('admin/moderation/settings', BODY),
    moderationBlocklist: get('admin/moderation/blocklist'),
    updateModerationBlocklistCategory: put('admin/moderation/blocklist/category', BODY),
    resetModerationBlocklistCategory: post('admin/moderation/blocklist/category/reset', BODY),
    moderationImage: { ...get('admin/moderation/images/{imageId}/content'), ...FILE },
    moderationUserConversations: get('admin/moderation/users/{userId}/conversations', pageQuery()),
    moderationConversation: get('admin/moderation/conversations/{conversationId}'),
    moderationUserVideos: get('admin/moderation/users/{userId}/videos', pageQuery()),
    opsAlerts: get('admin/ops-alerts'),
    resolveOpsAlert: post('admin/ops-alerts/{alertId}/resolve'),
    usage: get('admin/usage', pageQuery('query', 'userId', 'status', 'source')),
    auditLogs: get('admin/audit-logs', pageQuery('action')),

    invites: get('admin/invites', pageQuery()),
    createInvite: post('admin/invites', BODY, KEY),
    setInviteModelGroups: put('admin/invites/{inviteId}/model-groups', field('groupIds')),
    referralConfig: get('admin/referral/config'),
    updateReferralConfig: put('admin/referral/config', BODY, KEY),
    announcements: { ...get('admin/announcements'), ...ITEMS },
    createAnnouncement: { ...post('admin/announcements', BODY, KEY), ...PATIENT },
    retractAnnouncement: post('admin/announcements/{announcementId}/retract'),
    announcementImageContent: { ...get('admin/announcements/{announcementId}/image'), ...FILE },
    notices: { ...get('admin/notices'), ...ITEMS },
    createNotice: { ...post('admin/notices', BODY, KEY), ...PATIENT },
    retractNotice: post('admin/notices/{noticeId}/retract'),
    noticeImageContent: { ...get('admin/notices/{noticeId}/image'), ...FILE },
    refreshLeaderboard: { ...post('admin/leaderboard/refresh'), ...PATIENT },

    suggestions: { ...get('admin/suggestions'), ...ITEMS },
    createSuggestion: post('admin/suggestions', BODY, KEY),
    retireSuggestion: post('admin/suggestions/{suggestionId}/retire'),
    suggestionAutogenStatus: get('admin/suggestions/autogen'),
    setSuggestionAutogenEnabled: post('admin/suggestions/autogen', field('enabled'), KEY),
    runSuggestionAutogen: { ...post('admin/suggestions/autogen/run', KEY), ...PATIENT },
    presets: { ...get('admin/presets', param('kind')), ...ITEMS },
    createPreset: post('admin/presets', BODY, KEY),
    updatePreset: patch('admin/presets/{presetId}', BODY),
    deletePreset: { ...del('admin/presets/{presetId}'), ...DROPPED },
    checkinConfig: get('admin/checkin/config'),
    updateCheckinConfig: put('admin/checkin/config', BODY),
    videoSamples: { ...get('admin/video-samples'), ...ITEMS },
    createVideoSample: post('admin/video-samples', BODY, KEY),
    updateVideoSample: put('admin/video-samples/{sampleId}', BODY),
    uploadVideoSampleMedia: {
      ...put('admin/video-samples/{sampleId}/media/{kind}', field('dataUrl')),
      ...PATIENT,
    },
    deleteVideoSample: del('admin/video-samples/{sampleId}'),
    videoSampleContent: { ...get('admin/video-samples/{sampleId}/content/{kind}'), ...FILE },

    roleplayOverview: get('admin/roleplay/overview'),
    roleplaySettings: get('admin/roleplay/settings'),
    updateRoleplaySettings: put('admin/roleplay/settings', BODY),
    createRoleplayCard: post('admin/roleplay/characters', BODY, KEY),
    updateRoleplayCard: put('admin/roleplay/characters/{characterId}', BODY),
    deleteRoleplayCard: del('admin/roleplay/characters/{characterId}'),
    uploadRoleplayMedia: {
      ...put('admin/roleplay/characters/{characterId}/media/{kind}', field('dataUrl')),
      ...PATIENT,
    },
    roleplayMediaContent: { ...get('admin/roleplay/characters/{characterId}/media/{kind}'), ...FILE },
    generateRoleplayGreetingAudio: {
      ...post('admin/roleplay/characters/{characterId}/generate-greeting-audio', optionalField('voice')),
      ...PATIENT,
    },
    roleplayPublishRequests: { ...get('admin/roleplay/publish-requests', param('status')), ...ITEMS },
    approveRoleplayPublishRequest: {
      ...post('admin/roleplay/publish-requests/{requestId}/approve', optionalField('note')),
      unwrap: 'request',
    },
    rejectRoleplayPublishRequest: {
      ...post('admin/roleplay/publish-requests/{requestId}/reject', field('note')),
      unwrap: 'request',
    },
    roleplayLore: { ...get('admin/roleplay/characters/{characterId}/lore'), ...ITEMS },
    createRoleplayLore: post('admin/roleplay/characters/{characterId}/lore', BODY),
    updateRoleplayLore: put('admin/roleplay/characters/{characterId}/lore/{loreId}', BODY),
    deleteRoleplayLore: del('admin/roleplay/characters/{characterId}/lore/{loreId}'),
    batchRoleplayCards: {
      ...post('admin/roleplay/characters/batch', field('ids'), field('action')),
      unwrap: 'results',
    },
    roleplayFrozenConversations: { ...get('admin/roleplay/frozen-conversations'), ...ITEMS },
    unfreezeRoleplayConversation: {
      ...post('admin/roleplay/conversations/{conversationId}/unfreeze'),
      ...DROPPED,
    },
  },
} as const satisfies OperationTable
