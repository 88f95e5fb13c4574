using OutGame.Backend;

/// <summary>The names by which others ask for what <see cref="AccountBag"/> does.</summary>
public sealed partial class PersistentItemManager
{
    /// <summary>Captured before the server is asked for items, since its answer must not undo a newer one.</summary>
    public static long CaptureInventoryRequestStartGeneration() => RewardSettlement.CaptureReadTicket().Generation;

    /// <inheritdoc cref="ApplyInventoryResponse(InventoryResponse?, ReadTicket)"/>
    /// <param name="accountGeneration">The generation of the account that has asked.</param>
    public void ApplyInventoryResponse(
        InventoryResponse? response,
        long requestStartGeneration,
        int accountGeneration,
        string? accountUid
    ) => ApplyInventoryResponse(response, new(requestStartGeneration, accountGeneration, accountUid ?? ""));

    /// <inheritdoc cref="IThingPlace.TryChangeAtOnce"/>
    /// <param name="itemId">The server's name of the item.</param>
    public bool GrantItemLocalFirst(string? itemId, int amount, string? reason, string? idempotencyKey) =>
        AccountItems.ItemOf(itemId) is { } item
        && Bag.TryChangeAtOnce(item, amount, OrElse(reason, "local_first_grant"), idempotencyKey);

    /// <inheritdoc cref="IThingPlace.Change"/>
    /// <inheritdoc cref="GrantItemLocalFirst"/>
    public async Task<bool> RequestAddItemsWithResultAsync(
        string? itemId,
        int amount,
        string? reason,
        string? idempotencyKey
    ) =>
        AccountItems.ItemOf(itemId) is { } item
        && await Bag.Change(item, amount, OrElse(reason, "client_grant"), idempotencyKey);

    static string OrElse(string? reason, string usual) => string.IsNullOrWhiteSpace(reason) ? usual : reason.Trim();
}
