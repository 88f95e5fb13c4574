/*
 * Decides whether an item may be queued, and logs the reason if not. Each item needs an account
 * and an idempotency key; kinds whose payload names a key type or a stat also need a known name
 * there. For those, Normalize reads the payload, lets a predicate correct and test the name, and
 * writes the result back, so a successful check can change payloadJson. Other kinds pass with
 * their payload unread.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;

namespace OutGame.Backend;

/// <summary>Keeps out of the queue what the server could never accept, and writes old names in the present way.</summary>
static class OutboundCheck
{
    public static bool Accepts([NotNullWhen(true)] QueueItem? item)
    {
        if (item is null) return false;
        string? mistake = string.IsNullOrEmpty(item.uid) ? "it belongs to no account"
            : string.IsNullOrEmpty(item.idempotencyKey) ? "it has no key"
            : item.type switch
            {
                QueueItemType.WalletSpendKey or QueueItemType.WalletAddKey => Normalize<DurableOutboundQueue.WalletKeyMutationPayload>(item, static payload =>
                {
                    // Corrected before the lookup, so that an old spelling passes and the present
                    // name is what gets written back.
                    payload.keyType = NormalizeKeyType(payload.keyType);
                    return AccountItems.In(ItemPlace.Keys).Any(key => key.Name == payload.keyType);
                }),
                QueueItemType.AstraUpgradeStat => Normalize<DurableOutboundQueue.AstraUpgradeStatPayload>(item, static payload =>
                    (payload.statType = NormalizeStatType(payload.statType)) is "attack" or "hp"),
                _ => null,
            };
        if (mistake is not null) Log.Warning($"[queue] {item.type} is not taken: {mistake}");
        return mistake is null;
    }

    /// <summary>Anything that is no key stays as it is, but for the blanks around it.</summary>
    public static string NormalizeKeyType(string? keyType)
    {
        string said = keyType?.Trim() ?? "";
        return AccountItems.In(ItemPlace.Keys).FirstOrDefault(key => said == AccountItems.Underlined(key.Item) || said == $"{key.Item}")?.Name ?? said;
    }

    /// <summary>
    /// " ATK " becomes "attack". An unknown name comes back trimmed and in lower case, and null as
    /// "", which Accepts then turns down.
    /// </summary>
    public static string NormalizeStatType(string? statType) => statType?.Trim().ToLowerInvariant() switch
    {
        "attack" or "atk" => "attack",
        "hp" or "health" => "hp",
        var other => other ?? "",
    };

    /// <returns>What is wrong with it, or null.</returns>
    static string? Normalize<T>(QueueItem item, Predicate<T> normalize) where T : class, new()
    {
        WireJson json = Game.Own<WireJson>();
        try
        {
            // Empty text or a JSON null gives a payload with its default values, which the
            // predicate then judges like any other.
            T payload = string.IsNullOrEmpty(item.payloadJson) ? new() : json.Read<T>(item.payloadJson) ?? new();
            if (!normalize(payload)) return $"the server knows nothing of that name in {item.payloadJson}";
            item.payloadJson = json.Write(payload);
            return null;
        }
        catch (FormatException problem) { return problem.Message; }
    }
}
