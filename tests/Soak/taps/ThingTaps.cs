/*
 * Soaks the spending of items and equipment over a bad line. Try has Provide stock the player,
 * lets ThingCounts take its first count, and then repeats Tap, which uses or throws, merges,
 * raises a slot or closes screens. Since the waits between taps are mostly short, actions can
 * overlap with answers still on their way. At the end the line is calmed, open calls get time to
 * finish, and ThingCounts compares everything that was counted.
 */
using Engine;
using OutGame.Auth;

/// <summary>
/// A player uses, throws away, merges and upgrades whatever he has over a bad line, and closes screens meanwhile. At
/// the end <see cref="ThingCounts"/> checks that screens, save and server agree, and that nothing was made, lost or
/// paid twice.
/// </summary>
sealed class ThingTaps(int taps, int seed)
{
    /// <summary>
    /// The first number is how many plain pieces he gets. The second is how long the game runs on
    /// after the last tap, so that late and repeated calls can finish before the comparison.
    /// </summary>
    const int Pieces = 60,
        SecondsUntilAllIsAnswered = 150;

    /// <summary>Buttons that spend something ignore presses for that long after they appear.</summary>
    const float SecondsToSee = 0.5f;

    /// <summary>
    /// This is also the list that ThingCounts counts. What is thrown or used must be in it, and so
    /// must stones and grindstones, because the balance asks for their loss by name.
    /// </summary>
    static readonly IReadOnlyList<(ItemIDType Item, int Count)> _given =
    [
        (ItemIDType.PhantasmStone, 400),
        (ItemIDType.Grindstone, 70_000),
        (ItemIDType.PreservedFood, 3000),
        (ItemIDType.Chocolate, 3000),
        (ItemIDType.UnknownEquipmentNormal, 2000),
        (ItemIDType.EquipmentFragmentNormal, 9),
        (ItemIDType.StarSeed, 5000),
        (ItemIDType.GoldenKey, 2000),
        (ItemIDType.EventCoin, 2000),
        (ItemIDType.FragmentBronik, 2000),
        (ItemIDType.FragmentRumey, 2000),
        (ItemIDType.EquipmentTicketEpic, 2000),
        (ItemIDType.StoneShard, 2000),
        (ItemIDType.CrystalFragment, 2000),
    ];

    /// <summary>What he may throw away. The other items are used for something that is counted as well.</summary>
    static readonly IReadOnlyList<ItemIDType> _thrown =
    [
        ItemIDType.StarSeed,
        ItemIDType.GoldenKey,
        ItemIDType.EventCoin,
        ItemIDType.FragmentBronik,
        ItemIDType.FragmentRumey,
        ItemIDType.EquipmentTicketEpic,
        ItemIDType.StoneShard,
        ItemIDType.CrystalFragment,
    ];

    /// <summary>
    /// Items with a use that the balance can check: food against satiety, boxes against pieces.
    /// </summary>
    static readonly IReadOnlyList<ItemIDType> _used =
    [
        ItemIDType.PreservedFood,
        ItemIDType.Chocolate,
        ItemIDType.UnknownEquipmentNormal,
    ];

    /// <summary>Calls for which the player waits. The server never refuses the others to an honest player.</summary>
    static readonly IReadOnlyCollection<string> _refused =
    [
        "equipmentMerge",
        "equipmentMergeBatch",
        "equipmentUpgrade",
        "inventoryConsumeItems",
        "walletUseChocolate",
        "walletSpendKey",
        "gachaOpenUnknownEquipment",
    ];

    readonly Random _chance = new(seed);
    /// <summary>
    /// Tallies what was tried, not what the server accepted, except for merges, which count once
    /// the screen is merging.
    /// </summary>
    readonly Tally _done = new();
    readonly Findings _wrong = new();
    GameDriver _driver;
    EquipmentManager _equipment;
    PopupCanvasManager _hub;
    /// <summary>
    /// Set only after Provide, so that the gifts belong to the first count and not to the gains.
    /// </summary>
    ThingCounts _counts;

