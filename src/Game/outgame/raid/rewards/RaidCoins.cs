using System.Globalization;
using OutGame.Backend;

/// <summary>
/// The coins of the border lie in the player's bag, and only the bag knows how many there are. A season may also keep
/// its coins in an account of its own: then they are no item, and its newest answer counts them.
/// </summary>
static class RaidCoins
{
    public static int CountOf(BorderBlockadeSeasonStatus season) =>
        ItemOf(season.rewardItemId, season.currencyAccountId) is { } coin
            ? ItemManager.Instance.GetItemCount(coin)
            : season.rewardBalance;

    /// <summary>Puts the number that the server has told into the bag, unless a newer one is known.</summary>
    public static void Take(string itemId, string? accountId, int count, ReadTicket asked)
    {
        if (ItemOf(itemId, accountId) is not null)
            PersistentItemManager.Instance.ApplyInventoryResponse(
                new() { entries = [new() { itemId = itemId, count = Math.Max(0, count) }] },
                asked
            );
    }

    /// <summary>The item that a season's coins are in the player's bag. Null if they are kept apart.</summary>
    public static ItemIDType? ItemOf(string? itemId, string? accountId) =>
        string.IsNullOrWhiteSpace(accountId)
        && int.TryParse(itemId, NumberStyles.None, CultureInfo.InvariantCulture, out int id)
            ? (ItemIDType)id
            : null;
}
