using static OutGame.Backend.RewardSettlement;

/// <summary>
/// The star gems and acceleration tickets in each gift of the day. The server's answers tell how many of them the
/// player owns afterwards.
/// </summary>
static class DailySupply
{
    /// <param name="gems">How many the player owns now; below zero if the answer doesn't tell.</param>
    /// <param name="tickets">Likewise.</param>
    public static List<Entry> From(long gems, int tickets) =>
        [Entry.Of(ItemIDType.StarGem, gems), Entry.Of(ItemIDType.AccelerationTicket, tickets)];

    /// <summary>What the player is shown before the server has paid.</summary>
    public static List<QuestRewardEntryFb> Shown(int gems, int tickets)
    {
        List<QuestRewardEntryFb> shown = [new() { itemId = "StarGem", count = gems }];
        if (tickets > 0)
            shown.Add(new() { itemId = "acceleration_ticket", count = tickets });
        return shown;
    }
}
