using Engine;
using static EquipmentService;

/// <summary>Public members that only developers' tools and others call, not the game itself.</summary>
public sealed partial class EquipmentManager
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public int GetCount(EquipmentItem item) => Inventory.Count(piece => piece.Data.itemID == item.itemID);

    /// <summary>How much the worn pieces add to a stat, without what they add in percent.</summary>
    public float GetEquipmentStatBonus(StatType stat)
    {
        Dictionary<StatType, float> totals = [];
        AccumulateEquippedConstStatsInto(totals);
        return totals.GetValueOrDefault(stat);
    }

    public void LoadAndShowInventory() => _bag.Load();

    public void ResetAllEquipment()
    {
        Keep([]);
        _bag.Load();
    }

    /// <summary>Keeps the pieces as they are here, after a change without the server.</summary>
    public void ForceSaveAndRefresh()
    {
        _bag.TellInventory();
        List<EquipmentSaveData> before = Save.Runtime.inventory.equipment;
        List<EquipmentSaveData> now =
        [
            .. Inventory.Select(static piece => EquipmentEntries.ToSave(piece, isWorn: false)),
            .. EquippedItems.Values.Select(static piece => EquipmentEntries.ToSave(piece, isWorn: true)),
        ];
        // A protection that the server hasn't confirmed isn't saved.
        if (IsProtectionChangePending)
            foreach (EquipmentSaveData piece in now)
                piece.isProtected = before.Exists(kept => kept.instanceId == piece.instanceId && kept.isProtected);
        Keep(now);
    }

    // Pieces that the server gives and takes without a price.

    /// <summary>Ends with the server's answer. False when it gives none, or refuses.</summary>
    public Task<bool> AddEquipmentAsync(EquipmentItem item) => Add(new(item), silent: false);

    /// <param name="silent">The player isn't told when the server refuses.</param>
    public void AddEquipment(EquipmentItem item, bool silent = false) =>
        AddEquipment(new EquipmentInstance(item), silent);

    /// <inheritdoc cref="AddEquipment(EquipmentItem, bool)"/>
    public void AddEquipment(EquipmentInstance piece, bool silent = false) =>
        Add(piece, silent).Watch("adding equipment");

    public Task AddEquipmentBatchAsync(IEnumerable<EquipmentItem?> items)
    {
        List<AddEquipmentBatchEntryDto> entries =
        [
            .. items
                .OfType<EquipmentItem>()
                .Select(static item => new AddEquipmentBatchEntryDto
                {
                    ItemId = item.itemID,
                    CurrentRarity = (int)item.baseRarity,
                }),
        ];
        return entries.Count == 0
            ? Task.CompletedTask
            : Take(EquipmentService.AddEquipmentBatchAsync(entries), failure: null, areNew: true);
    }

    /// <inheritdoc cref="AddEquipment(EquipmentItem, bool)"/>
    public void RemoveEquipment(EquipmentInstance? piece, bool silent = false) =>
        Remove(piece, silent).Watch("deleting equipment");

    public Task<bool> ResetAllEquipmentFromServerAsync() =>
        Take(ResetAllEquipmentAsync(), failure: null, areNew: false);

    /// <inheritdoc cref="EquipmentBag.MergeCreatedEquipmentIntoCache"/>
    public static List<EquipmentSaveData> MergeCreatedEquipmentIntoCache(
        List<EquipmentSaveData>? known,
        List<EquipmentEntryDto> made,
        Func<int, int, int?> rarityOf,
        out List<string> added
    ) => EquipmentBag.MergeCreatedEquipmentIntoCache(known, made, rarityOf, out added);

    public static float ComputeFinalEquipmentBaseStatLine(EquipmentInstance piece, float value) =>
        piece.FinalValue(value);

    Task<bool> Add(EquipmentInstance piece, bool silent) =>
        Take(
            EquipmentService.AddEquipmentAsync(piece.Data.itemID, (int)piece.CurrentRarity, piece.EnhancementLevel),
            silent ? null : "equip_add_failed",
            areNew: true
        );

    async Task Remove(EquipmentInstance? piece, bool silent)
    {
        if (piece is null || piece.IsProtected)
            return;
        await _bag.Unconfirmed.Finish();
        if (FindOwnedEquipment(piece.InstanceID) is not { IsProtected: true })
            await Take(DeleteEquipmentAsync(piece.InstanceID), silent ? null : "equip_delete_failed", areNew: false);
    }

    /// <summary>Takes over the server's list. False when it refuses or doesn't answer.</summary>
    /// <param name="failure">The message for the player in that case; null for none.</param>
    /// <param name="areNew">New pieces are marked in the camp.</param>
    async Task<bool> Take(Task<List<EquipmentEntryDto>?> asked, string? failure, bool areNew)
    {
        List<EquipmentEntryDto>? told = await asked;
        if (told is not null)
            ApplyServerList(told, markNewInventoryPin: areNew);
        else if (failure is not null)
            SystemMessages.Refuse(failure);
        return told is not null;
    }

    static void Keep(List<EquipmentSaveData> pieces)
    {
        Save.Runtime.inventory.equipment = pieces;
        Save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: false);
    }
}
