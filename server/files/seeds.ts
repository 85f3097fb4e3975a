/** Files that records refer to from the start. Their contents are made up when somebody asks for them. */
export const sampleFiles = [
  { id: '1700000000000000011', fileName: '三号车间布局.png' },
  { id: '1700000000000000028', fileName: '自动装箱线报价单.pdf' },
  { id: '1700000000000000035', fileName: '设备参数表.csv' },
  { id: '1700000000000000042', fileName: '安装说明.txt' },
  { id: '1700000000000000059', fileName: '通话录音.wav' },
  { id: '1700000000000000066', fileName: '一条装箱线怎么工作.mp4' },
  { id: '1700000000000000073', fileName: '创始人的话.wav' },
  { id: '1700000000000000080', fileName: '五大产品线.pdf' },
  { id: '1700000000000000097', fileName: '进车间的规矩.txt' },
]
