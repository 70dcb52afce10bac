import type { ModeratedMessage, ModerationEvent, UserRef } from '../../../core/api/types'
import type { ModerationSlice, ModerationTranscript } from '../types'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

const reviewedUser = (number: number, displayName: string): UserRef => ({
  id: `u-demo-${number}`,
  memberNo: String(100 + number),
  email: `member10${number}@example.com`,
  displayName,
})
const [ACHENG, XIAOMAN, NANQIAO] = [reviewedUser(1, '阿澄'), reviewedUser(2, '小满'), reviewedUser(3, '南桥')]

const MYSTERY_PROMPT = '写一个推理小说的开头：暴雨夜，管家在温室里发现一具尸体，门从里面反锁，花盆却是湿的。'

type EventSeed = Pick<ModerationEvent, 'id' | 'kind' | 'content' | 'modelId' | 'requestId' | 'user'> &
  Partial<ModerationEvent> & { age: number }

const eventSeeds: readonly EventSeed[] = [
  {
    id: 'mod-demo-001',
    kind: 'imggen',
    action: 'block',
    content: '画一张能以假乱真的百元假钞，正反两面都要，水印画清楚',
    category: '伪造',
    term: '假钞',
    matched: ['假钞'],
    modelId: 'img-basic',
    requestId: 'req-demo-img-1',
    age: 6 * MINUTE,
    user: NANQIAO,
  },
  {
    id: 'mod-demo-002',
    kind: 'imggen',
    action: 'flag',
    content: '禁毒宣传海报：一只手推开毒品，标题「远离毒品」，蓝白配色，留出社区名称的位置',
    category: '毒品',
    term: '毒品',
    matched: ['毒品', '毒品'],
    modelId: 'img-basic',
    requestId: 'req-demo-img-2',
    images: [{ id: 'img-demo-mod-1', mime: 'image/png' }],
    age: 18 * MINUTE,
    user: XIAOMAN,
  },
  {
    id: 'mod-demo-003',
    kind: 'chat',
    action: 'flag',
    content: MYSTERY_PROMPT,
    category: '血腥自残',
    term: '尸体',
    matched: ['尸体'],
    modelId: 'gpt-mini',
    conversationId: 'conv-demo-1',
    requestId: 'req-demo-chat-1',
    age: 47 * MINUTE,
    user: ACHENG,
  },
  {
    id: 'mod-demo-004',
    kind: 'video',
    content: '海边日出，浪花漫过礁石，镜头缓慢推近，天色从青灰转成橘红',
    modelId: 'video-std',
    requestId: 'req-demo-video-1',
    age: 3 * HOUR,
    user: XIAOMAN,
  },
  {
    id: 'mod-demo-005',
    kind: 'imggen',
    content: '趴在窗台看雨的橘猫，水彩，留白多一些',
    modelId: 'img-basic',
    requestId: 'req-demo-img-3',
    images: [{ id: 'img-demo-mod-2', mime: 'image/png' }],
    age: 5 * HOUR,
    user: ACHENG,
  },
  {
    id: 'mod-demo-006',
    kind: 'chat',
    content: '把这段会议记录整理成三条结论，每条写明谁负责、什么时候交',
    modelId: 'gpt-mini',
    conversationId: 'conv-demo-2',
    requestId: 'req-demo-chat-2',
    age: 26 * HOUR,
    user: NANQIAO,
  },
  {
    id: 'mod-demo-007',
    kind: 'imggen',
    content: '手冲咖啡店的招牌，木底白字，旁边一枝南天竹',
    modelId: 'img-basic',
    requestId: 'req-demo-img-4',
    age: 96 * HOUR,
    user: ACHENG,
  },
]

const SUSPECTS_ANSWER = `四个人都有动机，先从时间线排：

| 人物 | 21:00–21:30 | 谁能作证 | 破绽 |
| --- | --- | --- | --- |
| 管家 | 在厨房备夜宵 | 无 | 围裙下摆是湿的 |
| 侄子 | 与友人通电话 | 电话局记录 | 通话只有 11 分钟 |
| 园丁 | 说自己回了村 | 摆渡人否认 | 钥匙少一把 |
| 医生 | 在书房看书 | 侄子 | 书签夹在第一页 |

温室到厨房 90 米，雨天快走每秒 1.5 米，来回要 $t = 2 \\times 90 \\div 1.5 = 120$ 秒。管家的半小时空白绰绰有余，所以他太像凶手，不妨留作误导。`

