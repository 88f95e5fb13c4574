/*
 * Keeps the books for a trial that spends things. The constructor settles open calls and notes
 * counts, worth of pieces and satiety; the trial then reports throws through ThrowAway. Compare
 * settles again, notes what is left, and checks the screen, a fresh load from the server and
 * finally the balance of spent against gained. Lost depends on _left, so it can be asked only once
 * Compare has begun its count.
 */
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Counts what a player has at first, and checks at the end that screens, save and server agree on what is left, and
/// that everything he has used has brought its worth.
/// </summary>
sealed class ThingCounts
{
    readonly GameDriver _driver;
    readonly EquipmentManager _equipment;
    readonly Findings _wrong;
    readonly Dictionary<ItemIDType, int> _before;
    /// <summary>
    /// What the pieces were worth at first, in pieces and in stones paid, so that merged ones can
    /// be compared with plain ones.
    /// </summary>
    readonly (int Pieces, int Stones) _worth;
    readonly int _fullness;

    /// <summary>
    /// How many of each item he can have thrown away at most: the server may never have heard of some presses.
    /// </summary>
    readonly Dictionary<ItemIDType, int> _thrownAway;

    /// <summary>How many of each item are left at the end.</summary>
    Dictionary<ItemIDType, int> _left;

    /// <param name="thrown">Which of the items he may throw away.</param>
    public ThingCounts(GameDriver driver, IEnumerable<ItemIDType> items, IEnumerable<ItemIDType> thrown, Findings wrong)
    {
        _driver = driver;
        _wrong = wrong;
        _equipment = driver.Find<EquipmentManager>();
        // Comes before the first count, because an answer still on its way would later look like a
        // loss or a gain. It needs _driver to be set.
        Settle();
        // These keys fix which items are counted later on; Lost throws for others.
        _before = items.ToDictionary(static item => item, CountOf);
        _thrownAway = thrown.ToDictionary(static item => item, static _ => 0);
        // Worth adds up without a starting value and throws on an empty list, so the player must
        // own at least one piece by now.
        _worth = Worth();
        _fullness = driver.Find<SaveLoadDataManager>().Server.satiety;
    }

    /// <summary>
    /// Worn pieces count too, so putting one on or off changes neither worth nor ownership.
    /// </summary>
    IEnumerable<EquipmentInstance> Pieces => _equipment.Inventory.Concat(_equipment.EquippedItems.Values);

    /// <summary>
    /// Adds to an upper limit. An item that wasn't named to the constructor as thrown throws here.
    /// </summary>
    public void ThrowAway(ItemIDType item, int most) => _thrownAway[item] += most;

    /// <summary>
    /// Positive when items are gone, negative when there are more than at first.
    /// </summary>
    public int Lost(ItemIDType item) => _before[item] - _left[item];

    /// <summary>Compares all counts, after waiting for all answers.</summary>
    public void Compare()
    {
        Settle();
        _left = Counts();
        // The order matters: the screen is compared before the reload could correct it, and the
        // balance comes last, so it uses the pieces as the server has them.
        CompareShown();
        CompareWithServer();
        CompareCounts();
    }

    void CompareShown()
    {
        CollectionUI things = Popups.Get<CollectionUI>();
        if (!things.IsOpen)
            things.Show();
        _driver.Run(1);
        // Empty cells and items that aren't counted are passed over.
        for (int place = 0; place < things.slotContainer.Count; place++)
            if (
                _driver.RowOf<CollectionSlotUI>(things.slotContainer, place) is { ItemData: { } shown } cell
                && _left.TryGetValue((ItemIDType)shown.itemID, out int count)
            )
                _wrong.Expect(
                    cell.cell.countText.Value == CollectionSlotUI.FormatQuantity(count),
                    $"{shown.Name} is shown as {cell.cell.countText.Value} and there are {count}"
                );
    }

