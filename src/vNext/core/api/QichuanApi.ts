import type * as T from './types'

/**
 * Everything the backend can do. The live client and the in-memory backend both are one of these.
 *
 * A `key` is the idempotency key of the user's action: the same key never does the same thing twice.
 */
export interface QichuanApi {
  auth: AuthApi
  accountErasure: AccountErasureApi
  meta: MetaApi
  tools: ToolsApi
  models: ModelsApi
  wallet: WalletApi
  apiKeys: ApiKeysApi
  conversations: ConversationsApi
  chat: ChatApi
  leaderboard: LeaderboardApi
  announcements: AnnouncementsApi
  suggestions: SuggestionsApi
  presets: PresetsApi
  memories: MemoriesApi
  checkin: CheckinApi
  images: ImagesApi
  videos: VideosApi
  docs: DocsApi
  usage: UsageApi
  speech: SpeechApi
  feedback: FeedbackApi
  notices: NoticesApi
  inbox: InboxApi
  invites: InvitesApi
  roleplay: RoleplayApi
  admin: AdminApi
}

/** The signing-in and signing-out calls keep the session store in step. */
export interface AuthApi {
  register(input: T.RegisterInput, key: string): Promise<T.AuthResult>
  login(input: T.LoginInput): Promise<T.AuthResult>
  refresh(refreshToken?: string): Promise<T.AuthResult>
  logout(): Promise<void>
  me(): Promise<T.User>
  updateMe(patch: { displayName: string }): Promise<T.User>
  changePassword(input: T.ChangePasswordInput, key: string): Promise<T.User & { revokedSessions: number }>
  registerPolicy(): Promise<T.RegisterPolicy>
  sendCode(input: T.SendCodeInput): Promise<T.SentCode>
  resetPassword(input: T.ResetPasswordInput, key: string): Promise<{ ok: boolean; revokedSessions: number }>
  changeEmail(input: T.ChangeEmailInput, key: string): Promise<T.User>
  sessions(): Promise<T.DeviceSession[]>
  revokeSession(sessionId: string): Promise<void>
}

export interface AccountErasureApi {
  get(): Promise<T.ErasureState>
  request(input: T.ErasureInput, key: string): Promise<T.ErasureReceipt & { receiptToken: string }>
  cancel(requestId: string): Promise<{ request: T.ErasureRequest }>
  /** Works while signed out. */
  receipt(input: T.ErasureReceiptRef): Promise<T.ErasureReceipt>
}

export interface MetaApi {
  appMeta(): Promise<T.AppMeta>
}

export interface ToolsApi {
  fetchUrl(url: string): Promise<T.FetchedPage>
}

export interface ModelsApi {
  list(): Promise<T.ModelList>
  groups(): Promise<T.ModelGroupList>
}

export interface WalletApi {
  get(): Promise<T.Wallet>
  transactions(query?: T.TransactionQuery): Promise<T.Page<T.LedgerEntry>>
  redeem(code: string, key: string): Promise<{ transaction: T.LedgerEntry; wallet: T.Wallet }>
  rechargeOptions(): Promise<T.RechargeOptions>
  createRechargeOrder(input: T.RechargeOrderInput, key: string): Promise<T.RechargeOrderCreated>
  rechargeOrders(query?: T.RechargeOrderQuery): Promise<T.Page<T.RechargeOrder>>
  rechargeOrderPayment(orderNo: string): Promise<T.RechargeOrderPayment>
  rechargeOrder(orderNo: string): Promise<T.RechargeOrderState>
}

export interface ApiKeysApi {
  list(): Promise<T.ApiKey[]>
  create(input: T.ApiKeyInput, key: string): Promise<T.ApiKeyWithSecret>
  reveal(keyId: string): Promise<T.RevealedApiKey>
  createBatch(input: T.ApiKeyBatchInput, key: string): Promise<{ items: T.ApiKeyWithSecret[] }>
  update(keyId: string, patch: Partial<T.ApiKeyInput>): Promise<T.ApiKey>
  rotate(keyId: string, key: string): Promise<T.ApiKeyWithSecret>
  enable(keyId: string, key: string): Promise<T.ApiKey>
  disable(keyId: string, key: string): Promise<void>
  disableAll(key: string): Promise<{ disabled: number }>
  remove(keyId: string, key: string): Promise<void>
}

