/// <summary>The same number for the same text, for ever. Saved runs and the server depend on it, so whole letters are mixed and not their bytes.</summary>
public static class StableHash
{
    /// <param name="text">Nothing counts as the other text.</param>
    public static uint Of(string? text, string orElse)
    {
        uint hash = 0x811C9DC5;
        foreach (char letter in string.IsNullOrEmpty(text) ? orElse : text) hash = unchecked((hash ^ letter) * 16777619);
        return Math.Max(1, hash);
    }

    /// <summary>For seeds, which have no sign.</summary>
    public static int Positive(string? text, string orElse) => Math.Max(1, (int)(Of(text, orElse) & int.MaxValue));
}
