namespace Server;

/// <summary>The days by which the shop counts, which begin at another hour than game days.</summary>
static class ShopDay
{
    public static string Of(Account account) =>
        GameDays.KeyAt(account.NowMs, GameDays.OffsetMinutes, GameDays.ShopHour, firstUtcResetMs: 0);

    /// <summary>When the current day ends, in milliseconds since 1970.</summary>
    public static long EndOf(Account account) =>
        GameDays.EndOf(account.NowMs, GameDays.OffsetMinutes, GameDays.ShopHour, firstUtcResetMs: 0);

    /// <summary>The day on which the player has taken a gift, with which the key of its claim ends.</summary>
    public static string In(string key) => key.Split(':')[^1];
}
