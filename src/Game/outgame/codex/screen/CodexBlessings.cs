/*
 * Lists the blessings of the altar's loot table and keeps their marks as new. Lay fills the page
 * from the save, and Read fills it again once the server's answer is merged into the save. The
 * save's marks are cleared as soon as the page is seen, so the cells take theirs from _newNow,
 * which they share and from which an opened one removes itself.
 */
using OutGame.Backend;

/// <summary>All blessings. Those that the player has never held are silhouettes.</summary>
public sealed class CodexBlessings : CodexPage
{
    /// <summary>
    /// Blessings that stay marked as new until the book is closed, though the save doesn't call them new any more.
    /// </summary>
    readonly HashSet<int> _newNow = [];
    List<Bless> _blessings = [];

    public override (int, int) Count =>
        (_blessings.Count(static one => Save.IsBlessingDiscovered(one.itemID)), _blessings.Count);

    public override bool HasNews => CodexNews.HasUnseenBlessDictionaryEntry();

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public override void Lay()
    {
        _newNow.Clear();
        Fill();
    }

    public override async Task Read()
    {
        ServerAnswer<BlessUnlockResponseFb> told = await BackendClient.Ask(
            BackendClients.Bless.GetUnlocksAsync(forceRefresh: false, CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return;
        Save.ApplyBlessUnlockSnapshot(answer.unlockedBlessItemIds, answer.discoveredBlessItemIds, save: false);
        Fill();
        // Comes after Fill, which must copy the new marks before MarkSeen clears them in the save.
        if (IsActive)
            MarkSeen();
    }

    public override void MarkSeen() => Save.ClearBlessDictionaryNewPins();

    void Fill()
    {
        // False sorts before true, so discovered blessings come first, each group by rising ID.
        _blessings =
        [
            .. DataManager
                .Instance.LootDB.GetLootTable(LootTableID.Altar_Blessing_Pool)
                .dropList.Select(static drop => drop.item)
                .OfType<Bless>()
                .OrderBy(static one => !Save.IsBlessingDiscovered(one.itemID))
                .ThenBy(static one => one.itemID),
        ];
        // Adds to the set instead of replacing it, since by a second Fill the save may have
        // forgotten the earlier marks.
        _newNow.UnionWith(_blessings.Select(static one => one.itemID).Where(Save.IsBlessingNewForDictionary));
        rows.Show(_blessings, (BlessDictionarySlotUI cell, Bless blessing) =>
            cell.Setup(blessing, Save.IsBlessingDiscovered(blessing.itemID), _newNow)
        );
    }
}
