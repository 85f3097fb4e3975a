/** What the company has written down for its staff. */
export interface ArticleSeed {
  title: string
  content: string
  /** By the place in their base; the article belongs below that one. */
  below?: number
  /** Only its writer may read it, until somebody grants more. */
  isPrivate?: true
  hasFiles?: true
}

export const baseSeeds: {
  name: string
  content: string
  notice: string
  isOpen: boolean
  isPersonal?: true
  articles: ArticleSeed[]
}[] = [
  {
    name: '销售手册',
    content: '从第一次拜访到签约的全部做法。',
    notice: '新版报价流程自本月起执行，请大家对照更新。',
    isOpen: true,
    articles: [
      {
        title: '客户拜访流程',
        hasFiles: true,
        content: `# 拜访前

先看三件事：**行业**、**产线节拍**、历史跟进。

::: hljs-center

准备充分，一次讲透

:::

# 拜访中

## 需求确认

| 问题 | 为什么问 |
| --- | --- |
| 每分钟多少箱？ | 节拍 < 12 时单机即可 |
| 箱子多重？ | 决定抓手 |

## 流程

\`\`\`mermaid
flowchart TD
  A[现场参观] --> B{节拍够吗}
  B -->|是| C[单机方案]
  B -->|否| D[双机方案]
\`\`\`

# 拜访后

当天写跟进，三天内给方案。更多见 [公司网站](https://www.example.com)。`,
      },
      { title: '需求确认清单', below: 0, content: '- 节拍\n- 重量\n- 箱型\n- 场地' },
      { title: '报价与折扣规则', content: '# 折扣\n\n九折以内由主管批准，九折以下由总经理批准。' },
      { title: '大客户底价', isPrivate: true, content: '仅限主管查看。' },
    ],
  },
  {
    name: '产品知识',
    content: '码垛、输送、视觉三条产品线。',
    notice: '',
    isOpen: false,
    articles: [
      { title: '码垛工作站', content: '# 组成\n\n机器人、抓手、输送线。\n\n```js\nconst boxes = 12\n```' },
    ],
  },
  {
    name: '我的笔记',
    content: '',
    notice: '',
    isOpen: false,
    isPersonal: true,
    articles: [{ title: '常见异议', content: '价格、交期、售后。' }],
  },
]
