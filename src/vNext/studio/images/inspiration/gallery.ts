import type { ImageSize } from '../imageSizes'

export interface InspirationItem {
  readonly id: string
  readonly title: string
  readonly prompt: string
  /** Absent where the picture to edit decides. */
  readonly size?: ImageSize
  /** The name of the picture that the example edits. */
  readonly editBase?: string
}

export interface InspirationCategory {
  readonly id: string
  readonly label: string
  readonly items: readonly InspirationItem[]
}

/** Each item's picture is named after its id. */
export const INSPIRATION_GALLERY = [
  {
    id: 'avatar',
    label: '头像',
    items: [
      {
        id: 'avatar-neon',
        title: '赛博霓虹',
        size: '1024x1024',
        prompt: '赛博朋克人物侧脸头像,霓虹轮廓光,紫红与青蓝对撞,雨夜街灯虚化背景,冷峻神秘',
      },
      {
        id: 'avatar-oilcat',
        title: '油画宠物',
        size: '1024x1024',
        prompt: '橘猫的古典油画肖像,穿白色蕾丝领与绒袍,伦勃朗式侧光,深褐色背景,庄重里带点滑稽',
      },
      {
        id: 'avatar-line',
        title: '极简线条',
        size: '1024x1024',
        prompt: '一笔画成的女子侧脸,极简黑色细线,米白纸面,一点朱红点缀,留白安静,适合做头像',
      },
      {
        id: 'avatar-3d',
        title: '3D 卡通',
        size: '1024x1024',
        prompt: '戴耳机的卡通男孩头像,3D 黏土质感,圆润大眼,柔和棚拍光,明黄色纯色背景,开朗',
      },
    ],
  },
  {
    id: 'photo',
    label: '写真',
    items: [
      {
        id: 'photo-film',
        title: '胶片街拍',
        size: '768x1024',
        prompt: '街头女生半身照,35mm 胶片颗粒,傍晚逆光,暖橙色漏光,老街招牌虚化,自然不摆拍',
      },
      {
        id: 'photo-id',
        title: '证件照',
        size: '768x1024',
        prompt: '标准证件照,深色西装白衬衫,均匀柔光,纯蓝色背景,表情自然端正,只取肩部以上',
      },
      {
        id: 'photo-hanfu',
        title: '古风工笔',
        size: '768x1024',
        prompt: '古装女子工笔画像,细线勾勒淡彩晕染,发髻簪花手执团扇,绢本底色,温婉清雅',
      },
      {
        id: 'photo-hk',
        title: '复古港风',
        size: '768x1024',
        prompt: '九十年代港片剧照,红唇卷发女子,夜晚霓虹招牌,浓郁红绿色调,轻微柔焦,有故事感',
      },
    ],
  },
  {
    id: 'shop',
    label: '电商',
    items: [
      {
        id: 'shop-white',
        title: '白底主图',
        size: '1024x1024',
        prompt: '护肤品玻璃瓶电商主图,纯白背景,柔和顶光,瓶身通透,底部淡淡倒影,画面干净居中',
      },
      {
        id: 'shop-food',
        title: '美食特写',
        size: '1024x768',
        prompt: '红烧牛肉面特写,热气升腾,葱花与辣油发亮,暖色侧光,深色木桌,俯拍四十五度',
      },
      {
        id: 'shop-shoe',
        title: '悬浮鞋品',
        size: '1024x1024',
        prompt: '一只运动鞋悬浮空中,彩色颜料向四周飞溅,高速摄影定格,浅灰渐变背景,动感广告',
      },
      {
        id: 'shop-perfume',
        title: '香水大片',
        size: '1024x768',
        prompt: '香水瓶立在沙漠岩石上,落日逆光穿过玻璃,金橙色沙丘,长长的影子,高级广告大片',
      },
    ],
  },
  {
    id: 'poster',
    label: '海报',
    items: [
      {
        id: 'poster-sale',
        title: '促销海报',
        size: '768x1024',
        prompt: '红金配色促销海报,大标题「限时特惠」,礼盒与彩带飞舞,放射光芒背景,热闹醒目',
      },
      {
        id: 'poster-hire',
        title: '极简招聘',
        size: '768x1024',
        prompt: '极简招聘海报,大标题「一起做事」,大面积留白,一把空椅子,黑白加一抹亮黄,现代',
      },
      {
        id: 'poster-newyear',
        title: '节日贺卡',
        size: '768x1024',
        prompt: '新年贺卡,剪纸风格的灯笼与梅花,朱红底烫金线条,远处烟花,上方留白写祝福,喜庆',
      },
      {
        id: 'poster-music',
        title: '音乐节',
        size: '768x1024',
        prompt: '夏夜音乐节海报,舞台剪影与挥手人群,橙紫渐变天空,复古网点印刷质感,热烈奔放',
      },
    ],
  },
  {
    id: 'illu',
    label: '插画',
    items: [
      {
        id: 'illu-city',
        title: '扁平城市',
        size: '1024x768',
        prompt: '扁平风格城市天际线,几何楼群层层叠叠,清晨粉橙色天空,河面倒影,配色清爽,适合封面',
      },
      {
        id: 'illu-forest',
        title: '水彩森林',
        size: '1024x1024',
        prompt: '水彩森林里的小鹿,湿画法晕染,晨雾与透光的树叶,嫩绿浅黄色调,纸纹可见,童话感',
      },
      {
        id: 'illu-pixel',
        title: '像素游戏',
        size: '1024x768',
        prompt: '像素风深夜便利店,雨后路面倒映灯牌,十六位游戏画面,青蓝夜色配暖黄橱窗,安静治愈',
      },
      {
        id: 'illu-lowpoly',
        title: '低多边形',
        size: '1024x1024',
        prompt: '低多边形狐狸头像,三角面拼接,橙红到奶白的渐变,深青色背景,棱角分明,现代感',
      },
    ],
  },
  {
    id: 'scene',
    label: '风景壁纸',
    items: [
      {
        id: 'scene-coast',
        title: '日落海岸',
        size: '1024x768',
        prompt: '航拍日落时的海岸线,白色浪线蜿蜒,碧蓝海水与金色沙滩,暖光斜照,开阔宁静的壁纸',
      },
      {
        id: 'scene-galaxy',
        title: '雪山星空',
        size: '1024x768',
        prompt: '银河横跨雪山之巅,长曝光星空摄影,深蓝与紫色夜幕,山脊积雪微亮,壮阔静谧的壁纸',
      },
      {
        id: 'scene-ink',
        title: '水墨江南',
        size: '1024x768',
        prompt: '夜色下的江南水乡,水墨风,白墙黛瓦,窗里透出暖光,石桥倒影,河上一只乌篷船',
      },
      {
        id: 'scene-fluid',
        title: '抽象流体',
        size: '1024x768',
        prompt: '抽象流体壁纸,丝绸般的颜料流动,墨蓝与赭橙交织,柔和高光,细腻渐变,沉稳大气',
      },
    ],
  },
  {
    id: 'edit',
    label: '改图',
    items: [
      {
        id: 'edit-hat',
        title: '换顶帽子',
        prompt: '把帽子换成深蓝色圆顶礼帽,其他都保持不变',
        editBase: 'edit-hat-base',
      },
    ],
  },
] as const satisfies readonly InspirationCategory[]
