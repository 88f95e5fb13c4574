/*
 * Stores the pieces and slot levels of an account and answers the requests that add, delete,
 * protect, wear, merge or upgrade them. A handler checks the request first and returns a refusal
 * before it changes anything itself; after a change it notes the time and answers with the state
 * as it is then. Merges are left to EquipmentMerges, while upgrades are paid and applied here.
 * Pieces and slot levels are separate: wearing, removing or deleting a piece doesn't touch the
 * level of its slot.
 */
namespace Server;

/// <summary>
/// The pieces of equipment that the account owns, and the levels of its slots. Every answer to a change contains all
/// pieces.
/// </summary>
sealed class Equipment
{
    public const string NotYours = "ERR_EQUIPMENT_NOT_FOUND",
        Protected = "ERR_EQUIPMENT_PROTECTED",
        TooDear = "ERR_NOT_ENOUGH_CURRENCY";

    /// <summary>The currency in which merges are paid.</summary>
    public const string MergePrice = "PhantasmStone";

    const string NoSuchPiece = "ERR_INVALID_ITEM",
        OtherSlot = "ERR_INVALID_SLOT",
        OnlyDevelopers = "PERMISSION_DENIED",
        TooHigh = "ERR_LIMIT_REACHED";

    /// <summary>
    /// The currency in which slot levels are paid. The price depends on the level and the number of
    /// steps, not on the worn piece.
    /// </summary>
    const string SlotPrice = "Grindstone";

    /// <summary>The most entries in one request. The game sends 50 merges at a time.</summary>
    const int MostAtOnce = 200;

    /// <summary>
    /// The order matters, because a piece that is taken off moves to the end.
    /// </summary>
    public List<EquipmentEntryFb> items = [];
    public EquipmentSlotLevelsFb slotLevels = new();
    /// <summary>
    /// Stays empty until the first change is noted.
    /// </summary>
    public string updatedAtUtc = "";

    public static Equipment Of(Account account) => account.Get<Equipment>();

    /// <summary>Gives a piece to an account. The content must have it.</summary>
    public static EquipmentEntryFb Give(Account account, int itemId, int rarity = 0, int enhancementLevel = 0)
    {
        // An unknown piece throws here instead of giving a refusal, so callers that take ids from
        // a request have to ask Exists first, as AddBatch does.
        EquipmentKind kind = EquipmentKind.Of(itemId);
        if (!Exists(account, kind))
            throw new InvalidOperationException($"There is no piece {itemId}.");
        // A rarity below that of the kind is raised to it, so the default gives the piece its
        // basic rarity, and Mythic is the upper end. A negative enhancement level becomes 0.
        var piece = new EquipmentEntryFb
        {
            instanceId = $"{Guid.NewGuid()}",
            itemId = itemId,
            currentRarity = Math.Clamp(rarity, (int)kind.Rarity, (int)ItemRarity.Mythic),
            enhancementLevel = Math.Max(0, enhancementLevel),
        };
        Equipment own = Of(account);
        own.items.Add(piece);
        own.Note(account);
        return piece;
    }

