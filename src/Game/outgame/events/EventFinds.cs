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
}
