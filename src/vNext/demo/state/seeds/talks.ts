/*
 * Supplies the chat history the demo starts with, along with its fixed reply text. Conversations
 * and messages are separate lists joined by the conversation ids declared first; question and
 * answer build the two kinds of message. talkSeeds then groups the flat message list into a map by
 * conversation. Two of the four conversations have messages, the others just a list entry.
 */
import type { ChatMessage, Conversation } from '../../../core/api/types'
import { PLAIN_CONVERSATION } from '../../shared/constants'
import type { TalksSlice } from '../types'
import { FLOW_CHART_ANSWER, FORCE_DIAGRAM_ANSWER } from './drawnAnswers'
import { demoAnswerUsage } from './money'

const FAMILY_TRIP = '8f14c0a6-2d7b-4e35-9a81-b60f5ce2d793'
const FORCE_DIAGRAM = '35b9e7d2-c806-4f1a-8e4d-17a2f0c96b58'
const LAUNCH_MAIL = 'd06a5f83-91ce-47b4-a3f2-8c4be71d20f6'
const WEEKEND_MENU = '72e1fb4c-5a09-4d68-b7c5-e3980d6af142'

/** What the demo answers to a question without attachments. */
export const DEMO_REPLY_TEXT = `如果只有一天，我会把它留给一座临水的老城，**上午先走路**。八点前到，石板路还空着，沿河从下游往上游走，看见哪家早点铺冒热气就坐下来。要进园子或博物馆，也趁这时候：人少，光线斜，半小时能看完平时一小时的内容。

**下午只安排一件事**。坐船、学一门手艺，或者找间临窗的茶馆待着，三选一就够。两个景点之间超过四十分钟车程，就放弃远的那个；省下来的时间，通常会变成这一天里最记得住的部分。

**傍晚回到水边**，等灯亮起来再吃饭。返程票订在八点半以后，最后一小时就不用看表。出门带三样东西：一双走惯了的鞋、一件薄外套、一个充电宝。告诉我城市、人数和预算，我把它排成带车次和花费的行程。

当前为演示模式，这是一段固定的示例回答；接入正式服务后，这里会回答你的问题。`

const TRIP_ANSWER = `五天带孩子，建议只住两个地方：札幌三晚，登别一晚，少搬行李。

第 1 天，抵达。新千岁机场乘 JR 到札幌约 40 分钟。下午只去大通公园跑一跑，晚饭吃汤咖喱，早点睡。

第 2 天，小樽。JR 约 40 分钟。上午沿运河散步，下午去八音盒店，让孩子自己挑一支曲子，傍晚回札幌。

第 3 天，旭山动物园。特急到旭川约 1 小时 25 分，再换公交约 40 分钟。入园先看当天的喂食时间表，企鹅馆和海豹馆各留半小时。

第 4 天，登别温泉。睡到自然醒，特急约 1 小时 15 分。下午走地狱谷的木栈道，来回 30 分钟，推车也好走。旅馆选有家庭浴池的。

第 5 天，返程。上午再泡一次温泉，中午出发，约 1 小时到机场，留足两个半小时。

三口之家不含机票，大约 1.2 万到 1.6 万元，住宿占一半。动物园有换季休园的日子，订票前先查一下开园日历。`

/**
 * Titles, previews and times are written by hand, not derived from demoMessages. For the two
 * conversations with messages, updatedAt equals the time of the last message, so adjust it when
 * adding one. The array is not sorted by updatedAt: the entry from 08:42 stands before the one
 * from 09:24.
 */
