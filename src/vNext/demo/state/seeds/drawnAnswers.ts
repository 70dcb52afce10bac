/** An answer with an inline drawing: forces to scale, 6 units for 1 N, so that they visibly cancel out. */
export const FORCE_DIAGRAM_ANSWER = `木块静止，三个力互相抵消。箭头长短按实际大小画：

\`\`\`svg
<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 460 300" role="img" aria-label="斜面上木块的受力图">
  <rect width="460" height="300" rx="14" fill="#FCFAF4"/>
  <path d="M36 270 L416 270 L416 51 Z" fill="#ECE6D8" stroke="#5F6D7A" stroke-width="2" stroke-linejoin="round"/>
  <path d="M96 270 A60 60 0 0 0 88 240" fill="none" stroke="#BC9A5C" stroke-width="2.5"/>
  <text x="106" y="260" font-size="16" fill="#735A2A">30°</text>
  <g transform="translate(235 155) rotate(-30)">
    <rect x="-40" y="-52" width="80" height="52" rx="5" fill="#C3C9CC" stroke="#3A4753" stroke-width="2"/>
  </g>
  <g stroke-width="3.5" stroke-linecap="round">
    <path d="M222 132 L222 242" stroke="#2F3B46"/>
    <path d="M222 132 L175 51" stroke="#355D7C"/>
    <path d="M222 132 L265 107" stroke="#A03C2B"/>
  </g>
  <path d="M222 252 L216 238 L228 238 Z" fill="#2F3B46"/>
  <path d="M170 42 L182 51 L172 57 Z" fill="#355D7C"/>
  <path d="M274 102 L265 114 L259 104 Z" fill="#A03C2B"/>
  <circle cx="222" cy="132" r="4.5" fill="#2F3B46"/>
  <g font-size="16">
    <text x="232" y="238" fill="#2F3B46">重力 G = 20 N</text>
    <text x="32" y="40" fill="#355D7C">支持力 N ≈ 17.3 N</text>
    <text x="238" y="78" fill="#A03C2B">摩擦力 f = 10 N</text>
  </g>
</svg>
\`\`\`

- **重力**竖直向下：$G = mg = 2 \\times 10 = 20\\ \\text{N}$
- **支持力**垂直斜面向上：$N = mg\\cos 30^\\circ \\approx 17.3\\ \\text{N}$
- **摩擦力**沿斜面向上，拦住下滑的趋势：$f = mg\\sin 30^\\circ = 10\\ \\text{N}$

静摩擦力由平衡条件求，不用 $f = \\mu N$。那个式子只在木块滑动时成立。`

/** An answer with a diagram and a table. */
export const FLOW_CHART_ANSWER = `\`\`\`mermaid
flowchart TD
  A[圈出研究对象] --> B["画受力图<br/>先重力后接触力"]
  B --> C["建坐标轴<br/>沿斜面与垂直斜面"]
  C --> D[把重力分到两轴]
  D --> E[逐轴列方程]
  E --> F[代入并检查单位]
\`\`\`

第五步的方程看物体在做什么：

| 状态 | 沿斜面 | 垂直斜面 |
| --- | --- | --- |
| 静止 | $f = mg\\sin\\theta$ | $N = mg\\cos\\theta$ |
| 匀速下滑 | $\\mu N = mg\\sin\\theta$ | $N = mg\\cos\\theta$ |
| 加速下滑 | $mg\\sin\\theta - \\mu N = ma$ | $N = mg\\cos\\theta$ |

卡住的时候，多半是重力分解错了：夹在重力和垂直斜面那条轴之间的角，正好等于斜面倾角。`
