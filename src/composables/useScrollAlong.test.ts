import { expect, it } from 'vitest'
import { ref } from 'vue'
import { useScrollAlong } from './useScrollAlong'

/** A list on the screen: like in a browser, it cannot be scrolled beyond its end. */
class List {
  clientHeight = 100
  private top = 0
  constructor(public scrollHeight: number) {}
  get scrollTop() {
    return Math.min(this.top, this.scrollHeight - this.clientHeight)
  }
  set scrollTop(top) {
    this.top = top
    this.top = this.scrollTop
  }
}

it('a chat goes on scrolling along after it has become shorter, but not after the user has scrolled up', () => {
  const list = new List(500)
  const { keepAtEnd, updateIsAtEnd } = useScrollAlong(ref(list as unknown as HTMLElement))
  const growTo = (height: number) => {
    list.scrollHeight = height
    keepAtEnd()
  }
  keepAtEnd()
  updateIsAtEnd()
  // The first words of a reply replace the dots of the waiting message. More words arrive before the browser reports
  // that the list has moved.
  growTo(460)
  list.scrollHeight = 480
  updateIsAtEnd()
  growTo(600)
  expect(list.scrollTop).toBe(500)

  list.scrollTop -= 3
  updateIsAtEnd()
  growTo(700)
  expect(list.scrollTop).toBe(497)
})
