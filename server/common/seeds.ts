/** What the business registry finds beside a word. */
export const places = ['杭州', '浙江', '宁波', '苏州', '上海', '嘉兴']
export const brands = ['科技', '机械', '食品', '电子', '实业', '供应链管理']
export const provinces = ['浙江', '浙江', '浙江', '江苏', '上海', '浙江']
