using Engine;

/// <summary>The names by which others change what the account collects.</summary>
public partial class ItemManager
{
    /// <summary>Changes the count of a collected thing, once the server has agreed.</summary>
    /// <param name="field">The name of the field in the save.</param>
    /// <param name="idempotencyKey">Identifies this change, so that it is made only once.</param>
    public async Task<bool> RequestAdjustPersistentCurrencyAsync(
        string field,
        int delta,
        string reason,
        string? idempotencyKey
    )
    {
        if (AccountItems.Find(field, ItemPlace.Collection) is not { Item: var item })
        {
            Log.Warning($"[items] '{field}' can't be changed by {delta} for {reason}: it isn't collected");
            return false;
        }
        if (string.IsNullOrWhiteSpace(idempotencyKey) && item != ItemIDType.EventCoin)
        {
            Log.Error(
                $"[items] {field} can't be changed by {delta} for {reason}: asked again, it would be changed twice"
            );
            return false;
        }
        return await Game.Own<CollectedGoods>().Change(item, delta, reason, idempotencyKey);
    }

    /// <summary>
    /// As <see cref="RequestAdjustPersistentCurrencyAsync"/>, but at once; the server learns of it later.
    /// </summary>
    public bool TryAdjustPersistentCurrencyLocalFirst(string field, int delta, string reason, string? idempotencyKey) =>
        AccountItems.Find(field, ItemPlace.Collection) is { Item: var item }
        && Game.Own<FoundThings>()
            .Once(idempotencyKey, key => Game.Own<CollectedGoods>().TryChangeAtOnce(item, delta, reason, key));
}
