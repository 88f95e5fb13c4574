using OutGame.Backend;

/// <summary>
/// The server's time, for code outside this game, which itself uses <see cref="DailyResetPolicy"/>.
/// </summary>
public sealed class ServerTimeManager : Singleton<ServerTimeManager>
{
    /// <summary>Whether the server has told its time. Until then, the device's clock is used.</summary>
    public bool IsSynced => ServerDay.Current.IsHeard;

    public DateTime CurrentUtcTime => DateTimeOffset.FromUnixTimeMilliseconds(DailyResetPolicy.NowUtcMs).UtcDateTime;
}