export interface ConversationsApi {
  list(query?: T.ConversationQuery): Promise<T.Page<T.Conversation>>
  create(input: T.ConversationInput, key: string): Promise<T.Conversation>
  get(conversationId: string): Promise<T.Conversation>
  update(conversationId: string, patch: T.ConversationPatch): Promise<T.Conversation>
  remove(conversationId: string): Promise<void>
  /** The newest messages, oldest first; the next page holds the ones before. */
  messages(conversationId: string, query?: T.PageQuery): Promise<T.Page<T.ChatMessage>>
  updateMessage(conversationId: string, messageId: string, content: string): Promise<T.ChatMessage>
  deleteMessage(conversationId: string, messageId: string): Promise<void>
  duplicate(conversationId: string, key: string): Promise<T.Conversation>
  compact(conversationId: string, model: string, key: string): Promise<T.CompactionResult>
  contextInsight(conversationId: string): Promise<T.ContextInsight>
  search(q: string, conversationId?: string): Promise<T.SearchHit[]>
}

export interface ChatApi {
  /** The request goes out when the events are first read. Read them once. */
  stream(request: T.ChatStreamRequest, options: T.ChatStreamOptions): AsyncIterable<T.StreamEvent>
  cancel(requestId: string, key: string): Promise<void>
}

export interface LeaderboardApi {
  get(): Promise<T.Leaderboard>
}

export interface AnnouncementsApi {
  list(): Promise<T.Announcement[]>
  /** Oldest first. */
  unacked(): Promise<T.Announcement[]>
  ack(announcementId: string): Promise<void>
  imageContent(announcementId: string): Promise<Blob>
}

export interface SuggestionsApi {
  list(): Promise<{ items: T.SuggestionChip[] }>
}

export interface PresetsApi {
  list(kind?: T.PresetKind): Promise<T.PresetList>
  create(input: T.PresetInput, key: string): Promise<T.Preset>
  update(presetId: string, patch: T.PresetPatch): Promise<T.Preset>
  remove(presetId: string): Promise<void>
}

export interface MemoriesApi {
  list(): Promise<T.MemoryList>
  /** Answers the existing memory when there is one with the same text. */
  create(input: T.MemoryInput, key: string): Promise<T.Memory>
  update(memoryId: string, content: string): Promise<T.Memory>
  remove(memoryId: string): Promise<void>
  clear(): Promise<{ deleted: number }>
  setSettings(patch: Partial<T.MemorySettings>): Promise<T.MemorySettings>
  /** A memory proposed from a message; nothing is stored. */
  draft(conversationId: string, messageId: string): Promise<{ draft: string; contentMax: number }>
  extract(conversationId: string): Promise<T.MemoryExtraction>
}

export interface CheckinApi {
  status(): Promise<T.CheckinStatus>
  claim(key: string): Promise<T.CheckinClaim>
}

export interface ImagesApi {
  generate(body: T.ImageGenerationInput, key: string, signal?: AbortSignal): Promise<T.ImageGeneration>
  list(query?: T.PageQuery): Promise<T.Page<T.GalleryImage>>
  content(imageId: string): Promise<Blob>
  openContent(imageId: string): Promise<T.ImageContentHandle>
  /** For a downloader outside the page; answers at once and sends nothing. */
  contentRequest(imageId: string): T.ImageContentRequest
  /** The same with a fresh token, after a download was refused. */
  refreshedContentRequest(imageId: string): Promise<T.ImageContentRequest>
  /** Moves the picture, or its edited final form, into the relay box. */
  sync(imageId: string, body?: { finalImageDataUrl: string }): Promise<T.GalleryImage>
  remove(imageId: string): Promise<void>
}

