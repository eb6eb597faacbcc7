export const comicStyles = [
  { style_key: 'korean_webtoon', name: '韩式条漫' },
  { style_key: 'japanese_manga', name: '日式黑白' },
  { style_key: 'ink_wash', name: '国风水墨' },
  { style_key: 'soft_watercolor', name: '治愈水彩' },
  { style_key: 'bold_comic', name: '美式厚涂' },
]