    [Trial(
        "--thing-taps",
        "uses, throws away, merges and upgrades that often over a bad line, and checks that all counts agree "
            + "at the end"
    )]
    public static int Run(int taps = 100, int seed = 1) => new ThingTaps(taps, seed).Try();

    int Try()
    {
        // Kept in a variable because Provide needs it directly, besides the driver.
        var server = new OwnServer();
        using GameDriver driver = _driver = GameDriver.Start("ground", seed: seed, server: server);
        Provide(server);
        _counts = new(_driver, _given.Select(static given => given.Item), _thrown, _wrong);
        _hub = _driver.Find<PopupCanvasManager>();
        for (int tap = 0; tap < taps; tap++)
            Tap();
        // Comes before the long wait, which would otherwise run over a bad line and could leave
        // calls open.
        BadLine.Calm(_driver.Server);
        _driver.Run(SecondsUntilAllIsAnswered);
        _counts.Compare();
        _wrong.TakeErrors(_driver, "the game");
        return _wrong.Tell(
            new
            {
                taps,
                seed,
                done = _done,
                levels = Enum.GetValues<EquipmentType>().Sum(_equipment.GetEquipmentSlotLevel),
                boxes = _counts.Lost(ItemIDType.UnknownEquipmentNormal),
                pieces = _equipment.Inventory.Count + _equipment.EquippedItems.Count,
            }
        );
    }

    void Tap()
    {
        // A change of the line lasts for about twelve taps on average, so several actions meet the
        // same fault.
        if (_chance.Next(12) == 0)
        {
            BadLine.Vary(_driver.Server, _chance);
            _driver.Server.IsRefusing = _chance.Next(8) == 0;
            // Limits the refusals to the listed calls; null lifts that limit when nothing is
            // refused.
            _driver.Server.Troubled = _driver.Server.IsRefusing ? _refused : null;
        }
        switch (_chance.Next(4))
        {
            case 0:
                UseOrThrow();
                break;
            case 1:
                Merge();
                break;
            case 2:
                Raise();
                break;
            default:
                Close();
                break;
        }
        // Mostly under 0.3 seconds, and one time in eight up to 3. So some taps come before the
        // last answer and others after it.
        _driver.Run((float)_chance.NextDouble() * (_chance.Next(8) == 0 ? 3 : 0.3f));
    }

