/// <summary>Spends everything that a regular player owns, and gives him the best equipment.</summary>
sealed class RegularSpending(Regular regular)
{
    /// <summary>
    /// Three of ten crystal stones are meant for hero rolls. MostOpened limits the requests for
    /// each kind of ticket or box, even if the server would grant more.
    /// </summary>
    const int StonesForHeroesOf10 = 3,
        MostOpened = 40;

    static readonly string[] _tickets =
    [
        "EquipmentTicketNormal",
        "EquipmentTicketAdvanced",
        "EquipmentTicketRare",
        "EquipmentTicketEpic",
    ];
    static readonly string[] _boxes =
    [
        "UnknownEquipmentNormal",
        "UnknownEquipmentAdvanced",
        "UnknownEquipmentRare",
        "UnknownEquipmentEpic",
    ];

    /// <summary>What he buys at the exchange each day. Some offers are bought several times.</summary>
    static readonly string[] _offers =
    [
        "universal_phantasm_stone",
        "universal_phantasm_stone",
        "universal_crystal_stone",
        "universal_crystal_stone",
        "universal_crystal_stone",
    ];

    /// <summary>
    /// The order matters. Draw spends the CrystalStone balance that BuyStones raises, pieces from
    /// boxes must be there before they can be merged, and equipment is worn last because a merge
    /// removes pieces and puts another in their place. Stones and star seeds are left out:
    /// WearStones and SpendSeeds are called on their own.
    /// </summary>
    public void Spend()
    {
        BuyStones();
        Draw();
        OpenBoxes();
        RaiseHeroes();
        // One call makes at most one merge and reads the pieces anew, so a merged piece can take
        // part in the next round. It ends when no piece finds an accepted merge.
        while (Merge()) { }
        WearEquipment();
    }

    /// <summary>Inserts the rarest stones, breaks up the others, and refines the inserted ones.</summary>
    public void WearStones()
    {
        StoneManager stones = regular.Driver.Find<StoneManager>();
        // A locked slot or an empty inventory is passed over. Only a strictly rarer stone replaces
        // the one in the slot, so equal rarity changes nothing.
        for (int slot = 0; slot < StoneManager.EquipSlotCount; slot++)
            if (
                stones.IsEquipSlotUnlocked(slot)
                && stones.Inventory.MaxBy(static stone => stone.CurrentRarity) is { } best
                && (stones.GetEquipped(slot) is not { } set || set.CurrentRarity < best.CurrentRarity)
            )
                stones.Equip(best, slot);
        // The stones just put in are still pending changes. They are flushed before the next call
        // breaks up stones of every rarity index, from 0 to RarityCount - 1.
        regular.Until(stones.FlushPendingMutationsAsync(timeoutMs: 5000), "the stones");
        regular.Until(
            stones.DisassembleBatchAsync([.. Enumerable.Range(0, StoneSettings.RarityCount)]),
            "the broken stones"
        );
        // The ids are copied into an array first, because Refine changes stones while this loop
        // runs. Empty slots drop out with OfType, and the rarest stone comes first, so it has the
        // first claim on the shards.
        foreach (
            string id in stones
                .EquippedSlots.OfType<StoneInstance>()
                .OrderByDescending(static stone => stone.CurrentRarity)
                .Select(static stone => stone.InstanceID)
                .ToArray()
        )
            while (Refine(stones, id)) { }
    }

    /// <summary>Spends all star seeds, on attack and health in turn.</summary>
    public void SpendSeeds()
    {
        AstraManager astra = regular.Driver.Find<AstraManager>();
        while (true)
        {
            // A milestone gate blocks upgrades, so it is acknowledged before CanExecuteUpgrade is
            // asked. Otherwise the method could return with seeds left.
            if (astra.IsUpgradeBlockedByMilestoneGate())
                astra.AcknowledgeCurrentMilestoneGate();
            // The lower level goes first and a tie goes to attack: from 0 and 0 the levels become
            // 1 and 0, then 1 and 1, then 2 and 1.
            AstraStatType stat = astra.AttackLevel <= astra.HpLevel ? AstraStatType.Attack : AstraStatType.Hp;
            if (!astra.CanExecuteUpgrade(stat))
                return;
            Task<bool> raised = astra.TryUpgradeStatAsync(stat);
            // Reading Result of an unfinished task would block this thread, so the wait has to
            // come first.
            regular.Until(raised, "Astra");
            if (!raised.Result)
                return;
        }
    }

    void BuyStones()
    {
        // The answers are ignored, so a refused offer doesn't keep him from the next one. An offer
        // listed three times makes three requests of quantity 1.
        foreach (string offer in _offers)
            Ask<ShopExecuteExchangeResponseFb>(
                "gameShopExecuteExchange",
                new ShopExecuteExchangeRequestFb
                {
                    exchangeId = offer,
                    pageId = "universal-fragments",
                    quantity = 1,
                    idempotencyKey = Key(),
                }
            );
        int price = regular
            .Driver.Content.Get<Economy>(Economy.ResourceName)
            .shop.First(good => good.item == ItemIDType.CrystalStone)
            .gems;
        // The balance is read after the exchanges. With 250 gems and a price of 100 he asks for 2
        // stones in one request; with fewer than 100 he asks for none.
        if (regular.Balance("StarGem") / price is > 0 and var stones)
            Ask<WalletBuyShopItemResponse>(
                "walletBuyShopItemSecure",
                new WalletBuyShopItemRequest
                {
                    itemType = "CrystalStone",
                    quantity = (int)stones,
                    idempotencyKey = Key(),
                }
            );
    }