    /// <summary>Whether the content has such a piece.</summary>
    public static bool Exists(Account account, EquipmentKind kind) =>
        account.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName).IndexOf(kind.Rarity, kind.Tier) >= 0
        && account
            .Content.All<PlainLine>()
            .Any(line => line.slot == kind.Slot && line.line == kind.Line && line.firstRarity <= kind.Rarity);

    /// <summary>
    /// Searches only the pieces of this account, so an id that belongs to another account gives
    /// null, just like an unknown one. The handlers here answer that with NotYours.
    /// </summary>
    public EquipmentEntryFb? Find(string instanceId) => items.Find(piece => piece.instanceId == instanceId);

    [Function("equipmentGetState")]
    static EquipmentStateResponse Get(Account account)
    {
        Equipment own = Of(account);
        return new()
        {
            items = own.items,
            slotLevels = own.slotLevels,
            updatedAtUtc = own.updatedAtUtc,
        };
    }

    /// <summary>
    /// Confirms that the worn pieces fit. They always do, since each one is checked when it is put on.
    /// </summary>
    [Function("equipmentValidateEquippedLoadout")]
    static EquipmentValidateResponse Validate(Account account) => new() { ok = true, equipment = Of(account).items };

    /// <summary>
    /// Handled as a batch of one, so that the developer check and the check of the content apply
    /// here as well.
    /// </summary>
    [Function("equipmentAdd", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse Add(Account account, EquipmentAddRequest asked) =>
        AddBatch(
            account,
            new()
            {
                entries =
                [
                    new()
                    {
                        itemId = asked.itemId,
                        currentRarity = asked.currentRarity,
                        enhancementLevel = asked.enhancementLevel,
                    },
                ],
            }
        );

    [Function("equipmentAddBatch", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse AddBatch(Account account, EquipmentAddBatchRequest asked)
    {
        if (!account.IsDeveloper)
            return Tell(account, OnlyDevelopers);
        if (asked.entries.Count > MostAtOnce)
            return Tell(account, TooHigh);
        // All entries are checked before the first is given. If the third of three is unknown,
        // none is added; otherwise Give would throw after two had been stored.
        if (asked.entries.Exists(entry => !Exists(account, EquipmentKind.Of(entry.itemId))))
            return Tell(account, NoSuchPiece);
        foreach (EquipmentAddBatchEntry entry in asked.entries)
            Give(account, entry.itemId, entry.currentRarity, entry.enhancementLevel);
        // Give has already noted the time for each piece, so Tell is enough here.
        return Tell(account);
    }

    [Function("equipmentReset", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse Reset(Account account, EquipmentResetRequest asked)
    {
        if (!account.IsDeveloper)
            return Tell(account, OnlyDevelopers);
        // Only the pieces go; the slot levels stay.
        Of(account).items.Clear();
        return Changed(account);
    }

    [Function("equipmentDelete", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse Delete(Account account, EquipmentDeleteRequest asked)
    {
        Equipment own = Of(account);
        if (own.Find(asked.instanceId) is not { } piece)
            return Tell(account, NotYours);
        if (piece.isProtected)
            return Tell(account, Protected);
        own.items.Remove(piece);
        return Changed(account);
    }

    [Function("equipmentSetProtected", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse Protect(Account account, EquipmentSetProtectedRequest asked)
    {
        if (Of(account).Find(asked.instanceId) is not { } piece)
            return Tell(account, NotYours);
        // Sets the requested value instead of switching it, so sending the same request twice
        // leaves the same state.
        piece.isProtected = asked.isProtected;
        return Changed(account);
    }

    [Function("equipmentEquip", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse Equip(Account account, EquipmentEquipRequest asked)
    {
        Equipment own = Of(account);
        if (own.Find(asked.instanceId) is not { } piece)
            return Tell(account, NotYours);
        // The slot is compared as text with the exact name of the piece's own slot, and that same
        // text is stored on the piece below.
        if (asked.slot != $"{EquipmentKind.Of(piece.itemId).Slot}")
            return Tell(account, OtherSlot);
        // A slot holds one piece, so the one worn there is taken off first. If it is the requested
        // piece itself, it stays where it is, as TakeOff would move it to the end of the list.
        if (own.items.Find(other => other.equippedSlot == asked.slot) is { } worn && worn != piece)
            own.TakeOff(worn);
        piece.equippedSlot = asked.slot;
        return Changed(account);
    }

    [Function("equipmentUnequip", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse Unequip(Account account, EquipmentUnequipRequest asked)
    {
        Equipment own = Of(account);
        if (own.Find(asked.instanceId) is not { } piece)
            return Tell(account, NotYours);
        // A piece that isn't worn keeps its place in the list, and the request still succeeds.
        if (piece.equippedSlot.Length > 0)
            own.TakeOff(piece);
        return Changed(account);
    }

    /// <summary>
    /// Handled as a list with one merge. Only this form names a base piece; a batch passes null for
    /// it.
    /// </summary>
    [Function("equipmentMerge", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse Merge(Account account, EquipmentMergeRequest asked) =>
        Merge(
            account,
            [
                new()
                {
                    instanceIdsToRemove = asked.instanceIdsToRemove,
                    newItemId = asked.newItemId,
                    currentRarity = asked.currentRarity,
                },
            ],
            asked.baseInstanceId
        );

    [Function("equipmentMergeBatch", Again = nameof(TellNow), Fresh = "items")]
    static EquipmentMutationResponse MergeBatch(Account account, EquipmentMergeBatchRequest asked) =>
        asked.merges.Count > MostAtOnce ? Tell(account, TooHigh) : Merge(account, asked.merges, null);

    [Function("equipmentUpgrade", Again = nameof(TellNow))]
    static EquipmentUpgradeResponse Raise(Account account, EquipmentUpgradeRequest asked)
    {
        Equipment own = Of(account);
        if (Requests.Named<EquipmentType>(asked.slot) is not { } slot)
            return Levels(account, OtherSlot);
        int level = own.slotLevels[slot];
        // Below 1 a step would leave or lower the level. The upper limit is compared with the
        // steps that remain, so a huge delta can't overflow a sum: at 3 levels below the maximum,
        // 3 passes and 4 is refused.
        if (asked.delta < 1 || asked.delta > EquipmentSlotUpgradeCostConfig.MaxLevel - level)
            return Levels(account, TooHigh);
        long price = account
            .Content.Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName)
            .GetTotalCostForSteps(level, asked.delta);
        // The total is a long but the purse is changed by an int. A price that doesn't fit throws
        // here, before the level is raised, instead of wrapping round to a wrong amount.
        bool isPaid = Purse.TryChange(account, SlotPrice, -checked((int)price), "equipment_slot");
        if (!isPaid)
            return Levels(account, TooDear);
        // Raised only after the payment has succeeded, so a refused payment leaves the level as it
        // was.
        own.slotLevels[slot] = level + asked.delta;
        own.Note(account);
        return Levels(account);
    }

    /// <summary>
    /// Make returns null when the merges were done and an error code otherwise; only the first case
    /// updates the time of the last change.
    /// </summary>
    static EquipmentMutationResponse Merge(Account account, List<EquipmentMergeBatchEntry> merges, string? main) =>
        EquipmentMerges.Make(account, merges, main) is { } refusal ? Tell(account, refusal) : Changed(account);

    /// <summary>
    /// For handlers that have changed something. Refusals go straight to Tell, which leaves the
    /// time as it is.
    /// </summary>
    static EquipmentMutationResponse Changed(Account account)
    {
        Of(account).Note(account);
        return Tell(account);
    }

    /// <summary>
    /// An empty error means success, so ok and error can't contradict each other.
    /// </summary>
    static EquipmentMutationResponse Tell(Account account, string error = "") =>
        TellNow(account, new EquipmentMutationResponse { ok = error.Length == 0, error = error });

    /// <summary>
    /// Fills in the current state. That is done for repeated answers too, since an old list would undo later changes in
    /// the game.
    /// </summary>
    static EquipmentMutationResponse TellNow(Account account, EquipmentMutationResponse first)
    {
        // Only the state is overwritten; ok and error keep the values of the answer that is passed
        // in, so a repeated request still learns how the first one ended.
        Equipment own = Of(account);
        first.items = own.items;
        first.slotLevels = own.slotLevels;
        first.hasPhantasmStoneBalance = true;
        first.phantasmStone = Purse.Of(account)[MergePrice];
        return first;
    }

    /// <summary>
    /// Answers to an upgrade carry the slot levels and the balance of the currency that pays for
    /// them, but no pieces. The type of the answer selects the matching TellNow.
    /// </summary>
    static EquipmentUpgradeResponse Levels(Account account, string error = "") =>
        TellNow(account, new EquipmentUpgradeResponse { ok = error.Length == 0, error = error });

    /// <inheritdoc cref="TellNow(Account, EquipmentMutationResponse)"/>
    static EquipmentUpgradeResponse TellNow(Account account, EquipmentUpgradeResponse first)
    {
        first.slotLevels = Of(account).slotLevels;
        first.grindstone = Purse.Of(account)[SlotPrice];
        return first;
    }

    /// <summary>Takes a piece off, and moves it to the end of the list as the game does.</summary>
    void TakeOff(EquipmentEntryFb piece)
    {
        // The piece must be in the list already. It is removed before it is added, or it would be
        // listed twice. Noting the time is left to the caller.
        piece.equippedSlot = "";
        items.Remove(piece);
        items.Add(piece);
    }

    /// <summary>
    /// Has to follow each change of the pieces or slot levels, since the time that
    /// equipmentGetState reports is set only here.
    /// </summary>
    void Note(Account account) => updatedAtUtc = account.NowText;
}
