/*
 * Runs random Markdown through the incremental answer reader and through one whole parse, and
 * collects the texts where the two HTML trees differ. Each text grows by a few characters at a
 * time, as a streamed answer does.
 */
import { it, expect } from 'vitest'
import { createAnswerReader } from '/work/main/src/vNext/chat/markdown/answer'
import { toHtmlTree } from '/work/main/src/vNext/chat/markdown/toHtmlTree'
import { parseMarkdown } from '/work/main/src/vNext/chat/markdown/syntax'
const L = ['- a','* b','1. c','2. d','  e','    f','      g','> q','> - r','>','','','','','para','para *em* [x] [^n]','===','---','***','-','```','```js','~~~','$$','$$ x','$x$ $$y$$','| a | b |','|--|--|','| 1 |','<div>','</div>','<!--','-->','<b>','# H','#','[x]: /u','"t','t"','[x]: /v "z"','[^n]: note','[^n]: n2','    more','\t- tab','- [ ] t','+','<script>','</script>','[x','y]: /k','  - nest','   1. deep','text  ', '> [x]: /w','- [^n]: inlist','[^m]', '[^m]: [x] [^n]','a | b','-|-']
/**
 * Positions are left out, since nodes read block by block need not carry the same offsets.
 */
const plain = (t:any) => JSON.stringify(t, (k,v)=>k==='position'?undefined:v)
const html=(b:any)=>b.flatMap((x:any)=>toHtmlTree(x).children)
const whole=(text:string)=>{const nodes=parseMarkdown(text);const b={start:0,source:text,nodes,links:[],notesBefore:[]} as any;return [...toHtmlTree({...b,kind:'text'}).children,...toHtmlTree({...b,kind:'footnotes'}).children]}
it('fuzz',()=>{
  // The same SEED gives the same order of texts; the time limit decides how many of them are
  // reached.
  let s=Number(process.env.SEED??1); const r=(n:number)=>{s=(s*1103515245+12345)&0x7fffffff; return (s>>8)%n}
  const fails:string[]=[]; let n=0
  const end=Date.now()+Number(process.env.MS??60000)
  while(Date.now()<end && fails.length<6){
    n++
    // FEW draws 2 to 6 kinds of line and repeats them over 3 to 26 lines, so the same constructs
    // meet more often.
    const K=process.env.FEW?Array.from({length:2+r(5)},()=>L[r(L.length)]):L; const text=Array.from({length:3+r(process.env.FEW?24:14)},()=>K[r(K.length)]).join('\n')+'\n'
    const read=createAnswerReader()
    let cut=0
    // Steps of 1 to 6 characters also cut inside a line or a fence.
    while(cut<text.length){cut=Math.min(text.length,cut+1+r(6)); const t=text.slice(0,cut)
      const a=plain(html(read(t))), b=plain(whole(t))
      if(a!==b){fails.push(JSON.stringify(t)+'\n A '+a+'\n B '+b);break}}
  }
  console.log(n,'texts', fails.length,'fails'); console.log(fails.sort((a,b)=>a.length-b.length).slice(0,4).join('\n\n'))
},100000)
