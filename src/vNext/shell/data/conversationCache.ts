export { clearBootCache, prepareItemsForCache, saveConversationCache } from '../../core/storage/caches'