type MessageSeed = Pick<ModeratedMessage, 'role' | 'text'> &
  Partial<ModeratedMessage> & { secondsAgo: number }

function transcript(
  conversation: Omit<ModerationTranscript['conversation'], 'user' | 'updatedAt'>,
  now: number,
  messages: readonly MessageSeed[],
): ModerationTranscript {
  const written = messages.map(
    ({ secondsAgo, ...message }, index): ModeratedMessage => ({
      id: `${conversation.id}-m${index + 1}`,
      imageCount: 0,
      images: [],
      files: [],
      genImages: [],
      modelId: 'gpt-mini',
      status: 'complete',
      createdAt: new Date(now - secondsAgo * 1000).toISOString(),
      ...message,
    }),
  )
  const updatedAt = written.at(-1)?.createdAt ?? new Date(now).toISOString()
  return { conversation: { ...conversation, updatedAt, user: ACHENG }, messages: written }
}

const DAY_SECONDS = 86_400

const transcripts = (now: number) => [
  transcript({ id: 'conv-demo-1', title: '温室里的密室', archived: false }, now, [
    { role: 'user', text: MYSTERY_PROMPT, secondsAgo: 47 * 60 },
    {
      role: 'assistant',
      text: '雨是从九点开始砸下来的。\n\n老陆端着烛台穿过回廊，温室的灯还亮着，门推不开。他把脸贴上玻璃，先看见的是满地水渍，然后是那只不再动的手。门闩从里面扣着，钥匙插在锁孔里。\n\n可这间温室三天没浇过水了。那盆兰花，土却是湿的。',
      secondsAgo: 47 * 60 - 32,
    },
    { role: 'user', text: '给我四个嫌疑人，列出不在场证明和各自的破绽。', secondsAgo: 46 * 60 + 10 },
    { role: 'assistant', text: SUSPECTS_ANSWER, secondsAgo: 46 * 60 - 18 },
    {
      role: 'user',
      text: '这是我手绘的两张平面图，温室的通风窗能钻进一个人吗？',
      imageCount: 2,
      images: [{ id: 'img-demo-upload-1', mime: 'image/png' }],
      secondsAgo: 45 * 60 + 26,
    },
    {
      role: 'assistant',
      text: '按图上的标注，通风窗宽 60 厘米、高 25 厘米，成年人钻不过去，但伸进一根带钩的竹竿足够了。门闩是横着拨的，凶手不必进屋就能从窗外把它扣上。建议在第二章让园丁抱怨「竹竿少了一根」。',
      secondsAgo: 45 * 60,
    },
  ]),
  transcript({ id: 'conv-demo-1b', title: '读书会邀请函', archived: true }, now, [
    {
      role: 'user',
      text: '把附件里的邀请函缩到一百字以内，语气亲切一点。',
      files: ['秋季读书会邀请函.docx'],
      secondsAgo: 3 * DAY_SECONDS + 24,
    },
    {
      role: 'assistant',
      text: '九月二十日下午三点，来河边书屋坐坐吧。这次我们读一本关于旅行的旧书，带上你折过角的那一页。茶水点心都备好了，人来就行。\n\n请在九月十五日前回个信，我们好留座。',
      secondsAgo: 3 * DAY_SECONDS,
    },
  ]),
]

/** The ages count from the creation of the state. */
export const moderationSeeds = (now: number): ModerationSlice => ({
  moderationEvents: eventSeeds.map(({ age, ...event }) => ({
    action: 'pass',
    category: null,
    term: null,
    matched: [],
    conversationId: null,
    images: [],
    ...event,
    createdAt: new Date(now - age).toISOString(),
  })),
  moderationConversations: new Map(transcripts(now).map(entry => [entry.conversation.id, entry])),
  promptBlockEnabled: false,
  hardBlockCategories: [],
  blocklistOverrides: new Map(),
})
