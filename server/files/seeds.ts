/** Files that records refer to from the start. Their contents are made up when somebody asks for them. */
export const sampleFiles = [
  { id: '1700000000000000011', fileName: '三号车间布局.png' },
  { id: '1700000000000000028', fileName: '自动装箱线报价单.pdf' },
  { id: '1700000000000000035', fileName: '设备参数表.csv' },
  { id: '1700000000000000042', fileName: '安装说明.txt' },
  { id: '1700000000000000059', fileName: '通话录音.wav' },
]
