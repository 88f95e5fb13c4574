using Engine;
using OutGame.Backend;

/// <summary>
/// Knows which special modes pay more at the moment. Without an answer from the server, none of them does.
/// </summary>
public static class SpecialDungeonRewardBoostService
{
    public static event Action? Changed
    {
        add => Game.Own<Known>().Changed += value;
        remove => Game.Own<Known>().Changed -= value;
    }

    /// <summary>1 for the plain reward.</summary>
    public static int GetRewardMultiplier(GameModeType mode) =>
        Game.Own<Known>().Boosts.GetValueOrDefault(mode)?.RewardMultiplier ?? 1;

    public static bool IsActive(GameModeType mode) => GetRewardMultiplier(mode) > 1;

    public static int GetHighestActiveMultiplier() =>
        Game.Own<Known>().Boosts.Values.Select(static boost => boost.RewardMultiplier).Append(1).Max();

    /// <summary>Never fails. Calls at the same time share one question.</summary>
    public static async Task RefreshAsync(bool forceRefresh)
    {
        Known known = Game.Own<Known>();
        ServerAnswer<SpecialDungeonRewardBoostStatusResponse> answer = await BackendClient.Ask(
            known.Told.GetAsync(
                static () => BackendClients.Save.GetSpecialDungeonRewardBoostStatusAsync(CancellationToken.None),
                forceRefresh,
                CancellationToken.None
            )
        );
        Dictionary<GameModeType, SpecialDungeonRewardBoostStatusEntry> next = [];
        // When a mode has several boosts, the best one counts.
        foreach (
            SpecialDungeonRewardBoostStatusEntry boost in (answer.Granted?.Boosts ?? []).OrderByDescending(
                static boost => boost.RewardMultiplier
            )
        )
            if (boost.RewardMultiplier > 1 && ModeOf(boost.Mode) is { } mode)
                next.TryAdd(mode, boost);
        bool hasChanged =
            next.Count != known.Boosts.Count
            || next.Any(one =>
                known.Boosts.GetValueOrDefault(one.Key) is not { } before
                || (before.RewardMultiplier, before.EventId) != (one.Value.RewardMultiplier, one.Value.EventId)
            );
        known.Boosts = next;
        if (hasChanged)
            known.Tell();
    }

    /// <summary>Null for modes that aren't entered for keys, since they pay the same every day.</summary>
    /// <param name="name">Also in small letters, and with lines between its words.</param>
    static GameModeType? ModeOf(string name) =>
        Enum.TryParse(name.Replace("_", ""), ignoreCase: true, out GameModeType mode)
        && Enum.IsDefined(mode)
        && SpecialMode.Of(mode) is KeyMode
            ? mode
            : null;

    sealed class Known
    {
        public Dictionary<GameModeType, SpecialDungeonRewardBoostStatusEntry> Boosts { get; set; } = [];
        public ReadCache<SpecialDungeonRewardBoostStatusResponse> Told { get; } = new(TimeSpan.FromSeconds(30));
        public event Action? Changed;

        public void Tell() => Changed.Tell("modes");
    }
}