export interface VideosApi {
  generate(body: T.VideoGenerationInput, key: string): Promise<{ task: T.VideoTask; wallet: T.Wallet }>
  uploadReferenceImage(dataUrl: string): Promise<T.VideoReference>
  task(taskId: string): Promise<T.VideoTaskResult>
  tasks(query?: T.PageQuery): Promise<T.Page<T.VideoTask>>
  list(query?: T.PageQuery): Promise<T.Page<T.VideoItem>>
  samples(): Promise<T.VideoSample[]>
  sampleContent(sampleId: string, kind: T.VideoSampleMedium): Promise<Blob>
  storyboard(body: T.StoryboardInput, key: string): Promise<T.StoryboardResult>
  series(): Promise<T.VideoSeries[]>
  compose(
    seriesId: string,
    body: T.ComposeInput,
    key: string,
  ): Promise<{ task: T.ComposeTask; wallet: T.Wallet }>
  composeTask(taskId: string): Promise<{ task: T.ComposeTask }>
  composeTasks(query?: T.PageQuery): Promise<T.Page<T.ComposeTask>>
}

export interface DocsApi {
  upload(body: T.DocUploadInput, key: string): Promise<T.DocFile>
  createJob(
    body: T.DocJobInput,
    key: string,
  ): Promise<{ job: T.DocJob; estimatedCostMicrounits: number; wallet: T.Wallet }>
  job(jobId: string): Promise<T.DocJobResult>
  /** An uploaded file, or what a job made of it. */
  content(fileId: string): Promise<Blob>
}

export interface UsageApi {
  list(query?: T.UsageQuery): Promise<T.Page<T.UsageRecord>>
  summary(): Promise<T.UsageSummary>
  overview(): Promise<T.UsageOverview>
  daily(days: number): Promise<T.DailyUsageReport>
  byModel(days: number): Promise<{ items: T.ModelUsage[] }>
  byKey(days: number): Promise<{ items: T.KeyUsage[] }>
}

export interface SpeechApi {
  /** `audio` is a data URL. */
  transcribe(body: { audio: string }, options?: T.AbortOptions): Promise<T.Transcription>
}

export interface FeedbackApi {
  submit(body: T.FeedbackInput, key: string): Promise<{ id: string; createdAt: string }>
  mine(query?: T.PageQuery): Promise<T.Page<T.FeedbackItem>>
  screenshot(feedbackId: string): Promise<Blob>
  markSeen(): Promise<void>
}

export interface NoticesApi {
  list(query?: T.PageQuery): Promise<T.Page<T.Notice>>
  markSeen(): Promise<void>
  imageContent(noticeId: string): Promise<Blob>
}

export interface InboxApi {
  /** With a time: the notices created after it, oldest first; without: the newest notice. */
  poll(noticesAfter?: string): Promise<T.InboxPollResult>
}

export interface InvitesApi {
  mine(): Promise<T.MyInvite>
}

export interface RoleplayApi {
  status(): Promise<T.RoleplayStatus>
  attest(): Promise<{ attestedAt: string }>
  setModelPreference(model: string | null): Promise<{ model: string | null }>
  plaza(type: T.RoleCardType): Promise<T.RoleCard[]>
  mine(type: T.RoleCardType): Promise<T.OwnerRoleCard[]>
  /** The owner's own view for an own card. */
  detail(characterId: string): Promise<T.RoleCardDetail | T.OwnerRoleCard>
  favorite(characterId: string, on: boolean): Promise<{ favorited: boolean; favoriteCount: number }>
  mediaContent(characterId: string, kind: T.RoleplayMedium): Promise<Blob>
  createCharacter(body: T.CharacterInput): Promise<T.OwnerRoleCard>
  createScript(body: T.ScriptInput): Promise<T.ReviewedRoleCard>
  update(characterId: string, patch: T.RoleCardPatch): Promise<T.OwnerRoleCard>
  remove(characterId: string): Promise<void>
  uploadMedia(characterId: string, kind: T.RoleplayMedium, dataUrl: string): Promise<T.ReviewedRoleCard>
  removeMedia(characterId: string, kind: T.RoleplayMedium): Promise<T.OwnerRoleCard>
  requestPublish(characterId: string): Promise<{ request: T.OwnPublishRequest }>
  withdrawPublish(requestId: string): Promise<{ request: T.OwnPublishRequest }>
  startConversation(characterId: string, model: string | undefined, key: string): Promise<T.RoleplayStart>
  lore(characterId: string): Promise<T.LoreEntry[]>
  createLore(characterId: string, body: T.LoreInput): Promise<T.LoreEntry>
  /** Takes the whole entry, not the changed fields alone. */
  updateLore(characterId: string, loreId: string, body: T.LoreInput): Promise<T.LoreEntry>
  deleteLore(characterId: string, loreId: string): Promise<void>
  /** Folds older turns into a segment of the timeline. */
  timeline(conversationId: string, model: string | undefined, key: string): Promise<T.TimelineResult>
  memoryDraft(conversationId: string, model: string | undefined, key: string): Promise<T.RoleplayMemoryDraft>
  divination(conversationId: string): Promise<T.Divination | null>
  tts(messageId: string): Promise<T.TtsResult>
  ttsContent(ttsId: string): Promise<Blob>
}

