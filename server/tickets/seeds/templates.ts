const colours = ['#2c68ff', '#10c6b3', '#ffae00', '#8f63d1', '#f25847']

const templateType = (number: number, name: string, templates: string) => {
  const id = `17000000000000011${number}0`
  return {
    id,
    name,
    ticketTemplateVoList: templates.split(' ').map((template, index) => ({
      id: `17000000000000011${number}${index + 1}`,
      name: template,
      templateTypeId: id,
      color: colours[(number + index) % colours.length],
    })),
  }
}

export const ticketTemplateTypes = [
  templateType(1, '售后服务', '设备报修 备件更换 定期保养'),
  templateType(2, '安装调试', '进场安装 联机调试'),
  templateType(3, '培训咨询', '操作培训 工艺咨询'),
]
