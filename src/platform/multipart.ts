const quote = (name: string) => `"${name.replace(/["\r\n]/g, encodeURIComponent)}"`

/**
 * Encodes a form as browsers do. Some versions of WebKit cannot return the encoded bytes themselves if the form
 * contains a file.
 */
export function encodeMultipart(form: FormData): Blob {
  // The boundary has no capital letters, because it is part of the Blob's type, which browsers convert to lower case.
  const boundary = `form-${Date.now()}-${Math.random().toString(36).slice(2)}`
  const parts = [...form].flatMap(([name, value]) => {
    const head = `--${boundary}\r\nContent-Disposition: form-data; name=${quote(name)}`
    if (typeof value === 'string') return [head, '\r\n\r\n', value.replace(/\r\n?|\n/g, '\r\n'), '\r\n']
    const type = value.type || 'application/octet-stream'
    return [head, `; filename=${quote(value.name)}\r\nContent-Type: ${type}\r\n\r\n`, value, '\r\n']
  })
  return new Blob([...parts, `--${boundary}--\r\n`], { type: `multipart/form-data; boundary=${boundary}` })
}
