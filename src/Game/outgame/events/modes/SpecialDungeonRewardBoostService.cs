/*
 * Keeps the reward boosts that the server last reported, one entry per mode, in a Known that
 * Game.Own hands out. RefreshAsync asks the server once the last answer is older than
 * FreshSeconds, and RefreshCoreAsync filters the reply, replaces the boosts and raises Changed if
 * they differ. The getters only read what is held and never ask, so a caller that wants current
 * values starts a refresh and listens to Changed.
 */
using Engine;
using OutGame.Backend;

/// <summary>Which special modes pay more at the moment. The server says so, and what it doesn't say isn't promised.</summary>
public static class SpecialDungeonRewardBoostService
{
    const double FreshSeconds = 30;

    public static event Action? Changed
    {
        add => Game.Own<Known>().Changed += value;
        remove => Game.Own<Known>().Changed -= value;
    }

    /// <summary>1 for the plain reward.</summary>
    public static int GetRewardMultiplier(GameModeType mode) => Game.Own<Known>().Boosts.GetValueOrDefault(mode)?.RewardMultiplier ?? 1;

    public static bool IsActive(GameModeType mode) => GetRewardMultiplier(mode) > 1;

    public static int GetHighestActiveMultiplier() => Math.Max(GetRewardMultiplier(GameModeType.GoldenGhoul), GetRewardMultiplier(GameModeType.Stardust));

    /// <summary>All who ask meanwhile share one question. It never fails.</summary>
    public static Task RefreshAsync(bool forceRefresh)
    {
        Known known = Game.Own<Known>();
        if (!forceRefresh && Game.Current.Clock.RealTime < known.FreshUntil) return Task.CompletedTask;
        // A forced refresh skips the age check but still joins a question that is under way.
        return known.Refresh is { IsCompleted: false } running ? running : known.Refresh = RefreshCoreAsync(known);
    }

    static async Task RefreshCoreAsync(Known known)
    {
        Dictionary<GameModeType, SpecialDungeonRewardBoostStatusEntry> next = [];
        // Boosts below 2 and unknown modes are dropped. If a mode comes twice, the higher
        // multiplier wins: 2 and then 3 leaves 3, and a tie keeps the first.
        foreach (SpecialDungeonRewardBoostStatusEntry boost in (await BackendClient.Ask(BackendClients.Save.GetSpecialDungeonRewardBoostStatusAsync(CancellationToken.None))).Granted?.Boosts ?? [])
            if (boost.RewardMultiplier >= 2 && ModeOf(boost.Mode) is { } mode && !(next.GetValueOrDefault(mode)?.RewardMultiplier >= boost.RewardMultiplier)) next[mode] = boost;
        // With equal counts, finding each new mode among the old ones proves that none has
        // vanished.
        bool hasChanged = next.Count != known.Boosts.Count || next.Any(one => known.Boosts.GetValueOrDefault(one.Key) is not { } before || (before.RewardMultiplier, before.EventId) != (one.Value.RewardMultiplier, one.Value.EventId));
        (known.Boosts, known.FreshUntil) = (next, Game.Current.Clock.RealTime + FreshSeconds);
        // Told only after the new boosts are stored, because listeners read them back through the
        // getters.
        if (hasChanged) known.Tell();
    }

    static GameModeType? ModeOf(string? name) => name?.ToUpperInvariant() switch
    {
        "GOLDENGHOUL" or "GOLDEN_GHOUL" => GameModeType.GoldenGhoul,
        "STARDUST" => GameModeType.Stardust,
        _ => null,
    };

    sealed class Known
    {
        public Dictionary<GameModeType, SpecialDungeonRewardBoostStatusEntry> Boosts = [];
        public double FreshUntil = double.NegativeInfinity;
        public Task? Refresh;
        public event Action? Changed;

        public void Tell() => Changed?.Invoke();
    }
}
