const quote = (name: string) => `"${name.replace(/["\r\n]/g, encodeURIComponent)}"`

/** As browsers write it. Some versions of WebKit cannot hand out what they write themselves once it holds a file. */
export function writeMultipart(form: FormData): Blob {
  // The type names the boundary, and a Blob keeps its type in small letters.
  const boundary = `form-${Date.now()}-${Math.random().toString(36).slice(2)}`
  const parts = [...form].flatMap(([name, value]) => {
    const head = `--${boundary}\r\nContent-Disposition: form-data; name=${quote(name)}`
    if (typeof value === 'string') return [head, '\r\n\r\n', value.replace(/\r\n?|\n/g, '\r\n'), '\r\n']
    const type = value.type || 'application/octet-stream'
    return [head, `; filename=${quote(value.name)}\r\nContent-Type: ${type}\r\n\r\n`, value, '\r\n']
  })
  return new Blob([...parts, `--${boundary}--\r\n`], { type: `multipart/form-data; boundary=${boundary}` })
}
