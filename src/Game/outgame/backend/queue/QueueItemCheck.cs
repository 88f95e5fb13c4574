using System.Diagnostics.CodeAnalysis;
using Engine;

namespace OutGame.Backend;

/// <summary>Keeps out of the queue what the server could never accept.</summary>
static class QueueItemCheck
{
    /// <summary>Old names are written in the present way.</summary>
    public static bool Accepts([NotNullWhen(true)] QueueItem? item)
    {
        if (item is null)
            return false;
        string? mistake =
            string.IsNullOrEmpty(item.uid) ? "it belongs to no account"
            : string.IsNullOrEmpty(item.idempotencyKey) ? "it has no key"
            : item.type switch
            {
                QueueItemType.WalletSpendKey or QueueItemType.WalletAddKey =>
                    Rename<DurableOutboundQueue.WalletKeyMutationPayload>(item, static said =>
                        KeyPurse.IsKey(said.keyType = KeyPurse.NameOf(said.keyType))
                    ),
                QueueItemType.AstraUpgradeStat => Rename<DurableOutboundQueue.AstraUpgradeStatPayload>(
                    item,
                    static said => CollectionCalls.IsStat(said.statType = CollectionCalls.StatOf(said.statType))
                ),
                _ => null,
            };
        if (mistake is not null)
            Log.Warning($"[queue] {item.type} is not taken: {mistake}");
        return mistake is null;
    }

    /// <returns>What is wrong with it, or null.</returns>
    static string? Rename<T>(QueueItem item, Predicate<T> rename)
        where T : class, new()
    {
        WireJson json = Game.Own<WireJson>();
        try
        {
            T said = string.IsNullOrEmpty(item.payloadJson) ? new() : json.Read<T>(item.payloadJson) ?? new();
            if (!rename(said))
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
