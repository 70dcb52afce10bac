import { API_ERROR_CODES, createApiError, toApiError } from '../errors'
import { readChatEvents } from '../http/eventStream'
import { type RefreshOutcome, refreshFailure } from '../http/refresh'
import { readFile } from '../http/requestCore'
import { pathSegment } from '../http/rowRequest'
import type { SessionCalls } from '../http/sessionCalls'
import type { BuildApiUrl, FetchFn, RequestCore } from '../http/types'
import { translate } from '../i18n/translate'
import { BUILD_SETTINGS } from '../settings'
import type { IrregularNames } from './operations'
import type { QichuanApi } from './QichuanApi'
import { BODY, del, get, pageQuery, param, post, put, type Row } from './row'
import type { AdminRoleCard, ChatStreamOptions, ChatStreamRequest, DefaultModelIds, Model } from './types'

export const APP_META_URL = `${BUILD_SETTINGS.publicHost}/downloads/app-meta.json`

type IrregularOperations = {
  [Namespace in keyof IrregularNames]: Pick<
    QichuanApi[Namespace],
    IrregularNames[Namespace] & keyof QichuanApi[Namespace]
  >
}

interface ModelsAnswer {
  items: Model[]
  defaultModelId?: string | null
  defaultModelIds?: Partial<DefaultModelIds>
}

interface UpstreamModelsAnswer {
  items: string[]
  channels?: Record<string, string[]>
}

interface RoleplayCardsAnswer {
  items: AdminRoleCard[]
  nextCursor?: string | null
  total?: unknown
}

interface HttpClientParts extends SessionCalls {
  call<Answer>(row: Row, args: readonly unknown[]): Promise<Answer>
  requestCore: RequestCore
  fetchFn: FetchFn
  buildApiUrl: BuildApiUrl
  refreshSession(): Promise<RefreshOutcome>
  getAccessToken(): string | null
}

/** The operations that change the session, stream, open files, or reshape what the backend answers. */
export function createIrregularOperations(http: HttpClientParts): IrregularOperations {
  const imagePath = (imageId: string) => `app/v1/images/${pathSegment(imageId)}/content`
  const contentRequest: QichuanApi['images']['contentRequest'] = imageId => {
    const token = http.getAccessToken()
    return {
      url: http.buildApiUrl(imagePath(imageId)),
      headers: Object.fromEntries(token ? [['Authorization', `Bearer ${token}`]] : []),
    }
  }

  async function* streamReply(request: ChatStreamRequest, { idempotencyKey, signal }: ChatStreamOptions) {
    const response = await http.requestCore('app/v1/chat/completions', {
      method: 'POST',
      body: request,
      idempotencyKey,
      signal,
      raw: true,
    })
    if (!response.body) {
      throw createApiError({
        code: API_ERROR_CODES.STREAM_INTERRUPTED,
        message: translate('服务未返回流式响应'),
        retryable: true,
      })
    }
    yield* readChatEvents(response.body, { signal })
  }

  return {
    auth: {
      register: (input, key) =>
        http.signInUnderLock('app/v1/auth/register', {
          body: input,
          idempotencyKey: key,
          retryOnNetworkError: true,
        }),
      login: input => http.signInUnderLock('app/v1/auth/login', { body: input, retryOnNetworkError: true }),
      refresh: refreshToken =>
        http.signInUnderLock('app/v1/auth/refresh', { body: refreshToken ? { refreshToken } : {} }),
      resetPassword: (input, key) =>
        http.resetUnderLock('app/v1/auth/reset-password', {
          body: input,
          idempotencyKey: key,
          retryOnNetworkError: true,
        }),
      logout: () => http.logoutUnderLock(),
      // Only a signed-in user can move an account to another address.
      sendCode: input =>
        http.call({ ...post('auth/send-code', BODY), auth: input.purpose === 'rebind' }, [input]),
    },
    meta: {
      appMeta: async () => {
        try {
          const response = await http.fetchFn(APP_META_URL, { cache: 'no-store' })
          if (response.ok) return await response.json()
        } catch (failure) {
          throw toApiError(failure)
        }
        throw createApiError({
          code: API_ERROR_CODES.NETWORK,
          message: translate('获取版本信息失败，请稍后重试'),
          retryable: true,
        })
      },
    },
    models: {
      list: async () => {
        const {
          items,
          defaultModelId,
          defaultModelIds: defaults,
        } = await http.call<ModelsAnswer>(get('models'), [])
        const chat = defaults?.chat ?? defaultModelId ?? null
        return {
          items,
          defaultModelId: chat,
          defaultModelIds: {
            chat,
            image: defaults?.image ?? null,
            video: defaults?.video ?? null,
            roleplay: defaults?.roleplay ?? null,
          },
        }
      },
    },
    chat: {
      // Nothing is sent until the events are read.
      stream: (request, options) => ({ [Symbol.asyncIterator]: () => streamReply(request, options) }),
    },
    images: {
      contentRequest,
      refreshedContentRequest: async imageId => {
        const outcome = await http.refreshSession()
        if (outcome !== 'ok') throw refreshFailure(outcome)
        return contentRequest(imageId)
      },
      openContent: async imageId => {
        const response = await http.requestCore(imagePath(imageId))
        const length = response.headers.get('content-length')
        const size = length ? Number(length) : Number.NaN
        return {
          declaredSize: Number.isFinite(size) && size >= 0 ? size : null,
          read: () =>
            readFile(response).catch(failure => {
              throw toApiError(failure)
            }),
          discard: async () => {
            await response.body?.cancel().catch(() => {
              // Nobody wanted the bytes, so it does not matter how they ended.
            })
          },
        }
      },
    },
    roleplay: {
      favorite: (characterId, on) =>
        http.call((on ? put : del)('roleplay/characters/{characterId}/favorite'), [characterId]),
    },
    admin: {
      setInviteDisabled: (inviteId, disabled) =>
        http.call(post(`admin/invites/{inviteId}/${disabled ? 'disable' : 'enable'}`), [inviteId]),
      upstreamModels: async () => {
        const answer = await http.call<UpstreamModelsAnswer>(
          { ...get('admin/upstream-models'), patient: true },
          [],
        )
        return { names: answer.items, channels: answer.channels ?? {} }
      },
      roleplayCards: async (type, query) => {
        const row = get('admin/roleplay/characters', param('type'), pageQuery('q', 'status'))
        const { items, nextCursor, total } = await http.call<RoleplayCardsAnswer>(row, [type, query])
        return { items, nextCursor: nextCursor ?? null, ...(typeof total === 'number' && { total }) }
      },
    },
  }
}
