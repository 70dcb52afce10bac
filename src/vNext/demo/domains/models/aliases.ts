/*
 * Lists, creates and deletes the aliases of models, all kept in the one array state.modelAliases.
 * Creating runs its checks before it pushes the record, so a refused alias leaves the state as it
 * was. Deletion puts a new array in place of the old one, so the array has to be read through
 * state each time and not held in a variable.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { DemoContext } from '../../engine/context'
import { refusal } from '../../engine/errors'
import { requireModel } from '../../shared/records'
import { MAX_MODEL_ID } from './records'

/** Other names under which developers may call a model. */
export function createAliasOperations({ state, nowText, adminRead, write, writeOnce }: DemoContext) {
  return {
    modelAliases: modelId =>
      adminRead(
        () => {
          requireModel(state, modelId)
          // The filter makes a new array, so sorting it leaves the stored order alone.
          return state.modelAliases
            .filter(alias => alias.modelId === modelId)
            .sort((a, b) => a.alias.localeCompare(b.alias))
        },
        { emptyValue: [] },
      ),

    createModelAlias: (modelId, text, key) =>
      writeOnce('admin.model-alias.create', key, { modelId, alias: text }, () => {
        requireModel(state, modelId)
        const alias = text.trim()
        // After the trim only inner blanks can fail: " fast " becomes "fast" and passes, while "my
        // fast" is refused.
        if (alias === '' || alias.length > MAX_MODEL_ID || /[\s"\\]/.test(alias)) {
          throw refusal(400, 'INVALID_MODEL_ALIAS', `别名需为 1-${MAX_MODEL_ID} 个字符，不含空白与 " \\ 字符`)
        }
        if (state.models.some(({ id }) => id === alias)) {
          throw refusal(
            409,
            'MODEL_ALIAS_SHADOWED',
            `别名「${alias}」与现有模型 ID 撞名（解析时精确 ID 优先，该别名永远不会生效），请换一个名字`,
          )
        }
        // The search covers the aliases of all models, this one included, and compares exactly, so
        // "Fast" and "fast" can exist side by side.
        const taken = state.modelAliases.find(other => other.alias === alias)
        if (taken) {
          throw refusal(
            409,
            'MODEL_ALIAS_TAKEN',
            `别名「${alias}」已被占用（当前指向 ${taken.modelId}），先删除旧别名再重建`,
          )
        }
        const created = { alias, modelId, createdAt: nowText() }
        state.modelAliases.push(created)
        return created
      }),

    deleteModelAlias: (modelId, alias) =>
      write(() => {
        // An alias is dropped only when both model and text match; an unchanged length then means
        // that nothing matched.
        const rest = state.modelAliases.filter(other => other.modelId !== modelId || other.alias !== alias)
        if (rest.length === state.modelAliases.length) {
          throw refusal(404, 'MODEL_ALIAS_NOT_FOUND', '别名不存在')
        }
        state.modelAliases = rest
      }),
  } satisfies Partial<QichuanApi['admin']>
}
