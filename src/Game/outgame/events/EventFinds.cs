using Engine;

/// <summary>The coins of events that the player has picked up in a run.</summary>
public static class EventFinds
{
    public static List<RewardPopup.RewardItemData> Of(string runId)
    {
        List<RewardPopup.RewardItemData> finds = [];
        if (RunSessionReportBuffer.CountShells(runId) is > 0 and var shells)
            finds.Add(new(ItemIDType.EventCoin, shells));
        finds.AddRange(GenericEventRuntime.CountDrops(runId));
        return finds;
    }

    /// <summary>
    /// Picks up what is still flying to the hero when his run ends, so that the result of the run lists it.
    /// </summary>
    public static void TakeLast()
    {
        if (GameManager.Instance is not { CurrentRoom: { } room, ActivePlayer: { } hero })
            return;
        foreach (ItemEntity last in room.SpawnedTrackedItems.ToArray())
            if (last.thisItemData is { } item && Game.Of<IEventLoot>().CoinOf(item) is not null)
                last.BeCollected(hero);
    }
}
