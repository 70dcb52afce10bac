/** Text keys: what is picked is written into the form in the language of the interface. */
export const TEXT_TO_VIDEO_IDEAS = [
  '晨雾中的青石板老街，镜头缓缓推近，檐角滴水，带环境音',
  '雪夜路灯下的猫踩过新雪，留下一串脚印，慢镜头特写',
  '航拍梯田日出，金色光线扫过山脊，云海缓缓翻涌',
  '咖啡杯口热气升腾，窗外霓虹虚化闪烁，浅景深',
  '一位舞者在空旷天台旋转，裙摆展开，夕阳逆光成剪影',
  '新鲜草莓落入气泡水，慢镜头，气泡翻涌上升',
  '雨后城市夜景延时，车流光轨穿过十字路口',
  '竹林里光斑摇曳，一只熊猫幼崽打了个滚',
  '产品特写：手表悬浮旋转展示，金属反光流动，纯色背景',
] as const

export const IMAGE_TO_VIDEO_IDEAS = [
  '画面中的主体轻轻转头微笑，头发被微风吹起',
  '镜头围绕主体缓慢环绕半圈，背景渐渐虚化',
  '云层开始流动，光线渐渐染成日落的金色',
  '镜头从全景缓缓推近到特写',
  '水面泛起涟漪，倒影轻轻晃动',
  '主体保持不动，四周飘起细小的雪花',
] as const

const SHOWN_IDEAS = 3

/** The ideas of a batch; after the last one they begin anew. */
export const ideasOfBatch = (ideas: readonly string[], batch: number): string[] =>
  Array.from({ length: SHOWN_IDEAS }, (_, index) => ideas[(batch * SHOWN_IDEAS + index) % ideas.length] ?? '')
