/** Text keys: what is picked is written into the form in the language of the interface. */
export const EXAMPLE_STORIES = [
  '夜市学徒阿禾第一次独自看摊，锅烧糊了，只剩一碗馄饨。最后一位客人尝了一口，竟是教她手艺的师傅。',
  '面馆门口的橘猫每晚等收工，老板总留一条小鱼。下雪那天猫没来，他打着灯去找，找到了三只小猫。',
  '末班公交上，小学生小满睡过了站。司机老周开到终点才发现她，掉头亮着灯送她回家，收到一颗糖。',
] as const
