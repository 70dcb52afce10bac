import type { QichuanApi } from '../../core/api/QichuanApi'
import { isMissing, removalOf } from '../../shell/kit/data/lostAnswer'

/** Takes a picture or a video out of the cloud. */
export const removeWork = ({ images }: Pick<QichuanApi, 'images'>, id: string): Promise<void> =>
  removalOf(images.remove(id), () => isMissing(images.openContent(id).then(content => content.discard())))
