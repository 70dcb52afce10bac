import { useI18n } from '../../core/i18n/LanguageProvider'
import { Banner, Button } from '../../shell/kit/ui'
import type { ImageWorks } from './useImageWorks'

/** How the pictures are getting on into the works library, where that is not as planned or not done yet. */
export function SaveNotices({ works }: { works: ImageWorks }) {
  const { t } = useI18n()
  const failed = works.imagesWithStatus('failed')
  return (
    <>
      {works.imagesWithStatus('saving').length > 0 && <Banner>{t('正在保存到本机作品库…')}</Banner>}
      {works.imagesWithStatus('paste').length > 0 && (
        <Banner tone="danger">
          {t('返回图片与底图无法安全对齐，未完成局部回贴；已保留模型原图，请检查后重新改图')}
        </Banner>
      )}
      {works.imagesWithStatus('unkept').length > 0 && (
        <Banner tone="danger">{t('本机作品库不可用（可能是隐私模式），请及时下载或同步图片')}</Banner>
      )}
      {failed.length > 0 && (
        <Banner
          tone="danger"
          action={
            <Button small variant="ghost" onClick={() => void works.save(failed)}>
              {t('重试保存')}
            </Button>
          }
        >
          {t('图片尚未存入本机作品库，请重试或下载文件')}
        </Banner>
      )}
    </>
  )
}
