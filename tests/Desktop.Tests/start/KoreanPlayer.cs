static class KoreanPlayer
{
    /// <summary>The options of a player who reads Korean.</summary>
    public static Options Options => global::Options.Parse(["--locale", "ko"], out _);
}
