using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>
/// A line of <see cref="ServerScreen"/>: how many of a thing the player sees, what is still on its way, and what the
/// server counts.
/// </summary>
public sealed class AccountCount : Component
{
    public required Text shown,
        underWay,
        server;

    /// <summary>What is counted; if left out, the satiety that runs cost.</summary>
    public ItemIDType? item;

    /// <summary>The thing's name in the server's answers.</summary>
    string FieldName => item is not { } thing ? UntoldChanges.Satiety : CollectedGoods.FieldOf(thing) ?? $"{thing}";

    int Owned =>
        item switch
        {
            null => SaveLoadDataManager.Instance.Server.satiety,
            ItemIDType.Chocolate => SaveLoadDataManager.Instance.Server.chocolate + TimedChocolateService.Count,
            { } thing => ItemManager.Instance.GetItemCount(thing),
        };

    /// <param name="told">Empty when the server says nothing.</param>
    public void Show(IReadOnlyDictionary<string, long> told)
    {
        int coming = item is not { } thing
            ? 0
            : ClaimPendingOverlay.GetPendingCurrency(FieldName)
                + ExchangePendingOverlay.GetPendingRewardGrant(thing)
                - ExchangePendingOverlay.GetPendingCostReservation(thing);
        shown.Value = $"{Owned + coming}";
        underWay.Value = coming == 0 ? "" : coming.ToString("+0;-0", CultureInfo.InvariantCulture);
        server.Value = told.TryGetValue(FieldName, out long count) ? $"{count}" : "—";
    }
}
