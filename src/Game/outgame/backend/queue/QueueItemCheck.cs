using System.Diagnostics.CodeAnalysis;
using Engine;

namespace OutGame.Backend;

/// <summary>Keeps out of the queue what the server could never accept.</summary>
static class QueueItemCheck
{
    /// <summary>Checks a new item, and replaces old names in its payload by those that the server knows.</summary>
    /// <returns>False for an item that could never be sent.</returns>
    public static bool TryPrepare([NotNullWhen(true)] QueueItem? item)
    {
        if (item is null)
            return false;
        string? mistake = Correct(item);
        if (mistake is not null)
            Log.Warning($"[queue] {item.type} is not taken: {mistake}");
        return mistake is null;
    }

    /// <returns>What is wrong with the item; null if it can be sent.</returns>
    static string? Correct(QueueItem item)
    {
        if (item.uid.Length == 0)
            return "it belongs to no account";
        if (item.idempotencyKey.Length == 0)
            return "it has no key";
        return item.type switch
        {
            QueueItemType.WalletSpendKey or QueueItemType.WalletAddKey =>
                Rename<DurableOutboundQueue.WalletKeyMutationPayload>(item, static said =>
                {
                    said.keyType = KeyPurse.NameOf(said.keyType);
                    return KeyPurse.IsKey(said.keyType);
                }),
            QueueItemType.AstraUpgradeStat => Rename<DurableOutboundQueue.AstraUpgradeStatPayload>(item, static said =>
            {
                said.statType = CollectionCalls.StatOf(said.statType);
                return CollectionCalls.IsStat(said.statType);
            }),
            _ => null,
        };
    }

    /// <param name="rename">False for a name that the server doesn't know.</param>
    static string? Rename<T>(QueueItem item, Predicate<T> rename)
        where T : class
    {
        WireJson json = Game.Own<WireJson>();
        try
        {
            if (json.Read<T>(item.payloadJson) is not { } said || !rename(said))
                return $"the server knows nothing of that name in {item.payloadJson}";
            item.payloadJson = json.Write(said);
            return null;
        }
        catch (FormatException problem)
        {
            return problem.Message;
        }
    }
}
