/** Texts that stand in none of the areas. */
export const EN_EXTRA_TEXTS = {
  '{n}千字': '{n}k chars',
  '{label}：{value}': '{label}: {value}',
  '驳回理由：{note}': 'Rejection note: {note}',
  '≤{n} 字': '≤{n} chars',
  '≤5 万字': '≤50k chars',
  '文件较长，只读入了前 5 万字': 'The file is long, so only its first 50k characters were read',
  '文件较长，只读入了前 5 万字：{names}': 'Only the first 50k characters were read of {names}',
  女尊: 'Matriarchy',
  娱乐圈: 'Showbiz',
  校园: 'Campus',
  武侠: 'Wuxia',
  系统无限流: 'Endless trials',
  '赛博朋克人物侧脸头像,霓虹轮廓光,紫红与青蓝对撞,雨夜街灯虚化背景,冷峻神秘':
    'Cyberpunk portrait in profile, neon rim light, magenta against cyan, blurred street lamps on a rainy night, cool and mysterious',
  '橘猫的古典油画肖像,穿白色蕾丝领与绒袍,伦勃朗式侧光,深褐色背景,庄重里带点滑稽':
    'Classical oil portrait of a ginger cat, white lace collar and velvet robe, Rembrandt side light, dark brown background, solemn with a touch of comedy',
  '一笔画成的女子侧脸,极简黑色细线,米白纸面,一点朱红点缀,留白安静,适合做头像':
    'A woman’s profile drawn in one continuous line, thin black ink, off-white paper, one vermilion accent, calm empty space, made for an avatar',
  '戴耳机的卡通男孩头像,3D 黏土质感,圆润大眼,柔和棚拍光,明黄色纯色背景,开朗':
    'Cartoon boy with headphones, 3D clay look, big round eyes, soft studio light, plain bright yellow background, cheerful',
  '街头女生半身照,35mm 胶片颗粒,傍晚逆光,暖橙色漏光,老街招牌虚化,自然不摆拍':
    'Half-length street portrait of a young woman, 35mm film grain, late afternoon backlight, warm orange light leak, blurred signs of an old street, candid',
  '标准证件照,深色西装白衬衫,均匀柔光,纯蓝色背景,表情自然端正,只取肩部以上':
    'Standard ID photo, dark suit and white shirt, even soft light, plain blue background, natural composed expression, head and shoulders only',
  '古装女子工笔画像,细线勾勒淡彩晕染,发髻簪花手执团扇,绢本底色,温婉清雅':
    'Fine-line painting of a woman in traditional Chinese dress, delicate outlines with pale washes, flowers in her hair and a round fan, silk ground, gentle and elegant',
  '九十年代港片剧照,红唇卷发女子,夜晚霓虹招牌,浓郁红绿色调,轻微柔焦,有故事感':
    'Film still from 1990s Hong Kong cinema, woman with red lips and curls, neon signs at night, rich reds and greens, slight soft focus, full of story',
  '护肤品玻璃瓶电商主图,纯白背景,柔和顶光,瓶身通透,底部淡淡倒影,画面干净居中':
    'Product shot of a glass skincare bottle, pure white background, soft top light, translucent bottle, faint reflection below, clean and centered',
  '红烧牛肉面特写,热气升腾,葱花与辣油发亮,暖色侧光,深色木桌,俯拍四十五度':
    'Close-up of braised beef noodles, rising steam, glistening chilli oil and scallions, warm side light, dark wooden table, shot from 45 degrees above',
  '一只运动鞋悬浮空中,彩色颜料向四周飞溅,高速摄影定格,浅灰渐变背景,动感广告':
    'A single sneaker floating in the air, colorful paint splashing in all directions, frozen by high-speed photography, light gray gradient background, dynamic ad',
  '香水瓶立在沙漠岩石上,落日逆光穿过玻璃,金橙色沙丘,长长的影子,高级广告大片':
    'Perfume bottle on a desert rock, sunset shining through the glass, golden orange dunes, long shadows, premium ad photo',
  '红金配色促销海报,大标题「限时特惠」,礼盒与彩带飞舞,放射光芒背景,热闹醒目':
    'Red and gold sale poster, large headline “Limited-Time Offer”, flying gift boxes and ribbons, radiating light behind, lively and eye-catching',
  '极简招聘海报,大标题「一起做事」,大面积留白,一把空椅子,黑白加一抹亮黄,现代':
    'Minimal hiring poster, large headline “Come Work With Us”, plenty of empty space, one empty chair, black and white with a dash of bright yellow, modern',
  '新年贺卡,剪纸风格的灯笼与梅花,朱红底烫金线条,远处烟花,上方留白写祝福,喜庆':
    'New Year card, paper-cut lanterns and plum blossoms, vermilion ground with gold lines, distant fireworks, space for wishes at the top, festive',
  '夏夜音乐节海报,舞台剪影与挥手人群,橙紫渐变天空,复古网点印刷质感,热烈奔放':
    'Summer night music festival poster, stage silhouette and waving crowd, orange to purple sky, retro halftone print, wild and warm',
  '扁平风格城市天际线,几何楼群层层叠叠,清晨粉橙色天空,河面倒影,配色清爽,适合封面':
    'Flat-style city skyline, layers of geometric buildings, pink and orange morning sky, reflections in the river, fresh colors, fit for a cover',
  '水彩森林里的小鹿,湿画法晕染,晨雾与透光的树叶,嫩绿浅黄色调,纸纹可见,童话感':
    'A fawn in a watercolor forest, wet-on-wet washes, morning mist and light through the leaves, soft greens and yellows, visible paper texture, like a fairy tale',
  '像素风深夜便利店,雨后路面倒映灯牌,十六位游戏画面,青蓝夜色配暖黄橱窗,安静治愈':
    'Pixel art convenience store late at night, sign reflected on the wet street, 16-bit game screen, teal night with a warm yellow window, quiet and soothing',
  '低多边形狐狸头像,三角面拼接,橙红到奶白的渐变,深青色背景,棱角分明,现代感':
    'Low-poly fox head, faceted triangles, gradient from orange red to cream, deep teal background, sharp edges, modern',
  '航拍日落时的海岸线,白色浪线蜿蜒,碧蓝海水与金色沙滩,暖光斜照,开阔宁静的壁纸':
    'Aerial view of a coastline at sunset, winding white surf, turquoise water and golden sand, warm slanting light, wide and calm wallpaper',
  '银河横跨雪山之巅,长曝光星空摄影,深蓝与紫色夜幕,山脊积雪微亮,壮阔静谧的壁纸':
    'The Milky Way over snowy peaks, long-exposure astrophotography, deep blue and violet night, faintly lit snow on the ridges, grand and silent wallpaper',
  '夜色下的江南水乡,水墨风,白墙黛瓦,窗里透出暖光,石桥倒影,河上一只乌篷船':
    'Jiangnan water town at night, ink-wash style, white walls and dark tiles, warm light in the windows, reflection of a stone bridge, one small boat on the river',
  '抽象流体壁纸,丝绸般的颜料流动,墨蓝与赭橙交织,柔和高光,细腻渐变,沉稳大气':
    'Abstract fluid wallpaper, paint flowing like silk, ink blue interwoven with ochre, soft highlights, fine gradients, calm and grand',
  '把帽子换成深蓝色圆顶礼帽,其他都保持不变':
    'Replace the hat with a dark blue bowler hat, keep everything else unchanged',
  '《{title}》': '“{title}”',
  '{name}（{note}）': '{name} ({note})',
  '角色卡：': 'Characters: ',
  配音模型: 'Voice model',
  '放弃这份分镜？': 'Discard this storyboard?',
  '它已经付过费，还有镜头没拍；放弃后找不回来。':
    'You have paid for it, and some of its shots are not filmed yet. Once discarded, it is gone.',
  放弃分镜: 'Discard it',
  '通常不到一分钟；可以先离开，回来就能看到':
    'Usually under a minute. You can leave and find it here when you come back.',
  '夜市学徒阿禾第一次独自看摊，锅烧糊了，只剩一碗馄饨。最后一位客人尝了一口，竟是教她手艺的师傅。':
    'A-He, apprentice at a night market, minds the stall alone for the first time. The pot burns and one bowl of wontons is left. The last guest takes a sip: it is the master who taught her.',
  '面馆门口的橘猫每晚等收工，老板总留一条小鱼。下雪那天猫没来，他打着灯去找，找到了三只小猫。':
    'Every night a ginger cat waits outside the noodle shop, and the owner keeps a small fish for it. One snowy evening it does not come. He takes a lamp, goes looking, and finds three kittens.',
  '末班公交上，小学生小满睡过了站。司机老周开到终点才发现她，掉头亮着灯送她回家，收到一颗糖。':
    'On the last bus, little Xiaoman sleeps past her stop. Lao Zhou, the driver, finds her at the terminus, turns round with the lights on and takes her home. She pays him with a sweet.',
  输入: 'Input',
  输出: 'Output',
  '没弹出确认框？这台电脑可能还没装 CC Switch，装好后再点一次。':
    'No confirmation window? CC Switch may not be installed on this computer. Install it and try again.',
  仍要离开: 'Leave anyway',
  '正在提交，现在离开会看不到结果和回执。':
    'Your request is being sent. If you leave now, you won’t see the result or the receipt.',
  描述: 'Description',
  站内单位: 'site units',
  '刷新失败：{reason}': 'Refresh failed: {reason}',
  '刷新失败，以下为旧值：{reason}': 'Refresh failed; showing old values: {reason}',
  '例如 Bob 0.25；BotCF 1': 'e.g. Bob 0.25; BotCF 1',
  '例如 500000；仅在供应商确认后填写': 'e.g. 500000; only when the supplier has confirmed it',
  组内模型: 'Models in this group',
  '别名「{alias}」还没有添加：先点「添加」，或清空那一格再保存':
    'The alias “{alias}” hasn’t been added yet. Click “Add” or clear that box, then save.',
  生效时间还没填完整: 'Finish the start or end time, or clear it',
} as const satisfies Readonly<Record<string, string>>
