namespace Server;

/// <summary>
/// The stones that the account owns. Every answer contains all of them. <see cref="StoneRolls"/> changes their options.
/// </summary>
sealed class Stones
{
    public const string NotYours = "ERR_STONE_NOT_FOUND",
        NoSuchOption = "ERR_INVALID_OPTION";
    const string Protected = "ERR_STONE_PROTECTED",
        IsSet = "ERR_STONE_EQUIPPED",
        NoSuchStone = "ERR_INVALID_ITEM",
        NoSuchSlot = "ERR_INVALID_SLOT",
        Full = "ERR_INVENTORY_FULL",
        NotThere = "PERMISSION_DENIED";
    const int NoSlot = -1;

    public List<StoneEntryFb> items = [];

    /// <summary>
    /// Rerolls that are paid for but not finished, by stone, each with the number of options that are locked.
    /// </summary>
    public Dictionary<string, int> paidRolls = [];
    public string updatedAtUtc = "";

    public static Stones Of(Account account) => account.Get<Stones>();

    public StoneEntryFb? Find(string instanceId) => items.Find(stone => stone.instanceId == instanceId);

    /// <summary>The answer to a request that has changed the stones.</summary>
    public static StoneMutationResponse Changed(Account account)
    {
        Of(account).updatedAtUtc = account.NowText;
        return Tell(account);
    }

    /// <param name="error">Why the request is refused; empty if it isn't.</param>
    public static StoneMutationResponse Tell(Account account, string error = "") =>
        TellNow(account, new() { ok = error.Length == 0, error = error });

    /// <summary>
    /// Fills in the current state. That is done for repeated answers too, since an old list would undo later changes in
    /// the game.
    /// </summary>
    public static StoneMutationResponse TellNow(Account account, StoneMutationResponse first)
    {
        first.items = Of(account).items;
        first.stoneShardFinalCount = Rewards.CountOf(account, ItemIDType.StoneShard);
        return first;
    }

    static StoneBag BagOf(Account account) => account.Content.Get<StoneBag>(StoneBag.ResourceName);

    [Function("stoneGetState")]
    static StoneStateResponse Get(Account account) =>
        new() { items = Of(account).items, updatedAtUtc = Of(account).updatedAtUtc };

    /// <summary>Adds a stone that the player has found in the hidden mine.</summary>
    [Function("stoneAdd", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Add(Account account, StoneAddRequest asked)
    {
        Stones own = Of(account);
        var rarity = (ItemRarity)asked.rarity;
        if (!Enum.IsDefined(rarity) || asked.itemId != StonePromotion.ItemIdOf(rarity))
            return Tell(account, NoSuchStone);
        if (
            asked.subOptions.Count > StonePromotion.OptionsOf(rarity)
            || !asked.subOptions.TrueForAll(option => StoneRolls.IsPossible(account, rarity, option))
        )
            return Tell(account, NoSuchOption);
        if (own.items.Count >= BagOf(account).room)
            return Tell(account, Full);
        if (!account.IsDeveloper && !Mine.TryFindStone(account, rarity))
            return Tell(account, NotThere);
        own.items.Add(
            new()
            {
                instanceId = $"{Guid.NewGuid()}",
                itemId = asked.itemId,
                rarity = asked.rarity,
                optionLocks = [.. new bool[StoneSettings.LockedOptions]],
                subOptions = asked.subOptions,
            }
        );
        return Changed(account);
    }

    /// <summary>Gives nothing, since a device could claim to have any stones.</summary>
    [Function("stoneSeedIfEmpty", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Seed(Account account, StoneSeedIfEmptyRequest asked) => Tell(account);

    [Function("stoneEquip", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Equip(Account account, StoneEquipRequest asked)
    {
        Stones own = Of(account);
        if (own.Find(asked.instanceId) is not { } stone)
            return Tell(account, NotYours);
        if (asked.slotIndex is < 0 or >= StoneSettings.WornStones)
            return Tell(account, NoSuchSlot);
        if (own.items.Find(other => other.equipSlotIndex == asked.slotIndex) is { } before && before != stone)
            own.TakeOut(before);
        stone.isEquipped = true;
        stone.equipSlotIndex = asked.slotIndex;
        return Changed(account);
    }

    [Function("stoneUnequip", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Unequip(Account account, StoneUnequipRequest asked)
    {
        Stones own = Of(account);
        if (own.Find(asked.instanceId) is not { } stone)
            return Tell(account, NotYours);
        if (stone.isEquipped)
            own.TakeOut(stone);
        return Changed(account);
    }

    [Function("stoneSetProtected", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Protect(Account account, StoneSetProtectedRequest asked)
    {
        if (Of(account).Find(asked.instanceId) is not { } stone)
            return Tell(account, NotYours);
        stone.isProtected = asked.isProtected;
        return Changed(account);
    }

    [Function("stoneSetOptionLocks", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse Lock(Account account, StoneSetOptionLocksRequest asked)
    {
        if (Of(account).Find(asked.instanceId) is not { } stone)
            return Tell(account, NotYours);
        stone.optionLocks =
        [
            .. Enumerable
                .Range(0, StoneSettings.LockedOptions)
                .Select(place => place < stone.subOptions.Count && asked.optionLocks.ElementAtOrDefault(place)),
        ];
        return Changed(account);
    }

    [Function("stoneDisassemble", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse BreakUp(Account account, StoneDisassembleRequest asked) =>
        Of(account).Find(asked.instanceId) switch
        {
            null => Tell(account, NotYours),
            { isProtected: true } => Tell(account, Protected),
            { isEquipped: true } => Tell(account, IsSet),
            var stone => BreakUp(account, [stone]),
        };

    /// <summary>Breaks up all stones of these rarities that are neither protected nor worn.</summary>
    [Function("stoneDisassembleBatch", Again = nameof(TellNow), Fresh = "items")]
    static StoneMutationResponse BreakUp(Account account, StoneDisassembleBatchRequest asked) =>
        BreakUp(
            account,
            Of(account)
                .items.FindAll(stone =>
                    asked.rarities.Contains(stone.rarity) && stone is { isProtected: false, isEquipped: false }
                )
        );

    static StoneMutationResponse BreakUp(Account account, List<StoneEntryFb> gone)
    {
        Stones own = Of(account);
        int shards = gone.Sum(stone => BagOf(account).ShardsOf((ItemRarity)stone.rarity));
        own.items.RemoveAll(gone.Contains);
        foreach (StoneEntryFb stone in gone)
            own.paidRolls.Remove(stone.instanceId);
        Inventory.Of(account).Add(ItemIDType.StoneShard, shards);
        StoneMutationResponse answer = Changed(account);
        answer.grantedShardCount = shards;
        answer.removedCount = gone.Count;
        return answer;
    }

    /// <summary>Takes a stone out of its slot, and moves it to the end of the list as the game does.</summary>
    void TakeOut(StoneEntryFb stone)
    {
        stone.isEquipped = false;
        stone.equipSlotIndex = NoSlot;
        items.Remove(stone);
        items.Add(stone);
    }
}
