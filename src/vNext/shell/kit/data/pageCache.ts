export {
  PAGE_CACHE_EVENT,
  PAGE_CACHE_MAX_BYTES,
  type PageCacheChange,
  type PageCacheEntry,
  readPageCache,
  writePageCache,
} from '../../../core/storage/caches'