export const demoConversations: readonly Conversation[] = [
  {
    ...PLAIN_CONVERSATION,
    id: FAMILY_TRIP,
    title: '北海道五日亲子行程',
    model: 'gpt-5.6-turbo',
    lastMessagePreview: '第 3 天要是下雨，动物园换成室内的怎么排…',
    createdAt: '2026-07-13T08:20:00+08:00',
    updatedAt: '2026-07-13T08:42:00+08:00',
  },
  {
    ...PLAIN_CONVERSATION,
    id: FORCE_DIAGRAM,
    title: '斜面受力分析图',
    model: 'gpt-5.6-turbo',
    lastMessagePreview: '解题步骤画成了流程图，卡住时先看正交分解那一步…',
    createdAt: '2026-07-13T09:20:00+08:00',
    updatedAt: '2026-07-13T09:24:00+08:00',
  },
  {
    ...PLAIN_CONVERSATION,
    id: LAUNCH_MAIL,
    title: '产品发布邮件润色',
    model: 'claude-sonnet-latest',
    lastMessagePreview: '第一段先说用户能得到什么，再说我们做了什么…',
    createdAt: '2026-07-12T21:40:00+08:00',
    updatedAt: '2026-07-12T21:58:00+08:00',
  },
  {
    ...PLAIN_CONVERSATION,
    id: WEEKEND_MENU,
    title: '周末菜谱灵感',
    model: 'gemini-pro-latest',
    lastMessagePreview: '冰箱里的番茄和牛腩正好炖一锅，再拌个黄瓜解腻…',
    createdAt: '2026-07-10T19:02:00+08:00',
    updatedAt: '2026-07-10T19:15:00+08:00',
  },
]

/**
 * model, requestId and usage are null because they describe a generated answer, which a user's
 * message is not.
 */
const question = (conversationId: string, id: string, createdAt: string, content: string): ChatMessage => ({
  id,
  conversationId,
  role: 'user',
  content,
  status: 'completed',
  model: null,
  requestId: null,
  usage: null,
  createdAt,
})

/**
 * The model is fixed here and matches both conversations that contain answers; an answer in a
 * conversation with another model would need it as a parameter. All answers share one usage
 * object, so their token figures are identical.
 */
const answer = (
  conversationId: string,
  id: string,
  createdAt: string,
  requestId: string,
  content: string,
): ChatMessage => ({
  id,
  conversationId,
  role: 'assistant',
  content,
  status: 'completed',
  model: 'gpt-5.6-turbo',
  requestId,
  usage: demoAnswerUsage,
  createdAt,
})

/** Oldest first. */
export const demoMessages: readonly ChatMessage[] = [
  question(
    FAMILY_TRIP,
    'm-demo-001',
    '2026-07-13T08:20:00+08:00',
    '八月带五岁的孩子去北海道玩五天，两个大人，不想赶路，也不租车。帮我排个行程，顺便估一下花费。',
  ),
  answer(FAMILY_TRIP, 'm-demo-002', '2026-07-13T08:21:00+08:00', 'req_demo_001', TRIP_ANSWER),
  question(
    FAMILY_TRIP,
    'm-demo-003',
    '2026-07-13T08:42:00+08:00',
    '第 3 天要是下雨，动物园换成室内的怎么排？孩子下午两点要睡一觉。',
  ),
  question(
    FORCE_DIAGRAM,
    'm-demo-svg-001',
    '2026-07-13T09:20:00+08:00',
    '2 kg 的木块静止在 30° 的斜面上，能画一张受力图吗？顺便算出支持力和摩擦力，g 取 10。',
  ),
  answer(
    FORCE_DIAGRAM,
    'm-demo-svg-002',
    '2026-07-13T09:21:00+08:00',
    'req_demo_svg_001',
    FORCE_DIAGRAM_ANSWER,
  ),
  question(
    FORCE_DIAGRAM,
    'm-demo-svg-003',
    '2026-07-13T09:23:00+08:00',
    '把解这类题的步骤画成流程图，我想贴在错题本第一页。',
  ),
  answer(FORCE_DIAGRAM, 'm-demo-svg-004', '2026-07-13T09:24:00+08:00', 'req_demo_svg_002', FLOW_CHART_ANSWER),
]

/**
 * filter keeps the order of demoMessages, so each list stays oldest first, and it returns a new
 * array on every call. Only the ids listed here get a map entry: looking up the mail or menu
 * conversation yields undefined, not an empty array. If you add messages to another conversation,
 * add its id here too, or they will be left out of the state.
 */
export const talkSeeds = (): TalksSlice => ({
  conversations: [...demoConversations],
  messages: new Map(
    [FAMILY_TRIP, FORCE_DIAGRAM].map(id => [
      id,
      demoMessages.filter(message => message.conversationId === id),
    ]),
  ),
  chatSeq: 0,
})
