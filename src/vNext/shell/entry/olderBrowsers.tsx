// What browsers before 2024 lack and the application calls while it starts.
URL.canParse ??= (address, base) => {
  try {
    return Boolean(new URL(address, base))
  } catch {
    return false
  }
}

export {}
