using static OutGame.Backend.RewardSettlement;

/// <summary>
/// Gems and sweep tickets that a membership or a package brings each day. The server tells how many there are then.
/// </summary>
static class DailySupply
{
    /// <param name="gems">How many there are now; below zero when it isn't told.</param>
    /// <param name="tickets">How many there are now.</param>
    public static List<Entry> From(long gems, int tickets) =>
        [Entry.Of(ItemIDType.StarGem, gems), Entry.Of(ItemIDType.AccelerationTicket, tickets)];

    /// <summary>
    /// Reads gems and tickets anew, since some were given and nobody has told how many there are now.
    /// </summary>
    public static void Recover() => RecoverAuthority(Domain.Wallet | Domain.Inventory);
}