    /// <summary>Gives the player everything that he is going to spend.</summary>
    void Provide(OwnServer server)
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver.SignIn();
        _driver.Put<Player>("warrior", 4, 4);
        _equipment = _driver.Find<EquipmentManager>();
        _equipment.Initialize();
        // The first sync has to be over before pieces are added, or its answer could come in
        // between.
        _driver.StepUntil(() => _equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 20);
        _driver.Ask(_ => server.MarkDeveloper(AuthRuntimeContext.Uid));
        // A missing gift stops the trial at once, as later checks would say little without the
        // item.
        foreach ((ItemIDType item, int count) in _given)
            if (!_driver.Ask(_ => ItemManager.GrantRewardAsync(item, count, "tryout", null)))
                throw new InvalidOperationException($"Nobody gives {item}.");
        // Only unmerged pieces up to that rarity, so that the pieces start alike and leave room
        // for merging.
        EquipmentItem[] plain =
        [
            .. _driver
                .Find<DataManager>()
                .ItemDB.GetItemsByCategory(ItemCategory.Equipment)
                .OfType<EquipmentItem>()
                .Where(static item => item.baseRarity <= ItemRarity.Unique && item.tier == 0),
        ];
        // Steps of 7 spread the choice over the list. With 20 plain pieces the places are 0, 7,
        // 14, 1, 8 and so on; each comes up once in 20, so 60 pieces make three of each, enough
        // alike to merge. A length divisible by 7 would reach only a seventh of the list.
        _driver.Ask(_ =>
            _equipment.AddEquipmentBatchAsync(
                Enumerable.Range(0, Pieces).Select(number => plain[number * 7 % plain.Length])
            )
        );
    }

    void Press(Button button)
    {
        // A player can't press what isn't shown, so hidden buttons are skipped and callers needn't
        // ask first.
        if (button.IsActive)
            button.Press();
    }

    /// <summary>The cell of that record; null when an answer has changed the list in this step.</summary>
    T? CellOf<T>(Rows list, int record)
        where T : Component
    {
        // The list may have shrunk since the caller chose the number. This also covers an empty
        // list, where record 0 is already too high.
        if (record >= list.Count)
            return null;
        try
        {
            return _driver.RowOf<T>(list, record);
        }
        catch (InvalidOperationException)
        {
            return null;
        }
    }

    T Open<T>(Action open)
        where T : PopupUI
    {
        T screen = Popups.Get<T>();
        // A screen below another one ignores presses.
        _driver.StepUntil(
            () => UIManager.Instance.CurrentOpenPopup is not { } top || top == screen,
            maxSeconds: 10,
            () =>
            {
                UIManager.Instance.CurrentOpenPopup?.Close();
                _driver.Step();
            }
        );
        // Opened only when it isn't open already. The result may still be closed if the opening
        // didn't work, so callers have to check it.
        if (screen.IsOpen)
            return screen;
        open();
        _driver.Run(0.3f);
        return screen;
    }

    void UseOrThrow()
    {
        CollectionUI screen = Open<CollectionUI>(_hub.OpenCollection);
        bool isUse = _chance.Next(2) == 0;
        // The kind of action decides the list, so that an item whose use is balanced isn't thrown
        // away.
        ItemIDType item = isUse ? _used[_chance.Next(_used.Count)] : _thrown[_chance.Next(_thrown.Count)];
        if (!screen.IsOpen || !screen.IsActive)
            return;
        // Looks at the cells one by one and stops at the first match. Cells that have vanished
        // give null and don't match. With the item used up, nothing is chosen and the tap ends.
        CollectionSlotUI? chosen = Enumerable
            .Range(0, screen.slotContainer.Count)
            .Select(place => CellOf<CollectionSlotUI>(screen.slotContainer, place))
            .FirstOrDefault(cell => cell?.ItemData?.itemID == (int)item);
        if (chosen is null)
            return;
        // The cell must be pressed first, since the button below acts on the chosen item.
        chosen.cell.button.Press();
        Press(isUse ? screen.useButton : screen.destroyButton);
        // The confirming button in the popup ignores presses until this time is over.
        _driver.Run(SecondsToSee);
        int more = _chance.Next(4);
        if (isUse && Popups.Get<ItemUsePopupUI>() is { IsOpen: true } use)
        {
            // Back to the least amount first, so that the number of presses on plus decides how
            // much is used.
            Press(use.minButton);
            for (int i = 0; i < more; i++)
                Press(use.plusButton);
            _done.Add("uses");
            Press(use.confirmButton);
            // Closed right after confirming, perhaps before the answer is there. The use must
            // count once all the same.
            use.Close();
        }
        else if (!isUse && Popups.Get<DestroyItemPopupUI>() is { IsOpen: true } away)
        {
            for (int i = 0; i < more; i++)
                Press(away.plusButton);
            _done.Add("throws");
            // Noted before the press, whatever becomes of it. Two presses on plus allow for 3
            // items, and if the call gets lost, the limit is merely too high, which ThingCounts
            // permits.
            _counts.ThrowAway(item, 1 + more);
            Press(away.destroyConfirmButton);
        }
        _driver.Run(0.05f);
    }

    void Merge()
    {
        // Half the time the screen opens with a random piece already given, otherwise with none.
        MergeUI screen = Open<MergeUI>(() =>
            _hub.OpenMergeUI(
                _equipment.Inventory.Count > 0 && _chance.Next(2) == 0
                    ? _equipment.Inventory[_chance.Next(_equipment.Inventory.Count)]
                    : null
            )
        );
        if (_chance.Next(10) == 0)
            Press(screen.alwaysVisibleAutoMergeButton);
        // A screen that is still closing can't be opened again.
        if (!screen.IsOpen || !screen.IsActive || _equipment.Inventory.Count == 0)
            return;
        // A piece is chosen first, as the filling below needs one to find materials for.
        if (CellToMerge(screen) is { } cell)
            Press(cell.button);
        Press(screen.mergeButton);
        Press(screen.autoFillButton);
        // Now and then the first material slot is pressed after filling, so that the merge is also
        // tried with changed materials.
        if (_chance.Next(4) == 0)
            Press(screen.anvil.materialSlot1.button);
        // The button ignores presses until the player can have seen the pieces.
        _driver.Run(SecondsToSee);
        Press(screen.topMergeButton);
        // The question has a confirming button of its own, which needs the same patience.
        _driver.Run(SecondsToSee);
        if (Popups.Get<MergeQuestion>() is { IsOpen: true } question)
        {
            Press(question.confirmButton);
            question.Close();
        }
        // Counts only merges that have really begun, not presses that the screen ignored.
        if (screen.IsMerging)
            _done.Add("merges");
        _driver.Run(0.4f);
        Press(screen.resultPanel.resultCloseButton);
    }

    /// <summary>The cell of a random piece, mostly one that has enough others like it.</summary>
    EquipmentSlotUI? CellToMerge(MergeUI screen)
    {
        EquipmentMergeManager rules = _driver.Find<EquipmentMergeManager>();
        IReadOnlyList<EquipmentInstance> all = _equipment.Inventory;
        // Good pieces have enough others that fit as material, not counting themselves. If two are
        // required, three alike are good, since each has 2 others; of two alike each has just 1,
        // and neither is.
        List<EquipmentInstance> good =
        [
            .. all.Where(piece =>
                all.Count(other => other != piece && rules.CanUseMaterial(piece, other))
                >= rules.GetRequiredMaterialCount(piece)
            ),
        ];
        // One time in four a good piece is passed over, so that choices without enough material
        // come up as well.
        EquipmentInstance? wanted = good.Count > 0 && _chance.Next(4) > 0 ? good[_chance.Next(good.Count)] : null;
        EquipmentSlotUI? found = wanted is null
            ? null
            : Enumerable
                .Range(0, all.Count)
                .Select(number => CellOf<EquipmentSlotUI>(screen.slotContainer, number))
                .FirstOrDefault(cell => cell?.Equipment == wanted);
        // Falls back to a random cell when no piece was wanted or its cell has gone. It may still
        // be null, and then the caller presses no cell.
        return found ?? CellOf<EquipmentSlotUI>(screen.slotContainer, _chance.Next(all.Count));
    }

    void Raise()
    {
        SlotEnforceUI screen = Open<SlotEnforceUI>(_hub.OpenSlotEnforceUI);
        Press(screen.tabs[_chance.Next(screen.tabs.Length)].button);
        // One to three presses, as the upper bound of Next is left out. The short pause lets the
        // next press come while the last raise may still be unanswered.
        for (int i = _chance.Next(1, 4); i > 0; i--)
        {
            // Asked before pressing, because the press itself may disable the button.
            if (screen.enforceButton.CanBePressed)
                _done.Add("raises");
            Press(screen.enforceButton);
            _driver.Run(0.1f);
        }
    }

    void Close()
    {
        // The screens have different types, so the cast gives the list a common one. An open
        // screen is closed two times in three, independently of the others, even while its calls
        // are unanswered.
        foreach (
            PopupUI screen in (PopupUI[])
                [
                    Popups.Get<CollectionUI>(),
                    Popups.Get<MergeUI>(),
                    Popups.Get<SlotEnforceUI>(),
                    Popups.Get<RewardPopup>(),
                ]
        )
            if (screen.IsOpen && _chance.Next(3) > 0)
            {
                _done.Add("closed");
                screen.Close();
            }
    }
}
