using Engine;

/// <summary>
/// The blessing of a chest. It is chosen once in a run, and the save keeps it until it lies on the board. The same run
/// must always find the same one, so the number of random draws in here, and their order, must never change.
/// </summary>
sealed class ChestBlessing(RoomController? room, string chestKey)
{
    const string Source = "chest_bless";

    readonly string _event = RoomRngKeyUtility.BuildLootEventKey(room?.roomData, Source, chestKey);

    /// <summary>The blessing was chosen before, and isn't on the board yet.</summary>
    public bool IsOwed => Chosen is { } itemId && !IsOnBoard(itemId);

    public bool IsKnown => Chosen is not null;

    int? Chosen => room?.Records.TryGetCommittedChestBlessItemId(chestKey, out int itemId) == true ? itemId : null;

    public Bless? Choose(ChestType type, float chance, IReadOnlyList<TierWeightEntry> tiers)
    {
        if (Chosen is { } known && DataManager.Instance.ItemDB.GetItemByID(known) is Bless again)
            return again;
        IChance draw = RoomRngKeyUtility.CreateDeterministicRandom(_event);
        if (chance <= 0 || draw.NextDouble() > chance)
            return null;
        if (BlessingDraw.Draw(draw, tiers) is not { } blessing)
        {
            Log.Warning($"[ChestBless] no eligible blessing. chestType={type}");
            return null;
        }
        room?.Records.SetCommittedChestBlessItemId(chestKey, blessing.itemID, persistImmediately: false);
        return blessing;
    }

    /// <summary>The chest makes the same blessing each time, down to its tags.</summary>
    public BlessInstance Create(Bless blessing) =>
        new(
            blessing,
            RoomRngKeyUtility.CreateDeterministicRandom(_event + "|tags"),
            IdOf(blessing.itemID),
            tagsToActivate: 1
        )
        {
            SourceOfferKey = _event,
        };

    /// <summary>The blessing lies on the board. The same save must know both, or it would come twice.</summary>
    public void Settle() => room?.Records.ClearCommittedChestBlessItemId(chestKey, persistImmediately: true);

    /// <summary>Only this chest's own blessing counts. Another of the same kind may have come from elsewhere.</summary>
    bool IsOnBoard(int itemId)
    {
        string id = IdOf(itemId);
        foreach (BlessInstance? laid in BingoManager.Instance.GetCurrentBoardState())
            if (laid?.InstanceID == id)
                return true;
        return false;
    }

    string IdOf(int itemId) =>
        RoomRngKeyUtility.BuildDeterministicInstanceId(_event, FormattableString.Invariant($"chest-{itemId}"));
}
