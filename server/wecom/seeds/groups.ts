/** Chats with several customers. One has no name yet. */
const projects = '装箱线 码垛站 视觉检测 输送线 贴标机 备件 培训 安装'.split(' ')
const places = '一期 二期 三号车间'.split(' ')

export const groupNames = [
  '',
  ...places.flatMap(place => projects.map(project => `${place}${project}沟通群`)),
]
