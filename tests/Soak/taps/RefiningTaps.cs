/*
 * Keeps its own accounts of a player who refines, breaks up and equips stones, and compares them
 * with the server's. PowerCuts provides the lives of the game and calls the overrides here: Begin
 * signs in and settles interrupted rolls, Play provides stones and taps at random, and Compare
 * checks the balance. After each step Look reads the rolled options on the screen, remembers them
 * in _seen and lets Count enter the price in _paid. Both use the roll's charge key, by which a
 * roll is recognized even after a restart.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player presses anything in the screen where stones are refined, over a bad line, closes it at any moment, and the
/// power fails. Each roll must be paid once, rolled options may not change after he has seen them, and no button may
/// stay dead.
/// </summary>
sealed class RefiningTaps(int taps, int seed) : PowerCuts(kills: 0, seed)
{
    const int TapsAGame = 60,
        FewestStones = 12,
        StonesForShards = 20,
        FewestShards = 60_000;
    const float PatienceSeconds = 150;

    readonly Tally _done = new();

    /// <summary>The options that each roll has shown, and what it has cost in this game, both by its key.</summary>
    readonly Dictionary<string, string> _seen = [];
    /// <summary>
    /// Compare sets the prices to 0 but keeps the keys, so a roll that is met again later isn't
    /// charged a second time.
    /// </summary>
    Dictionary<string, int> _paid = [];

    /// <summary>The stones and shards at the beginning of this game.</summary>
    Dictionary<string, StoneEntryFb> _known = [];
    int _shards;
    /// <summary>
    /// All taps of all games together; this decides when the trial has done enough.
    /// </summary>
    int _made;

    [Trial(
        "--refining-taps",
        "presses that many buttons in the screen of stones over a bad line, closes it and cuts the power, and "
            + "checks that each roll is paid once"
    )]
    public static int Run(int taps = 100, int seed = 1) => new RefiningTaps(taps, seed).Try();

    protected override object Figures =>
        new
        {
            taps = _made,
            games = Life,
            done = _done,
            rolls = _seen.Count,
            paid = _paid.Count,
        };

    protected override bool HasDoneEnough => _made >= taps;

    protected override bool IsCompared => true;

    /// <summary>
    /// Each life begins an hour later on the wall clock, which Begin then makes the new game
    /// follow.
    /// </summary>
    protected override void BetweenLives() => Wall.Begin += TimeSpan.FromHours(1);

    protected override void Hear(string error, bool hasPower) => Wrong.Hear(error, hasPower);

    protected override void Begin(GameDriver driver)
    {
        Wall.Follow(driver.Game);
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.SignIn();
        StoneManager stones = driver.Find<StoneManager>();
        stones.Initialize();
        driver.Put<Player>("warrior", 4, 4);
        // The mark needs the id of the account, so it comes after signing in, and it is set only
        // in the first life.
        if (Life == 0)
            driver.Ask(_ => Server.MarkDeveloper(AuthRuntimeContext.Uid));
        // The stones must be initialized by now, as Settle goes through the inventory.
        Settle(driver, stones);
    }

    protected override void Play(GameDriver driver)
    {
        StoneManager stones = driver.Find<StoneManager>();
        Provide(driver, stones);
        // The number lies between 0 and 119 and a game has at most 60 taps, so at least half of
        // the games go without a planned cut.
        int cut = Chance.Next(2 * TapsAGame);
        for (int tap = 0; tap < TapsAGame && _made < taps; tap++, _made++)
        {
            if (tap == cut)
            {
                Device.CutAt(Chance.Next(1, 30));
                _done.Add("cuts");
            }
            if (Chance.Next(6) == 0)
                BadLine.Vary(driver.Server, Chance);
            // This is drawn anew for each tap, so a refusal lasts until the next tap. The calls
            // that change stones are named only while it lasts.
            driver.Server.IsRefusing = Chance.Next(15) == 0;
            driver.Server.Troubled = driver.Server.IsRefusing
                ? ["stoneRerollApply", "stonePromote", "stoneDisassemble", "stoneDisassembleBatch"]
                : null;
            Press(driver, stones);
            // Three times in four fewer than 40 steps pass, so the next tap often meets a roll
            // that is still under way; otherwise up to 399.
            for (int steps = Chance.Next(4) == 0 ? Chance.Next(400) : Chance.Next(40); steps > 0; steps--)
            {
                driver.Step();
                // Looking after each single step finds options that are visible only briefly,
                // since a roll that is never seen here isn't counted as paid by this game.
                Look();
            }
        }
        // When the power is about to fail, some buttons may be dead for a good reason.
        if (Device.Files.CallsLeft == int.MaxValue)
            LookForDeadButtons(driver);
    }

    protected override void Compare(GameDriver driver)
    {
        List<StoneEntryFb> told = driver.Ask(static ct => BackendClients.Stone.GetStateAsync(ct)).items;
        StoneBag worth = driver.Content.Get<StoneBag>(StoneBag.ResourceName);
        // A stone that was known and is gone on the server was broken up, and must have brought
        // the shards that belong to its former rarity. One with a higher rarity is only counted.
        int gained = 0;
        foreach ((string id, StoneEntryFb before) in _known)
            if (told.Find(stone => stone.instanceId == id) is not { } stone)
            {
                gained += worth.ShardsOf((ItemRarity)before.rarity);
                _done.Add("broken");
            }
            else if (stone.rarity > before.rarity)
                _done.Add("risen");
        int spent = _paid.Values.Sum(),
            counted = driver.Find<SaveLoadDataManager>().Server.stoneShard;
        // With 60,000 shards at first, 20 from broken stones and 300 paid, exactly 59,720 must be
        // left. A roll paid twice leaves too few, and one that was never paid leaves too many.
        Expect(
            counted == _shards + gained - spent,
            $"there were {_shards} shards, {gained} came and {spent} were paid, and there are {counted}"
        );
        // What was counted now becomes the new starting point, so a difference is reported once
        // and not again at each later comparison.
        _shards = counted;
        _known = told.ToDictionary(static stone => stone.instanceId);
        _paid = _paid.ToDictionary(static roll => roll.Key, static _ => 0);
    }

    /// <summary>
    /// Waits on a good line until all new stones have arrived, and opens each stone whose roll was interrupted, so that
    /// it is finished.
    /// </summary>
    void Settle(GameDriver driver, StoneManager stones)
    {
        StoneKills.TakeOverFromServer(driver, stones);
        StoneRerollPopupUI screen = Popups.Get<StoneRerollPopupUI>();
        // The list is a copy, because the steps below let the game run, and a change to the
        // inventory would break the loop over it.
        foreach (StoneInstance stone in stones.Inventory.Concat(stones.EquippedSlots.OfType<StoneInstance>()).ToList())
        {
            if (Waiting(stone.InstanceID) is not { } left)
                continue;
            // The roll may have been paid without his having seen it.
            if (left.phase != RerollPhase.Paying)
                Count(left);
            // Paid is as good as settled here, like no entry at all; the loop below waits for one
            // of the two.
            if (left.phase == RerollPhase.Paid)
                continue;
            screen.OpenPopup(stone);
            double end = driver.Game.Clock.RealTime + PatienceSeconds;
            // The wait goes by real time, and the entry is read anew in each pass, because the
            // game changes it while it steps.
            while (driver.Game.Clock.RealTime < end && Waiting(stone.InstanceID) is { phase: not RerollPhase.Paid })
            {
                driver.Step();
                Look();
            }
            Expect(Waiting(stone.InstanceID) is null or { phase: RerollPhase.Paid }, "a roll is never settled");
            _done.Add("settled");
            // A little more time brings the finished options onto the screen, where Look compares
            // them with what was seen before the interruption.
            driver.Run(0.1f);
            Look();
            screen.Close();
            driver.Run(0.4f);
        }
    }

    void Provide(GameDriver driver, StoneManager stones)
    {
        // This is negative when there are more than enough stones, and then the loop grants none.
        int wanted = FewestStones - stones.Inventory.Count;
        for (int i = 0; i < wanted; i++)
            stones.GrantByItemId(StoneManager.StoneItemIdCommon + i % 5, rollSubOptions: true);
        driver.StepUntil(() => stones.Inventory.Count >= FewestStones, maxSeconds: 60);
        // Each pass grants 20 mythic stones and turns them into shards. They must have arrived
        // before the batch starts, as it goes by rarity and takes only what is there.
        while (driver.Find<SaveLoadDataManager>().Server.stoneShard < FewestShards)
        {
            int before = stones.Inventory.Count;
            for (int i = 0; i < StonesForShards; i++)
                stones.GrantByItemId(StoneManager.StoneItemIdMythic, rollSubOptions: false);
            driver.StepUntil(() => stones.Inventory.Count >= before + StonesForShards, maxSeconds: 60);
            driver.Ask(_ => stones.DisassembleBatchAsync([(int)ItemRarity.Mythic]));
        }
        // The starting point is taken last. If it were taken before the granting, the stones
        // broken up above would count as gains of the game.
        _known = driver
            .Ask(static ct => BackendClients.Stone.GetStateAsync(ct))
            .items.ToDictionary(static stone => stone.instanceId);
        _shards = driver.Find<SaveLoadDataManager>().Server.stoneShard;
    }

    /// <summary>
    /// Makes one tap in whatever is open. A popup of rewards is closed first, and the tap then
    /// still goes on. The refining screen comes before the table, which can be open beneath it; if
    /// neither is open, the tap opens the table.
    /// </summary>
    void Press(GameDriver driver, StoneManager stones)
    {
        if (Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
            gifts.Close();
        if (Popups.Get<StoneRerollPopupUI>() is { IsOpen: true } screen)
            PressInRefining(screen);
        else if (Popups.Get<StoneUI>() is { IsOpen: true } table)
            PressAtTable(table, stones);
        else
            driver.Find<PopupCanvasManager>().OpenStoneUI();
    }

    void PressInRefining(StoneRerollPopupUI screen)
    {
        // Of 20 draws, 9 refine, 3 take the new options, 1 keeps the old ones, 3 touch a random
        // lock, 2 upgrade and 2 close the screen.
        switch (Chance.Next(20))
        {
            case < 9:
                screen.refineButton.Press();
                break;
            case < 12:
                // This is asked before the press, since the press itself may disable the button.
                if (screen.selectAfterButton.CanBePressed)
                    _done.Add("taken");
                screen.selectAfterButton.Press();
                break;
            case 12:
                screen.selectBeforeButton.Press();
                break;
            case < 16:
                screen.beforeRows[Chance.Next(screen.beforeRows.Length)].optionLockButton?.Press();
                break;
            case < 18:
                screen.rise.upgradeButton.Press();
                break;
            default:
                _done.Add("closed");
                screen.Close();
                break;
        }
    }

    /// <summary>
    /// Breaks up only plain stones and refines only the others, so that no roll is lost with its stone.
    /// </summary>
    void PressAtTable(StoneUI table, StoneManager stones)
    {
        // Without stones this is null, and the patterns below then don't match.
        StoneInstance? any = stones.Inventory.Count == 0 ? null : stones.Inventory[Chance.Next(stones.Inventory.Count)];
        switch (Chance.Next(12))
        {
            case 0:
                table.equipButton.Press();
                break;
            case 1:
                table.unequipButton.Press();
                break;
            case 2:
                table.protectButton.Press();
                break;
            case 3:
                table.equipSlots[Chance.Next(table.equipSlots.Length)].button.Press();
                break;
            case 4:
                table.Close();
                break;
            // A stone that is rare or protected doesn't fit here and goes to the default, which
            // may refine it. This keeps a stone with an open roll from being broken up, which
            // would leave its price without a stone.
            case 5 when any is { CurrentRarity: < ItemRarity.Rare, IsProtected: false }:
                CellOf(table, any)?.button.Press();
                table.decomposeButton.Press();
                break;
            case 6:
                table.upgradeResult.doneButton.Press();
                break;
            default:
                if (any is { CurrentRarity: >= ItemRarity.Rare })
                    CellOf(table, any)?.button.Press();
                // Refining is tried only if the stone in hand has at least two options.
                if (table.inHand.nameText.IsActive && table.inHand.rows.Count(static row => row.HasOption) > 1)
                    table.refineButton.Press();
                break;
        }
    }

    /// <summary>Compares the rolled options on the screen with what was seen of the same roll before.</summary>
    void Look()
    {
        StoneRerollPopupUI screen = Popups.Get<StoneRerollPopupUI>();
        // There is something to compare only while the new options are on the screen, the power is
        // on, and the journal holds a roll for this stone.
        if (
            !screen.IsActive
            || !screen.selectAfterButton.Object.IsOn
            || screen.MainStone is not { } stone
            || !Device.HasPower
            || Waiting(stone.InstanceID) is not { } roll
        )
            return;
        // The texts are joined in the order of the rows, so two options that change places count
        // as a change too.
        string lines = string.Join(
            '|',
            screen
                .rolled.rows.Where(static row => row.HasOption)
                .Select(static row => $"{row.statText.Value} {row.valueText.Value}")
        );
        // The first sight of a roll stores its lines, and each later one must equal them. The
        // condition is worked out before the message, so the key is there when the message reads
        // it.
        Expect(
            _seen.TryAdd(roll.chargeKey, lines) || _seen[roll.chargeKey] == lines,
            $"{_seen[roll.chargeKey]} became {lines}"
        );
        // While the phase is Paying it isn't certain that the price was taken, so the roll is
        // entered at a later look.
        if (roll.phase != RerollPhase.Paying)
            Count(roll);
    }

    /// <summary>
    /// Enters the price once for each charge key, however often the roll is seen. The price depends
    /// on the rarity before the roll and on the number of locks: with two of them set, GetCost gets
    /// 2.
    /// </summary>
    void Count(PendingReroll roll) =>
        _paid.TryAdd(
            roll.chargeKey,
            StoneRerollCostTable.GetCost(roll.rarityBefore, roll.locks.Count(static isLocked => isLocked))
        );

    void LookForDeadButtons(GameDriver driver)
    {
        // The line must be good and have time to finish what is open, or a button that rightly
        // waits for an answer would count as dead.
        BadLine.Calm(driver.Server);
        for (int steps = (int)(PatienceSeconds * Clock.StepsPerSecond); steps > 0; steps--)
        {
            driver.Step();
            // Rolls that arrive during this wait must be compared and counted like the others.
            Look();
        }
        StoneRerollPopupUI screen = Popups.Get<StoneRerollPopupUI>();
        StoneUI table = Popups.Get<StoneUI>();
        if (screen.IsOpen)
        {
            Expect(
                screen.refineButton.CanBePressed || screen.reasonText.Value.Length > 0,
                "nothing can be refined, and nobody says why"
            );
            // New options that are visible must leave a way on: either they can be taken, or the
            // player can refine again.
            Expect(
                !screen.selectAfterButton.IsActive
                    || screen.selectAfterButton.CanBePressed
                    || screen.refineButton.CanBePressed,
                "new lines can't be chosen"
            );
        }
        else if (table is { IsOpen: true, inHand.Object.IsOn: true } && !Popups.Get<RewardPopup>().IsOpen)
            Expect(table.refineButton.CanBePressed && table.protectButton.CanBePressed, "the table is dead");
    }

    void Expect(bool isRight, string problem) => Wrong.Expect(isRight, $"game {Life}, tap {_made}: {problem}");

    /// <summary>
    /// Reads the journal anew at each call, so the answer shows the phase of this moment. Null
    /// means that no roll is open for the stone.
    /// </summary>
    static PendingReroll? Waiting(string stone) =>
        ItemMutationJournal.TryRead(ItemMutationJournal.Capture(), "stone-reroll:" + stone, out PendingReroll? roll)
            ? roll
            : null;

    /// <returns>Null when the stone isn't visible.</returns>
    static StoneInventorySlotUI? CellOf(StoneUI table, StoneInstance stone)
    {
        List<StoneInventorySlotUI> cells = [];
        table.slotContainer.Object.GetAllInChildren(cells);
        // The stones are compared by their id, so the cell is found even if it holds another
        // object for the same stone.
        return cells.Find(cell => cell.Stone?.InstanceID == stone.InstanceID);
    }
}