    void CompareCounts()
    {
        (int Pieces, int Stones) worth = Worth();
        // Merging must keep the worth in pieces, so only opened boxes may raise it: with three
        // boxes gone it has to be exactly 3 higher, whatever was merged since.
        int boxes = Lost(ItemIDType.UnknownEquipmentNormal),
            paid = worth.Stones - _worth.Stones;
        _wrong.Expect(
            worth.Pieces - _worth.Pieces == boxes,
            $"{boxes} boxes are gone, and pieces are worth {worth.Pieces - _worth.Pieces} more"
        );
        // The stones spent on a piece are part of its worth, so the rise in that worth must equal
        // the stones gone.
        _wrong.Expect(
            Lost(ItemIDType.PhantasmStone) == paid,
            $"{Lost(ItemIDType.PhantasmStone)} phantasm stones are gone for merges of {paid}"
        );
        // Costs are summed from level 0 to the present level of each slot, so slots must not have
        // been raised before the first count.
        long costs = Enum.GetValues<EquipmentType>()
            .Sum(slot =>
                _driver
                    .Content.Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName)
                    .GetTotalCostForSteps(0, _equipment.GetEquipmentSlotLevel(slot))
            );
        _wrong.Expect(
            Lost(ItemIDType.Grindstone) == costs,
            $"{Lost(ItemIDType.Grindstone)} grindstones are gone for levels of {costs}"
        );
        // Holds only while nothing but food changes the satiety between the two counts.
        int fuller = _driver.Find<SaveLoadDataManager>().Server.satiety - _fullness,
            eaten =
                SatietyRefills.ForPreservedFood.gives * Lost(ItemIDType.PreservedFood)
                + UserCurrencyManager.Rules.stamina.ofChocolate * Lost(ItemIDType.Chocolate);
        _wrong.Expect(fuller == eaten, $"food for {eaten} is gone, and he is fuller by {fuller}");
        // Throws have a range, not an exact number. After presses for 2, 1 and 4, a loss of 0 to 7
        // passes, while 8 or a gain fails.
        foreach ((ItemIDType item, int most) in _thrownAway)
            _wrong.Expect(
                Lost(item) >= 0 && Lost(item) <= most,
                $"{Lost(item)} {item} are gone, and {most} were thrown away"
            );
    }

    static int CountOf(ItemIDType item) => ItemManager.Instance.GetItemCount(item);

    Dictionary<ItemIDType, int> Counts() => _before.Keys.ToDictionary(static item => item, CountOf);

    (int Pieces, int Stones) Worth() =>
        Pieces
            .Select(EquipmentWorth.Of)
            .Aggregate(static (sum, one) => (sum.Pieces + one.Pieces, sum.Stones + one.Stones));

    void Settle() =>
        _driver.Ask(async _ =>
        {
            // Waiting calls are sent first, then interrupted changes to items are recovered, and
            // chocolate is refreshed last.
            await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
            await EquipmentMutationRecovery.RecoverAsync(ItemMutationJournal.Capture());
            await TimedChocolateService.RefreshAsync();
        });

    /// <summary>Loads everything from the server again, which must change nothing.</summary>
    void CompareWithServer()
    {
        // Noted before the reload, which overwrites what the device holds.
        string levelsHere = Levels(),
            piecesHere = Owned();
        _driver.Ask(async _ =>
        {
            await _driver.Find<UserCurrencyManager>().InitializeCurrency();
            await _driver.Find<PersistentItemManager>().SyncInventoryAsync(forceRefresh: true);
            // The levels of the slots come with the pieces.
            _equipment.ApplyServerList(await EquipmentService.GetEquipmentAsync(forceRefresh: true));
        });
        // After the forced sync the local counts are those of the server, so they are compared
        // with the ones noted before.
        foreach ((ItemIDType item, int count) in Counts())
            _wrong.Expect(count == _left[item], $"there were {_left[item]} {item}, and the server has {count}");
        _wrong.Expect(levelsHere == Levels(), $"the slots had {levelsHere}, and at the server {Levels()}");
        _wrong.Expect(piecesHere == Owned(), $"the device had the pieces {piecesHere}, and the server {Owned()}");
    }

    string Levels() => string.Join(' ', Enum.GetValues<EquipmentType>().Select(_equipment.GetEquipmentSlotLevel));

    /// <summary>
    /// Sorted, because the server may list the same pieces in another order.
    /// </summary>
    string Owned() => string.Join(' ', Pieces.Select(static piece => piece.InstanceID).Order(StringComparer.Ordinal));
}
