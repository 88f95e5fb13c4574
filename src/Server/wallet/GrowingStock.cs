namespace Server;

/// <summary>Something that the player uses up, and that grows back over time up to a limit.</summary>
abstract class GrowingStock
{
    /// <summary>
    /// Since when it has been full, in milliseconds since 1970, but no longer than it takes to fill it from nothing.
    /// </summary>
    public long fullSince;

    protected abstract ref int Count { get; }

    /// <summary>Since when the next one has been growing, in milliseconds since 1970.</summary>
    protected abstract ref long Since { get; }

    protected void Grow(long untilMs, int most, int secondsForOne)
    {
        if (untilMs < Since)
            return;
        long msForOne = secondsForOne * 1000L,
            grown = (untilMs - Since) / msForOne;
        if (Count + grown < most)
        {
            Count += (int)grown;
            Since += grown * msForOne;
            return;
        }
        if (Count < most)
            fullSince = Since + (most - Count) * msForOne;
        fullSince = Math.Max(fullSince, untilMs - most * msForOne);
        Since = untilMs;
        Count = Math.Max(Count, most);
    }

    /// <summary>
    /// Uses up some, which must be there. Without a line the server hears of it late, when the stock seems to have been
    /// full all the time. What has grown back since then is still the player's.
    /// </summary>
    /// <param name="usedAt">When the player has used them, as <see cref="Account.MsOf"/> says it.</param>
    protected void Use(int amount, long usedAt, long nowMs, int most, int secondsForOne)
    {
        if (Count >= most)
            Since = Math.Max(fullSince, usedAt);
        Count -= amount;
        Grow(nowMs, most, secondsForOne);
    }
}