/** The console: for administrators and, in part, operators. */
export interface AdminApi
  extends AdminAccountsApi,
    AdminModelsApi,
    AdminSuppliersApi,
    AdminServicesApi,
    AdminMoneyApi,
    AdminSafetyApi,
    AdminContentApi,
    AdminRoleplayApi {}

interface AdminAccountsApi {
  listAccountErasure(query?: T.AdminErasureQuery): Promise<T.Page<T.ErasureRequest>>
  claimAccountErasure(requestId: string, body: T.ErasureClaim): Promise<{ request: T.ErasureRequest }>
  executeAccountErasure(requestId: string, body: T.ErasureExecution): Promise<{ request: T.ErasureRequest }>

  overview(): Promise<T.AdminOverview>
  activeUsers(): Promise<T.ActiveUserStats>
  activeModels(): Promise<T.ActiveModelStats>
  errors(): Promise<T.ModelFailureStats>
  modelHealth(windowMinutes: number): Promise<T.ModelHealthReport>
  probeModelHealth(modelId: string): Promise<T.ModelProbeResult>
  setModelHealthAutoProbe(body: T.AutoProbeInput): Promise<T.AutoProbeSettings>

  users(query?: T.AdminUserQuery): Promise<T.Page<T.AdminUser>>
  updateUserStatus(userId: string, status: T.UserStatus): Promise<T.AdminUser>
  setUserRole(userId: string, role: T.AssignableRole): Promise<T.AdminUser>
  resetUserPassword(userId: string, key: string): Promise<{ user: T.AdminUser; tempPassword: string }>
  setUserModelGroups(userId: string, groupIds: string[]): Promise<{ modelGroups: T.NamedRef[] }>
  /** An empty note clears it. */
  setUserNote(userId: string, note: string): Promise<{ userId: string; adminNote: string | null }>
}

interface AdminModelsApi {
  models(): Promise<T.AdminModel[]>
  saveModel(modelId: string, body: T.ModelInput, key: string): Promise<T.AdminModel>
  renameModel(modelId: string, newId: string, key: string): Promise<T.AdminModel>
  deleteModel(modelId: string): Promise<void>
  modelAliases(modelId: string): Promise<T.ModelAlias[]>
  createModelAlias(modelId: string, alias: string, key: string): Promise<T.ModelAlias>
  deleteModelAlias(modelId: string, alias: string): Promise<void>
  setDefaultModel(modelId: string | null, key: string): Promise<{ defaultModelId: string | null }>
  defaultModels(): Promise<T.DefaultModelIds>
  setModuleDefaultModel(kind: T.ModelModule, modelId: string | null, key: string): Promise<T.DefaultModelIds>
  upstreamModels(): Promise<T.UpstreamModels>