    void Draw()
    {
        // The division drops the remainder: 25 stones give 75 / 10 = 7 rolls, and 3 stones give 0,
        // which skips the request. There is one request of at most 10, so 50 stones give 10 rolls
        // and not 15.
        int forHeroes = (int)regular.Balance("CrystalStone") * StonesForHeroesOf10 / 10;
        if (forHeroes > 0)
            Ask<GachaCharacterRollResponse>(
                "gameGachaRollCharacter",
                new GachaCharacterRollRequest { count = Math.Min(10, forHeroes), idempotencyKey = Key() }
            );
        // The balance is read again before each roll, so the count never exceeds what is left.
        // With 18 stones, at one stone a roll, he asks for 10 and then for 8. A refusal ends the
        // loop even if stones remain.
        while (
            (int)regular.Balance("CrystalStone") is > 0 and var left
            && Ask<GachaRollResponse>(
                "gachaRoll",
                new GachaRollRequest
                {
                    count = Math.Min(10, left),
                    category = "All",
                    idempotencyKey = Key(),
                }
            )
                is { ok: true }
        ) { }
    }

    void OpenBoxes()
    {
        foreach (string ticket in _tickets)
            Repeat(() =>
                Ask<GachaOpenEquipmentTicketResponse>(
                    "gachaOpenEquipmentTicket",
                    new GachaOpenEquipmentTicketRequest
                    {
                        ticketItemType = ticket,
                        count = 1,
                        idempotencyKey = Key(),
                    }
                )
                    is { ok: true }
            );
        foreach (string box in _boxes)
            Repeat(() =>
                Ask<GachaOpenUnknownEquipmentResponse>(
                    "gachaOpenUnknownEquipment",
                    new GachaOpenUnknownEquipmentRequest
                    {
                        unknownItemType = box,
                        count = 1,
                        idempotencyKey = Key(),
                    }
                )
                    is { ok: true }
            );

        static void Repeat(Func<bool> isGranted)
        {
            // The limit is checked before the request, so there are at most MostOpened requests.
            // The first refusal, such as for a kind he has none of, ends it sooner.
            for (int i = 0; i < MostOpened && isGranted(); i++) { }
        }
    }

    void RaiseHeroes()
    {
        for (int type = 0; type < (int)PlayerType.Total; type++)
        {
            // The answer is ignored on purpose of the flow: a hero who is already unlocked may be
            // refused here and must still get his breakthroughs below.
            Ask<CharactersAuthorityResponse>(
                "gameCharactersUnlock",
                new CharactersTypeRequest { characterType = type, idempotencyKey = Key() }
            );
            while (
                Ask<CharactersAuthorityResponse>(
                    "gameCharactersBreakthrough",
                    new CharactersTypeRequest { characterType = type, idempotencyKey = Key() }
                )
                    is { ok: true }
            ) { }
        }
    }

    /// <summary>Puts the best piece into each slot, and upgrades the slots in turn.</summary>
    void WearEquipment()
    {
        // Each slot gets at most one request, and none when the pattern shows that its best piece
        // is already worn.
        foreach (
            IGrouping<EquipmentType, EquipmentEntryFb> slot in regular
                .Pieces()
                .GroupBy(piece => EquipmentKind.Of(piece.itemId).Slot)
        )
            if (slot.MaxBy(Worth) is { equippedSlot: "" } best)
                Ask<EquipmentMutationResponse>(
                    "equipmentEquip",
                    new EquipmentEquipRequest
                    {
                        instanceId = best.instanceId,
                        slot = $"{slot.Key}",
                        idempotencyKey = Key(),
                    }
                );
        // The levels are read anew each time, so the lowest slot always comes next: 3, 1, 2
        // becomes 3, 2, 2. The first refusal ends the upgrades for all slots.
        while (
            Ask<EquipmentUpgradeResponse>(
                "equipmentUpgrade",
                new EquipmentUpgradeRequest
                {
                    slot = regular.SlotLevels().MinBy(slot => slot.Level).Name,
                    delta = 1,
                    idempotencyKey = Key(),
                }
            )
                is { ok: true }
        ) { }
    }

