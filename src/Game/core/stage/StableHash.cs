/// <summary>
/// Gives the same number for the same text, for ever. Saved runs and the server depend on it, so whole letters are
/// mixed and not their bytes.
/// </summary>
public static class StableHash
{
    public static uint Of(string? text)
    {
        uint hash = 0x811C9DC5;
        foreach (char letter in text ?? "")
            hash = unchecked((hash ^ letter) * 16777619);
        return hash;
    }

    /// <summary>Never 0, which would read as no seed.</summary>
    /// <param name="orElse">Stands in for an empty text.</param>
    public static uint Of(string? text, string orElse) => Math.Max(1, Of(string.IsNullOrEmpty(text) ? orElse : text));

    /// <summary>Gives a number above 0, as seeds must be.</summary>
    public static int Positive(string? text, string orElse) => Math.Max(1, (int)(Of(text, orElse) & int.MaxValue));
}