  modelGroups(includeArchived?: boolean): Promise<T.AdminModelGroup[]>
  saveModelGroup(groupId: string, body: T.ModelGroupInput, key: string): Promise<T.AdminModelGroup>
  archiveModelGroup(groupId: string): Promise<void>
  restoreModelGroup(groupId: string, body?: T.PriceGuardOverride): Promise<void>
  setDefaultModelGroup(groupId: string, key: string): Promise<void>
}

interface AdminSuppliersApi {
  supplierSites(): Promise<T.SupplierSite[]>
  createSupplierSite(body: T.SupplierSiteInput, key: string): Promise<T.SupplierSite>
  updateSupplierSite(siteId: string, patch: T.SupplierSitePatch, key: string): Promise<T.SupplierSite>
  supplierTopupPlans(siteId: string): Promise<T.SupplierTopupPlan[]>
  createSupplierTopupPlan(
    siteId: string,
    body: T.SupplierTopupPlanInput,
    key: string,
  ): Promise<T.SupplierTopupPlan>
  updateSupplierTopupPlan(
    siteId: string,
    planId: string,
    patch: T.SupplierTopupPlanPatch,
    key: string,
  ): Promise<T.SupplierTopupPlan>
  supplierSiteGroups(siteId: string): Promise<T.SupplierSiteGroup[]>
  createSupplierSiteGroup(
    siteId: string,
    body: T.SupplierSiteGroupInput,
    key: string,
  ): Promise<T.SupplierSiteGroup>
  updateSupplierSiteGroup(
    siteId: string,
    groupId: string,
    patch: T.SupplierSiteGroupPatch,
    key: string,
  ): Promise<T.SupplierSiteGroup>
  supplierModelMappings(siteId?: string): Promise<T.SupplierModelMapping[]>
  updateSupplierModelMapping(body: T.SupplierMappingInput, key: string): Promise<T.SupplierModelMapping>
  previewSupplierPriceImport(siteId: string, body: T.SupplierImportInput): Promise<T.SupplierImportPreview>
  commitSupplierPriceImport(
    siteId: string,
    body: { previewId: string },
    key: string,
  ): Promise<T.SupplierImportResult>
  supplierSnapshots(siteId: string): Promise<T.SupplierPriceSnapshot[]>
  calculateSupplierPriceComparison(body: T.SupplierComparisonInput): Promise<T.SupplierComparison>
  priceSyncSettings(): Promise<T.PriceSyncSettings>
  updatePriceSyncSettings(
    body: { defaultMarkupMicros: number },
    key: string,
  ): Promise<{ defaultMarkupMicros: number }>
  previewPriceSync(siteId: string): Promise<T.PriceSyncPreview>
  commitPriceSync(siteId: string, body: T.PriceSyncCommit, key: string): Promise<T.PriceSyncResult>
}

interface AdminServicesApi {
  webSearchConfig(): Promise<T.WebSearchConfig>
  saveWebSearchConfig(body: T.WebSearchKeyInput): Promise<T.WebSearchConfig>
  activateWebSearchProvider(provider: T.WebSearchProvider): Promise<T.WebSearchConfig>
  clearWebSearchConfig(provider?: T.WebSearchProvider): Promise<T.WebSearchConfig>
  webSearchQuota(): Promise<T.WebSearchQuotas>
  saveWebSearchQuota(body: T.WebSearchQuotaInput): Promise<T.WebSearchQuota>
  clearWebSearchQuota(provider: T.WebSearchProvider): Promise<T.WebSearchQuota>
  webSearchUsage(days?: number): Promise<T.WebSearchUsage>

  upstreamBalances(): Promise<T.UpstreamBalance[]>
  createUpstreamBalance(body: T.UpstreamBalanceInput, key: string): Promise<T.UpstreamBalance>
  updateUpstreamBalance(
    sourceId: string,
    patch: T.UpstreamBalanceInput,
    key: string,
  ): Promise<T.UpstreamBalance>
  deleteUpstreamBalance(sourceId: string, key: string): Promise<void>
  refreshUpstreamBalances(): Promise<T.UpstreamBalance[]>
}

