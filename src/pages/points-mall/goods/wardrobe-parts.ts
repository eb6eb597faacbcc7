const names: Record<string, string> = {
  clothing_set: '套装',
  clothing_top: '上衣',
  clothing_bottom: '下装',
  clothing_shoe: '鞋子',
  hair: '发型',
  face_decoration: '面饰',
  accessories: '配饰',
  full_face_makeup: '全脸特效',
  eyebrow_makeup: '眉形',
  eye_makeup: '眼妆',
  cheek_makeup: '腮红',
  lip_makeup: '唇妆',
  hand_accessory: '手部装饰',
  expression: '表情',
  portrait_background: '立绘背景',
  clothing: '服装',
  makeup: '面部妆造',
}

export const partName = (code = '') => (Object.hasOwn(names, code) ? names[code] : code)
