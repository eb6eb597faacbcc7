/** The tabs of the emoji panel. Each line contains the icon of a tab, its name, and its emojis. */
export const emojiGroups = `
  😊 常用 😀 😃 😄 😁 😆 😅 😂 🤣 😊 😇 🙂 🙃 😉 😌 😍 🥰 😘 😗 😙 😚
  😋 笑脸 😋 😛 😝 😜 🤪 🤨 🧐 🤓 😎 🥸 🤩 🥳 😏 😒 😞 😔 😟 😕 🙁 ☹️
  😢 情感 😣 😖 😫 😩 🥺 😢 😭 😤 😠 😡 🤬 🤯 😳 🥵 🥶 😱 😨 😰 😥 😓
  🤗 动作 🤗 🤔 🤭 🤫 🤥 😶 😐 😑 😬 🙄 😯 😦 😧 😮 😲 🥱 😴 🤤 😪 😵
  🐱 动物 😺 😸 😹 😻 😼 😽 🙀 😿 😾 🐱 🐶 🐭 🐹 🐰 🦊 🐻 🐼 🐨 🐯 🦁
  👍 手势 👍 👎 👏 🙌 👐 🤲 🤝 🤜 🤛 ✊ 👊 🖐️ ✋ 🤚 👋 🤏 ✌️ 🤞 🤟 🤘
  ❤️ 爱心 💔 ❤️ 🧡 💛 💚 💙 💜 🖤 🤍 🤎 💕 💞 💓 💗 💖 💘 💝 💟 ❣️ 💌
  ❗ 符号 ❗ ❕ ❓ ❔ ‼️ ⁉️ ✅ ❌ ⭕ 🚫 💯 💢 ♨️ 🔞 📵 🚭 ✔️ ❎ ➕ ➖`
  .trim()
  .split('\n')
  .map((line) => {
    const [icon, name, ...emojis] = line.trim().split(' ')
    return { icon, name, emojis }
  })
