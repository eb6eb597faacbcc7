import { expect, test } from 'vitest'
import type { ApiReply } from '@/api/records/reply'
import { deleteOnce } from './delete-once'

const lost = () => Promise.reject(new Error('您的网络遇到问题，请刷新后重试'))
const says = (reply: ApiReply) => () => Promise.resolve(reply)
const refusal = { code: 404, msg: '角色不存在或已被删除' }
const [there, gone] = [[6, '7'], [6]].map((ids) => says({ code: 200, data: ids.map((id) => ({ id })) }))

test.each([
  ['the service agrees', says({ code: 200, msg: '已删除' }), lost, '已删除'],
  ['its yes is lost', lost, gone, '删除成功'],
  ['nothing has happened', lost, there, undefined],
  ['nobody knows', lost, lost, undefined],
  ['somebody else was quicker', says(refusal), gone, '删除成功'],
  ['it is refused', says({ code: 400, msg: '线路正在使用' }), there, '线路正在使用'],
  ['what is left is refused, too', says(refusal), says({ code: 500 }), refusal.msg],
])('a deletion is told as it went: %s', async (_, remove, load, told) => {
  expect((await deleteOnce(remove(), 7, load!))?.msg).toBe(told)
})
