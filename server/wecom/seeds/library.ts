/** What the company has at hand for chats: materials in folders, prepared replies, planned messages. */

interface FolderSeed {
  name: string
  /** 1: links to previews; 2: sent as they are. */
  sourceType: 1 | 2
  materials: { type: string; title: string; file?: string; [member: string]: unknown }[]
}

export const folderSeeds: FolderSeed[] = [
  {
    name: '产品资料',
    sourceType: 1,
    materials: [
      {
        type: 'text',
        title: '码垛工作站选型指南',
        description: '三分钟看懂选型',
        content: '<h3>选型三步</h3><p>看节拍、看重量、看箱型。节拍 &lt; 12 次/分时，一台即可。</p>',
      },
      {
        type: 'file',
        title: '输送线样本册.pdf',
        file: '输送线样本册.pdf',
        content: '<p>滚筒、皮带和链板输送线的尺寸、承重与选配，共 36 页。</p>',
      },
    ],
  },
  {
    name: '客户案例',
    sourceType: 1,
    materials: [
      {
        type: 'video',
        title: '苏州客户现场视频',
        file: '现场视频.mp4',
        content: '<p>两台码垛机器人在苏州客户的产线上，每分钟 18 箱。</p>',
      },
    ],
  },
  {
    name: '常用话术',
    sourceType: 2,
    materials: [
      { type: 'word_text', title: '节日问候', content: '您好，祝您节日快乐！近期如有设备需求，随时找我。' },
      {
        type: 'link',
        title: '公司介绍',
        url: 'https://www.example.com/about',
        description: '十五年专注自动化',
      },
      {
        type: 'applet',
        title: '在线选型小程序',
        appid: 'wx00000000000000a1',
        url: 'pages/select/index',
      },
    ],
  },
  {
    name: '报价模板',
    sourceType: 2,
    materials: [{ type: 'file', title: '标准报价单.xlsx', file: '标准报价单.xlsx' }],
  },
]

export const scriptSeeds: { title: string; scripts: { title: string; answers: string[] }[] }[] = [
  {
    title: '初次接触',
    scripts: [
      { title: '自我介绍', answers: ['您好，我是负责华东区的工程顾问，很高兴认识您。'] },
      {
        title: '询问需求',
        answers: ['请问目前产线的节拍是多少？', '方便发一张现场照片吗？我先帮您看看空间。'],
      },
    ],
  },
  {
    title: '价格异议',
    scripts: [
      {
        title: '觉得贵',
        answers: ['理解您的考虑。按每天省两个人工算，大约 14 个月回本。', '我们也可以先从半自动方案开始。'],
      },
    ],
  },
]

export const planSeeds: {
  content: string
  files: { type: string; title: string; [member: string]: string }[]
}[] = [
  {
    content: '您好，上次提到的方案我已更新，请查收附件。',
    files: [
      { type: 'file', title: '方案更新说明.pdf' },
      { type: 'link', title: '线上展厅', url: 'https://www.example.com/hall', description: '随时可看' },
    ],
  },
  { content: '本周五下午有一场线上公开课，欢迎参加。', files: [] },
]
