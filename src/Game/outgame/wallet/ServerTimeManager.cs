using OutGame.Backend;

/// <summary>
/// What time it is at the server, which tells it with each answer: a device's own clock can be set. This is for others:
/// the game itself asks <see cref="DailyResetPolicy"/>.
/// </summary>
public sealed class ServerTimeManager : Singleton<ServerTimeManager>
{
    /// <summary>Whether the server has answered yet. Until then the device's clock has to do.</summary>
    public bool IsSynced => ServerDay.Current.IsHeard;

    public DateTime CurrentUtcTime => DateTimeOffset.FromUnixTimeMilliseconds(DailyResetPolicy.NowUtcMs).UtcDateTime;
}
