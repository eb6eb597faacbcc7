export interface Message {
  text: string
  success?: boolean
}
