/** The icon and the name of each group, and what is in it. */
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
