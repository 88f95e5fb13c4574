using OutGame.Backend;

/// <summary>
/// Makes sure that the server hears of each piece that was put on, taken off or merged. <see cref="UntoldEquipment"/>
/// does it; here are its names for others, and the records that lie on players' disks.
/// </summary>
public static class EquipmentMutationRecovery
{
    /// <summary>The changes that wait, the oldest first.</summary>
    public sealed class EquipJournal
    {
        public List<EquipOperation> operations = [];
    }

    public sealed class EquipOperation
    {
        public string instanceId = "";

        /// <summary>The name of an <see cref="EquipmentType"/>.</summary>
        public string? slot;
        public bool unequip;
        public string key = "";
    }

    /// <summary>A single merge or a batch of them.</summary>
    public sealed class MergeOperation
    {
        public bool isBatch;
        public EquipmentMergeRequest? single;
        public EquipmentMergeBatchRequest? batch;

        /// <summary>The request as text, without its key. It shows whether a later request asks for the same.</summary>
        public string identity = "";
    }

    /// <inheritdoc cref="UntoldEquipment.TryWear"/>
    public static bool TryQueueEquip(ItemMutationJournal.Scope scope, string instanceId, string? slot, bool unequip) =>
        !string.IsNullOrEmpty(instanceId) && UntoldEquipment.Of(scope)?.TryWear(instanceId, slot, unequip) == true;

    /// <inheritdoc cref="UntoldEquipment.Worn"/>
    public static IReadOnlyList<EquipOperation> GetPendingEquipmentOperations(ItemMutationJournal.Scope scope) =>
        UntoldEquipment.Of(scope)?.Worn ?? [];

    /// <inheritdoc cref="UntoldEquipment.SendAll"/>
    public static Task RecoverAsync(ItemMutationJournal.Scope scope) =>
        UntoldEquipment.Of(scope)?.SendAll() ?? Task.CompletedTask;

    /// <summary>The server's last answer, or null.</summary>
    public static async Task<EquipmentMutationResponse?> EquipAsync(string instanceId, string? slot, bool unequip)
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        return TryQueueEquip(scope, instanceId, slot, unequip) && UntoldEquipment.Of(scope) is { } untold
            ? await untold.Send()
            : null;
    }

    /// <inheritdoc cref="UntoldEquipment.Merge(EquipmentMergeRequest?, EquipmentMergeBatchRequest?)"/>
    public static async Task<EquipmentMutationResponse?> MergeAsync(
        EquipmentMergeRequest? single,
        EquipmentMergeBatchRequest? batch
    ) => UntoldEquipment.Now is { } untold ? await untold.Merge(single, batch) : null;

    public static void ClearSessionCache() => UntoldEquipment.ForgetAll();
}