interface AdminMoneyApi {
  adjustWallet(body: T.WalletAdjustmentInput, key: string): Promise<T.LedgerEntry>
  rechargeCodeBatches(query?: T.PageQuery): Promise<T.Page<T.RechargeCodeBatch>>
  rechargeCodeBatchCodes(batchId: string): Promise<{ items: T.RechargeCode[] }>
  disableRechargeCodeBatch(batchId: string): Promise<T.DisabledRechargeCodes>
  rechargeOrders(query?: T.AdminRechargeOrderQuery): Promise<T.Page<T.AdminRechargeOrder>>
  /** Credits an order by hand, once. */
  creditRechargeOrder(orderNo: string): Promise<T.CreditedRechargeOrder>
  createRechargeCodes(body: T.RechargeCodesInput, key: string): Promise<T.NewRechargeCodeBatch>
  ledger(query?: T.AdminLedgerQuery): Promise<T.AdminLedgerPage>
}

interface AdminSafetyApi {
  feedbackList(query?: T.PageQuery): Promise<T.Page<T.AdminFeedbackItem>>
  /** The diagnostics report as JSON text. */
  feedbackDiag(feedbackId: string): Promise<{ diag: string }>
  feedbackScreenshot(feedbackId: string): Promise<Blob>
  feedbackReplies(feedbackId: string): Promise<T.FeedbackReply[]>
  createFeedbackReply(
    feedbackId: string,
    body: { content: string },
    key: string,
  ): Promise<{ id: string; createdAt: string }>
  feedbackUnreadCount(): Promise<{ count: number }>
  markFeedbackSeen(body: { ids: string[] }): Promise<{ unread: number }>

  anomalies(query?: T.AnomalyQuery): Promise<T.Page<T.Anomaly>>
  moderationEvents(query?: T.ModerationQuery): Promise<T.Page<T.ModerationEvent>>
  moderationSummary(hours: number): Promise<T.ModerationSummary>
  moderationSettings(): Promise<T.ModerationSettings>
  updateModerationSettings(body: T.ModerationSettingsPatch): Promise<T.ModerationSettings>
  moderationBlocklist(): Promise<T.Blocklist>
  updateModerationBlocklistCategory(body: T.BlocklistCategoryInput): Promise<T.Blocklist>
  /** Back to the built-in list. */
  resetModerationBlocklistCategory(body: T.BlocklistCategoryRef): Promise<T.Blocklist>
  /** Pictures of events and messages, and finished clips. */
  moderationImage(imageId: string): Promise<Blob>
  moderationUserConversations(
    userId: string,
    query?: T.PageQuery,
  ): Promise<T.Page<T.ModeratedConversationItem>>
  moderationConversation(conversationId: string): Promise<T.ModeratedConversation>
  moderationUserVideos(userId: string, query?: T.PageQuery): Promise<T.Page<T.ModeratedVideo>>
  opsAlerts(): Promise<{ items: T.OpsAlert[] }>
  resolveOpsAlert(alertId: string): Promise<T.OpsAlert>
  usage(query?: T.AdminUsageQuery): Promise<T.Page<T.AdminUsageRecord>>
  auditLogs(query?: T.AuditQuery): Promise<T.Page<T.AuditEntry>>
}

interface AdminContentApi {
  invites(query?: T.PageQuery): Promise<T.Page<T.Invite>>
  createInvite(body: T.InviteInput, key: string): Promise<T.Invite>
  setInviteDisabled(inviteId: string, disabled: boolean): Promise<T.Invite>
  setInviteModelGroups(inviteId: string, groupIds: string[]): Promise<T.Invite>
  referralConfig(): Promise<T.ReferralConfig>
  updateReferralConfig(body: T.ReferralConfigInput, key: string): Promise<T.ReferralConfig>

  announcements(): Promise<T.AdminAnnouncement[]>
  createAnnouncement(body: T.BroadcastInput, key: string): Promise<T.AdminAnnouncement>
  retractAnnouncement(announcementId: string): Promise<T.AdminAnnouncement>
  announcementImageContent(announcementId: string): Promise<Blob>
  notices(): Promise<T.AdminNotice[]>
  createNotice(body: T.BroadcastInput, key: string): Promise<T.AdminNotice>
  retractNotice(noticeId: string): Promise<T.AdminNotice>
  noticeImageContent(noticeId: string): Promise<Blob>
  refreshLeaderboard(): Promise<T.LeaderboardRefresh>