    /// <summary>Rolls new options for a stone, and takes them when they are better.</summary>
    /// <returns>False when he can't pay any more.</returns>
    bool Refine(StoneManager stones, string id)
    {
        // The stone is looked up by id on each call, because the call before may have changed it.
        if (!stones.TryGetByInstanceId(id, out StoneInstance? stone))
            return false;
        // A promotion goes before any reroll and skips the shard check below. Its result decides
        // whether the caller tries again.
        if (stones.TryBuildPromoteNewOption(stone, out StoneSubOption more))
        {
            Task<bool> lifted = stones.PromoteAsync(id, more);
            regular.Until(lifted, "the lifted stone");
            return lifted.Result;
        }
        // A price equal to the shards he owns is still paid. The same 0 goes into the charge
        // below, which keeps the checked price in step with it.
        if (
            !StoneRerollCostTable.TryGetCost(stone.CurrentRarity, 0, out int price)
            || price > regular.Save.Server.stoneShard
        )
            return false;
        Task<int> paid = stones.RerollChargeAsync(id, 0, Key());
        regular.Until(paid, "the price of a stone");
        // The price is paid before the options are known. The stone is then fetched again, so that
        // the preview builds on its state after the charge.
        if (
            paid.Result <= 0
            || !stones.TryGetByInstanceId(id, out stone)
            || !stones.TryBuildRerollPreview(stone, null, out List<StoneSubOption>? rolled)
        )
            return false;
        // Only a strictly higher sum is applied. An attack option of rarity 1 counts 1 * 2 + 3 = 5
        // and beats another stat of rarity 2, which counts 4.
        if (rolled.Sum(Worth) > stone.SubOptions.Sum(Worth))
            regular.Until(stones.RerollApplyAsync(id, null, rolled, null, Key()), "the new options of a stone");
        // True even when the old options stay, since the charge went through. The caller's loop
        // ends when the shards no longer cover the price.
        return true;
    }

    /// <summary>Attack and health are worth more than other stats.</summary>
    static int Worth(StoneSubOption option) =>
        (int)option.optionRarity * 2 + (option.statType is StatType.Attack or StatType.Hp ? 3 : 0);

    /// <summary>Merges the least valuable piece that can be merged.</summary>
    /// <returns>True when there may be more to merge.</returns>
    bool Merge()
    {
        List<EquipmentEntryFb> all = regular.Pieces();
        // Any does the work here: it tries pieces from the least worth upwards and stops at the
        // first merge that succeeds. A piece whose merge fails just gives way to the next.
        return all.OrderBy(Worth).Any(main => !IsKept(main, all) && TryMerge(main, all));
    }

    /// <summary>Spare pieces of high worth are kept as material for the best one of their slot.</summary>
    static bool IsKept(EquipmentEntryFb piece, List<EquipmentEntryFb> all) =>
        piece.currentRarity >= (int)ItemRarity.Unique
        && all.Exists(other =>
            EquipmentKind.Of(other.itemId).Slot == EquipmentKind.Of(piece.itemId).Slot && Worth(other) > Worth(piece)
        );

    bool TryMerge(EquipmentEntryFb main, List<EquipmentEntryFb> all)
    {
        EquipmentGrowth growth = regular.Driver.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName);
        EquipmentKind kind = EquipmentKind.Of(main.itemId);
        EquipmentPart part = PartOf(main);
        EquipmentMerge merge = growth.MergeOf(part.Rarity, part.Tier);
        // Zero materials means that this rarity and tier has no merge. The price is looked up only
        // once a next kind is known to exist.
        if (
            merge.Materials == 0
            || growth.Next(kind) is not { } next
            || regular.Balance("PhantasmStone") < growth.PriceOf(kind)
        )
            return false;
        // Materials are taken in list order, not by worth, and IsKept isn't asked: it protects a
        // piece only from being the main one.
        List<string> others =
        [
            .. all.Where(other => other != main && merge.Fits(part, PartOf(other)))
                .Take(merge.Materials)
                .Select(other => other.instanceId),
        ];
        // Nothing is sent unless the full number was found. The main piece is also among the
        // removed ones, because the result is a new item and not a changed one.
        return others.Count == merge.Materials
            && Ask<EquipmentMutationResponse>(
                "equipmentMerge",
                new EquipmentMergeRequest
                {
                    baseInstanceId = main.instanceId,
                    instanceIdsToRemove = [main.instanceId, .. others],
                    newItemId = next.ItemId,
                    currentRarity = (int)next.Rarity,
                    idempotencyKey = Key(),
                }
            )
                is { ok: true };
    }

    static EquipmentPart PartOf(EquipmentEntryFb piece) =>
        new(
            piece.itemId,
            EquipmentKind.Of(piece.itemId).Slot,
            (ItemRarity)piece.currentRarity,
            EquipmentKind.Of(piece.itemId).Tier
        );

    /// <summary>
    /// Rarity outweighs tier while tiers stay below 10: rarity 3 with tier 2 is worth 32, rarity 4
    /// with tier 0 is worth 40.
    /// </summary>
    static int Worth(EquipmentEntryFb piece) => piece.currentRarity * 10 + EquipmentKind.Of(piece.itemId).Tier;

    /// <summary>
    /// The answer can be null. The pattern { ok: true } treats that like a refusal, which ends the
    /// loops built on it.
    /// </summary>
    T? Ask<T>(string function, object? request)
        where T : class, new() => regular.Ask<T>(function, request);

    /// <summary>
    /// Called anew for each request, because a server may take a repeated idempotency key for a
    /// retry and not carry out the second purchase.
    /// </summary>
    string Key() => regular.Key();
}
