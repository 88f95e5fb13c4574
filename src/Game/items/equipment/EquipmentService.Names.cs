/*
 * Changes what the account owns or wears and returns the new list of pieces, or null on failure.
 * Wearing goes through EquipmentMutationRecovery, and only its answer is turned into a list here.
 * Adding, deleting and resetting hand a request to Change, with a test that tells from the
 * server's list whether a change was made though its answer was lost.
 */
using OutGame.Backend;

/// <summary>
/// What the game itself doesn't ask for. Developers add and delete pieces; players wear them through
/// <see cref="EquipmentChanges"/> and <see cref="UntoldEquipment"/>.
/// </summary>
public static partial class EquipmentService
{
    static int KnownCount => SaveLoadDataManager.Instance.Server.equipment.Count;

    public static Task<List<EquipmentEntryDto>?> EquipAsync(string instanceId, string slot) =>
        Listed(EquipmentMutationRecovery.EquipAsync(instanceId, slot, unequip: false));

    public static Task<List<EquipmentEntryDto>?> UnequipAsync(string instanceId) =>
        Listed(EquipmentMutationRecovery.EquipAsync(instanceId, null, unequip: true));

    public static Task<List<EquipmentEntryDto>?> AddEquipmentAsync(int itemId, int currentRarity, int enhancementLevel)
    {
        // The key is made here and not in the lambda, so that a second try in Send repeats it and
        // the piece is added once.
        var request = new EquipmentAddRequest
        {
            itemId = itemId,
            currentRarity = currentRarity,
            enhancementLevel = enhancementLevel,
            idempotencyKey = PurseCalls.NewKey,
        };
        // Counted before the request leaves. If the answer is lost, a count of 12 here and a list
        // of 13 prove the addition, while a list of 12 makes Change return null.
        int before = KnownCount;
        return Change(() => Client.AddAsync(request, CancellationToken.None), pieces => HasGrown(pieces, before));
    }

    /// <summary>Adds all pieces together, or one by one if that fails.</summary>
    public static async Task<List<EquipmentEntryDto>?> AddEquipmentBatchAsync(List<AddEquipmentBatchEntryDto>? entries)
    {
        // Nothing to add is no failure, so the result is an empty list and not null.
        if (entries is not { Count: > 0 })
            return [];
        var request = new EquipmentAddBatchRequest
        {
            entries =
            [
                .. entries.Select(static entry => new EquipmentAddBatchEntry
                {
                    itemId = entry.ItemId,
                    currentRarity = entry.CurrentRarity,
                    enhancementLevel = entry.EnhancementLevel,
                }),
            ],
            idempotencyKey = PurseCalls.NewKey,
        };
        int before = KnownCount;
        List<EquipmentEntryDto>? now = await Change(
            () => Client.AddBatchAsync(request, CancellationToken.None),
            pieces => HasGrown(pieces, before)
        );
        if (now is not null)
            return now;
        // Without an answer they may have come all the same, and a second request would add them twice.
        now = await GetEquipmentAsync(forceRefresh: true);
        // The single requests go out only if a list could be read and hasn't grown. Without a list
        // nobody knows, and null goes back.
        if (now is null || HasGrown(now, before))
            return now;
        List<EquipmentEntryDto>? last = null;
        // Each piece gets its own key. A failure keeps the list from before: if the second of
        // three fails, the list after the third is returned. Null means that all have failed.
        foreach (AddEquipmentBatchEntryDto entry in entries)
            last = await AddEquipmentAsync(entry.ItemId, entry.CurrentRarity, entry.EnhancementLevel) ?? last;
        return last;
    }

    public static Task<List<EquipmentEntryDto>?> DeleteEquipmentAsync(string? instanceId)
    {
        var request = new EquipmentDeleteRequest { instanceId = instanceId ?? "", idempotencyKey = PurseCalls.NewKey };
        // A piece that is missing from the server's list counts as deleted.
        return Change(
            () => Client.DeleteAsync(request, CancellationToken.None),
            pieces => !pieces.Exists(piece => piece.InstanceId == instanceId)
        );
    }

    public static Task<List<EquipmentEntryDto>?> ResetAllEquipmentAsync()
    {
        var request = new EquipmentResetRequest { idempotencyKey = PurseCalls.NewKey };
        return Change(() => Client.ResetAsync(request, CancellationToken.None), static pieces => pieces.Count == 0);
    }

    static bool HasGrown(List<EquipmentEntryDto> now, int before) => now.Count > before;
}