  suggestions(): Promise<T.Suggestion[]>
  createSuggestion(body: T.SuggestionInput, key: string): Promise<T.Suggestion>
  retireSuggestion(suggestionId: string): Promise<T.Suggestion>
  suggestionAutogenStatus(): Promise<T.SuggestionAutogenStatus>
  setSuggestionAutogenEnabled(enabled: boolean, key: string): Promise<{ enabled: boolean }>
  runSuggestionAutogen(key: string): Promise<T.SuggestionAutogenRun>

  presets(kind?: T.PresetKind): Promise<T.AdminPreset[]>
  createPreset(body: T.AdminPresetInput, key: string): Promise<T.AdminPreset>
  updatePreset(presetId: string, patch: T.AdminPresetPatch): Promise<T.AdminPreset>
  deletePreset(presetId: string): Promise<void>

  checkinConfig(): Promise<T.CheckinConfig>
  updateCheckinConfig(body: T.CheckinConfigInput): Promise<T.CheckinConfig>

  videoSamples(): Promise<T.AdminVideoSample[]>
  createVideoSample(body: T.VideoSampleInput, key: string): Promise<T.AdminVideoSample>
  updateVideoSample(sampleId: string, patch: T.VideoSamplePatch): Promise<T.AdminVideoSample>
  uploadVideoSampleMedia(
    sampleId: string,
    kind: T.VideoSampleMedium,
    dataUrl: string,
  ): Promise<T.AdminVideoSample>
  deleteVideoSample(sampleId: string): Promise<void>
  videoSampleContent(sampleId: string, kind: T.VideoSampleMedium): Promise<Blob>
}

interface AdminRoleplayApi {
  roleplayOverview(): Promise<T.RoleplayOverview>
  roleplaySettings(): Promise<T.RoleplaySettings>
  updateRoleplaySettings(body: T.RoleplaySettingsPatch): Promise<T.RoleplaySettings>
  roleplayCards(type: T.RoleCardType, query?: T.RoleCardQuery): Promise<T.AdminRoleCardPage>
  createRoleplayCard(body: T.AdminRoleCardInput, key: string): Promise<T.AdminRoleCard>
  updateRoleplayCard(characterId: string, patch: T.AdminRoleCardPatch): Promise<T.AdminRoleCard>
  deleteRoleplayCard(characterId: string): Promise<void>
  uploadRoleplayMedia(characterId: string, kind: T.RoleplayMedium, dataUrl: string): Promise<T.AdminRoleCard>
  roleplayMediaContent(characterId: string, kind: T.RoleplayMedium): Promise<Blob>
  generateRoleplayGreetingAudio(characterId: string, voice?: string): Promise<T.AdminRoleCard>
  /** Pending ones when no status is given. */
  roleplayPublishRequests(status?: T.PublishRequestStatus): Promise<T.PublishRequest[]>
  approveRoleplayPublishRequest(requestId: string, note?: string): Promise<T.PublishRequest>
  rejectRoleplayPublishRequest(requestId: string, note: string): Promise<T.PublishRequest>
  roleplayLore(characterId: string): Promise<T.LoreEntry[]>
  createRoleplayLore(characterId: string, body: T.LoreInput): Promise<T.LoreEntry>
  updateRoleplayLore(characterId: string, loreId: string, body: T.LoreInput): Promise<T.LoreEntry>
  deleteRoleplayLore(characterId: string, loreId: string): Promise<void>
  /** One outcome for each card; a failure does not stop the others. */
  batchRoleplayCards(ids: string[], action: T.RoleCardBatchAction): Promise<T.BatchOutcome[]>
  roleplayFrozenConversations(): Promise<T.FrozenConversation[]>
  unfreezeRoleplayConversation(conversationId: string): Promise<void>
}
