using Engine;

namespace OutGame.Backend;

/// <summary>What the game has changed by itself and the server still has to learn. So far it lasts as long as the game runs.</summary>
public static partial class DurableOutboundQueue
{
    static List<QueueItem> Items => Game.Own<Waiting>().Items;

    public static bool Enqueue(QueueItem item)
    {
        if (item.uid.Length == 0 || item.idempotencyKey.Length == 0) return false;
        Items.Add(item);
        return true;
    }

    public static IReadOnlyList<QueueItem> SnapshotForUid(string uid) => Items.FindAll(item => item.uid == uid);

    public static Task TryFlushAsync(string uid, CancellationToken ct = default) => Task.CompletedTask;

    public static string NormalizeFirebaseKeyType(string? keyType) => keyType?.Trim() switch
    {
        "goldenKey" or "golden_key" or "GoldenKey" => "goldenKey",
        "dimensionKey" or "dimension_key" or "DimensionKey" => "dimensionKey",
        "rootKey" or "root_key" or "RootKey" => "rootKey",
        var other => other ?? "",
    };

    sealed class Waiting
    {
        public List<QueueItem> Items { get; } = [];
    }
}
