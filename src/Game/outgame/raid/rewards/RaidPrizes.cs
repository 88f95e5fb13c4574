using Engine;
using OutGame.Backend;

/// <summary>
/// The rewards that the best players of a season get, for each tier of ranks. They stand in the season's file, by which
/// the server pays them. Whoever has a server of his own may let it name them instead
/// (<see cref="BorderBlockadeSeasonPresentation.useConfiguredFrameRewards"/>).
/// </summary>
sealed class RaidPrizes
{
    BorderBlockadeFrameRewardConfigResponse? _told;

    /// <summary>The season about which the server was asked.</summary>
    string _asked = "";

    /// <summary>The server has answered, so there are rewards to show.</summary>
    public event Action? Changed;

    /// <summary>
    /// The rewards of a tier. If only the server knows them, the first call asks it, and the list is empty until
    /// <see cref="Changed"/>.
    /// </summary>
    public IReadOnlyList<BorderBlockadeRewardPreview> Of(
        BorderBlockadeRewardTier tier,
        BorderBlockadeSeasonStatus? season,
        BorderBlockadeSeasonPresentation? look
    )
    {
        if (look is null || season is null)
            return [];
        if (look is not { useConfiguredFrameRewards: true, seasonNumber: > 1 })
            return look.GetRewards(tier);
        if (_asked != season.eventId)
            Ask(season.eventId).Watch("asking what ranks are worth");
        BorderBlockadeFrameRewardTier? known = _told?.tiers.Find(one =>
            one.tier.Equals($"{tier}", StringComparison.OrdinalIgnoreCase)
        );
        List<BorderBlockadeRewardPreview> things = [];
        foreach (string frame in known?.frameIds ?? [])
        {
            if (!ProfileFrameRegistry.TryGetServerOwnedSprite(frame, out _))
            {
                Log.Warning("[BorderBlockade] Frame is missing from client catalog: " + frame);
                return [];
            }
            things.Add(new() { profileFrameId = frame });
        }
        foreach (BorderBlockadeFrameRewardItem told in known?.items ?? [])
        {
            // An unknown reward empties the list: a part of it would mislead the player.
            if (told.count < 1 || Find(told.id) is not { } item)
            {
                Log.Warning("[BorderBlockade] Reward is missing from client item database: " + told.id);
                return [];
            }
            things.Add(new() { item = item, amount = told.count });
        }
        return things;
    }

    public void Forget()
    {
        _told = null;
        _asked = "";
    }

    async Task Ask(string eventId)
    {
        _asked = eventId;
        _told = null;
        // Others who build on this game may have set a client that doesn't know these rewards.
        if (BackendClients.BorderBlockade is not IBorderBlockadeFrameRewardBackendClient server)
            return;
        BorderBlockadeFrameRewardConfigResponse? answer = (
            await BackendClient.Ask(
                server.GetFrameRewardConfigAsync(
                    new() { eventId = eventId, appVersion = Application.Version },
                    CancellationToken.None
                )
            )
        ).Granted;
        if (_asked != eventId)
            return;
        if (answer is not { configured: true } || answer.eventId != eventId)
        {
            Log.Warning("[BorderBlockade] Frame reward preview unavailable");
            return;
        }
        _told = answer;
        Changed?.Invoke();
    }

    static Item? Find(string id) =>
        AccountItems.ItemOf(id) is { } item ? DataManager.Instance.ItemDB.GetItemByID((int)item) : null;
}
