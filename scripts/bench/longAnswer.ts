/** An answer as models write them when asked for much. */
export function longAnswer(length: number): string {
  let text = ''
  for (let number = 1; text.length < length; number++) text += section(number)
  return text.slice(0, length)
}

const section = (number: number): string => `## ${number}. 海拔 ${number * 100} 米处的沸点

水在 **${number * 100} 米** 处不到 100 ℃ 就会沸腾：气压 $p_{${number}} = p_0 e^{-h/H}$ 随海拔下降，\
其中 $H \\approx 8.4\\,\\text{km}$。\`boil(${number})\` 给出同样的结果，参见[气压公式](https://example.com/${number})。

$$
T_{${number}} = \\frac{1730.63}{8.07131 - \\log_{10} p_{${number}}} - 233.426
$$

- 选细挂面，下锅前用温水泡 **${number + 4}** 分钟；
- 水开后下面，盖上锅盖留一条缝：
  1. 先煮 ${number + 7} 分钟；
  2. 再焖 2 分钟。

| 地点 | 海拔 | 沸点 | 煮多久 |
| --- | ---: | ---: | --- |
| 成都 | ${500 + number} m | 98.3 ℃ | 4 分钟 |
| 昆明 | ${1890 + number} m | 93.7 ℃ | 5 分半 |
| 拉萨 | ${3650 + number} m | $87.9$ ℃ | 8 分钟 |

\`\`\`python
from math import log10

def boiling_point_${number}(h: float) -> float:
    """海拔 h 米处水的沸点（℃）"""
    p = 760 * (1 - 2.25577e-5 * h) ** 5.25588
    return 1730.63 / (8.07131 - log10(p)) - 233.426

print(round(boiling_point_${number}(${number * 100}), 1))  # ${number}
\`\`\`

> 记住这一条就够：每升高三百米，沸点约降一度。

`
