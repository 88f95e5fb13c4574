/*
 * Changes stones at random in one game after the other and checks the result against a remembered
 * stock. Begin finishes a roll that was left on the disk and then loads the server's state; Play
 * fills up the stones, lets StoneStock remember them and makes the changes; Compare asks
 * StoneStock what is missing. StoneRolls makes the rolls and remembers the paid ones, which
 * StoneStock needs for its sums. Both share _busy with this class, or work from it through the
 * rolls, and outlive the single games.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player finds, inserts, locks, rolls, promotes and breaks up stones at random over a bad line, until the power
/// fails. After each restart the device must have what the server has, and every stone and shard must be accounted for.
/// </summary>
sealed class StoneKills(int kills, int changes, int seed) : PowerCuts(kills, seed)
{
    const int MostStones = 60,
        FewestShards = 5000;

    readonly Tally _done = new();

    /// <summary>Stones that are being changed in this game.</summary>
    readonly HashSet<string> _busy = [];

    int _made;
    StoneRolls _rolls;
    StoneStock _stock;
    Player _hero;

    [Trial(
        "--stones",
        "cuts the power while a player changes his stones over a bad line, and checks that all of them are still there"
    )]
    public static int Run(int kills = 3, int changes = 40, int seed = 1) => new StoneKills(kills, changes, seed).Try();

    protected override object Figures => new { changes = _made, done = _done };
    protected override bool IsCompared => true;

    protected override void BetweenLives() => Wall.Begin += TimeSpan.FromHours(1);

    protected override void Hear(string error, bool hasPower) => Wrong.Hear(error, hasPower);

    protected override void Begin(GameDriver driver)
    {
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.SignIn();
        StoneManager stones = driver.Find<StoneManager>();
        _hero = driver.Put<Player>("warrior", 4, 4);
        stones.Initialize();
        // Made only once, because they hold what was true before a power cut, and Compare needs
        // that after the restart.
        if (Life == 0)
        {
            _rolls = new(Chance, _busy, _done);
            _stock = new(_rolls, _done);
            driver.Ask(_ => Server.MarkDeveloper(AuthRuntimeContext.Uid));
        }
        // The old roll has to be finished first, since it may still change the stone and the
        // shards that are loaded next.
        driver.Ask(_ => _rolls.Resume(stones));
        TakeOverFromServer(driver, stones);
    }

    protected override void Play(GameDriver driver)
    {
        StoneManager stones = driver.Find<StoneManager>();
        // Comes before the cut is set and the line is varied, so the stock is remembered before
        // this game's random changes begin.
        Provide(driver, stones);

        // A new stone might be broken up before it was counted, so a game either finds plain stones or breaks them up.
        bool finds = Chance.Next(2) == 0;
        int cut = Chance.Next(changes);
        for (int change = 0; change < changes; change++, _made++)
        {
            // Sets a cut in two of three games, at a random change and then 1 to 39 calls later.
            // The other games may run to their end and save.
            if (change == cut && Chance.Next(3) > 0)
                Device.CutAt(Chance.Next(1, 40));
            BadLine.Vary(driver.Server, Chance);
            // A new stone that the server refuses is lost, as it should be, so it refuses only in games that find none.
            driver.Server.IsRefusing = !finds && Chance.Next(12) == 0;
            Change(stones, finds);
            for (int steps = Chance.Next(3) == 0 ? Chance.Next(400) : Chance.Next(10); steps > 0; steps--)
                driver.Step();
        }
        if (!Device.HasPower)
            return;
        driver.FinishSaving();
        // Only now are the found stones surely on the disk. After a power cut this is skipped, and
        // Compare accepts that some of them are lost.
        _stock.Keep();
    }

    protected override void Compare(GameDriver driver)
    {
        List<string> wrong = _stock.Compare(driver, driver.Find<StoneManager>());
        // Must follow the comparison of the stock, which still needs the paid rolls. Afterwards
        // the stock begins anew, so the old rolls mustn't be counted again.
        _rolls.Forget();
        _busy.Clear();
        if (MadeAnew.Difference(driver, _hero) is { } difference)
            wrong.Add(difference);
        foreach (string problem in wrong)
            Wrong.Add($"life {Life}: {problem}");
    }

    /// <summary>Waits until the server knows all new stones, and loads all stones and shards from it.</summary>
    public static void TakeOverFromServer(GameDriver driver, StoneManager stones)
    {
        // New stones reach the server through this queue. If the state were loaded earlier, those
        // still waiting would be missing from it.
        driver.StepUntil(
            static () =>
                !DurableOutboundQueue
                    .SnapshotForUid(AuthRuntimeContext.Uid)
                    .Any(static item => item.type == QueueItemType.StoneAdd),
            maxSeconds: 600
        );
        driver.Ask(async _ =>
        {
            await stones.SyncFromServerAsync(false);
            await StoneLine.CountShards();
        });
    }

    void Provide(GameDriver driver, StoneManager stones)
    {
        // Adds up to 8 stones but stops at 60 in all: 20 become 28, and 55 become 60.
        int wanted = Math.Min(_stock.Stones + 8, MostStones);
        for (int i = _stock.Stones; i < wanted; i++)
            stones.GrantByItemId(
                i % 3 == 0 ? StoneManager.StoneItemIdMythic : StoneManager.StoneItemIdCommon + Chance.Next(5),
                rollSubOptions: true
            );
        driver.StepUntil(
            () => stones.Inventory.Count + stones.EquippedSlots.Count(static stone => stone is not null) >= wanted,
            maxSeconds: 60
        );
        // Breaks up stones for shards, and rolls one stone so often that it can be promoted.
        if (_stock.Shards < FewestShards)
            driver.Ask(_ => stones.DisassembleBatchAsync([(int)ItemRarity.Mythic]));
        if (stones.Inventory.FirstOrDefault(static stone => stone.CurrentRarity == ItemRarity.Rare) is { } rare)
            for (int rolled = rare.RerollCount; rolled < StonePromoteProgress.RareRerollThreshold; rolled++)
                driver.Ask(_ => stones.RerollChargeAsync(rare.InstanceID, 0, null));
        // Comes last, because the shards gained and the rolls made above aren't noted in
        // StoneRolls, and Compare would report them as errors.
        _stock.Begin(driver);
    }

    void Change(StoneManager stones, bool finds)
    {
        // Null when there are no stones in the inventory; those in the slots aren't drawn.
        StoneInstance? any = stones.Inventory.Count == 0 ? null : stones.Inventory[Chance.Next(stones.Inventory.Count)];
        int slot = Chance.Next(StoneManager.EquipSlotCount);
        switch (Chance.Next(16))
        {
            case < 2:
                stones.Equip(any, slot);
                break;
            case 2:
                stones.Unequip(slot);
                break;
            case 3:
                stones.SetProtected(any, Chance.Next(4) == 0);
                break;
            case 4:
                stones.SetOptionLocks(any, [Chance.Next(3) == 0, Chance.Next(3) == 0]);
                break;
            case 5:
                stones.LoadFromRuntime();
                break;
            case 6:
                stones.SyncFromServerAsync(false).Watch("reading");
                break;
            case 7 when finds:
                if (
                    stones.GrantByItemId(
                        StoneManager.StoneItemIdCommon + Chance.Next(StoneSettings.RarityCount),
                        rollSubOptions: true
                    )
                    is not null
                )
                    _stock.Find();
                break;
            // Reached only in games that find no stones, because the case above takes the others.
            case 7:
                stones.DisassembleBatchAsync([(int)ItemRarity.Common, (int)ItemRarity.Uncommon]).Watch("breaking");
                break;
            case 8:
                Break(stones, any).Watch("breaking");
                break;
            case 9:
                Lift(stones, stones.Inventory.FirstOrDefault(StonePromoteProgress.IsPromoteReady)).Watch("lifting");
                break;
            default:
                // Gets 6 of the 16 numbers. A stone that was found in this game isn't rolled; null
                // then only finishes an old roll.
                _rolls.Roll(stones, any is not null && _stock.Knows(any.InstanceID) ? any : null).Watch("rolling");
                break;
        }
    }

    async Task Break(StoneManager stones, StoneInstance? stone)
    {
        // A found stone isn't broken up, since it would be missing from the count of new ones. The
        // attempt stands last because it already takes effect on the device, and it mustn't when
        // one of the other conditions fails.
        if (
            stone is null
            || _busy.Contains(stone.InstanceID)
            || !_stock.Knows(stone.InstanceID)
            || !stones.TryBeginOptimisticDisassemble(stone.InstanceID, out OptimisticDisassembleSnapshot? snapshot)
        )
            return;
        // Isn't taken back after a failure, so the stone isn't broken up, lifted or rolled again
        // until Compare clears the set.
        _busy.Add(stone.InstanceID);
        if (await stones.DisassembleAsync(stone.InstanceID) < 0)
            stones.RestoreOptimisticDisassemble(snapshot);
    }

    async Task Lift(StoneManager stones, StoneInstance? stone)
    {
        if (
            stone is null
            || _busy.Contains(stone.InstanceID)
            || !stones.TryBuildPromoteNewOption(stone, out StoneSubOption option)
            || !stones.TryApplyPromoteOptimistic(stone.InstanceID, option, out StonePromoteSnapshot? before)
        )
            return;
        _busy.Add(stone.InstanceID);
        if (await stones.PromoteAsync(stone.InstanceID, option))
            return;
        // Undoes the promotion on the device first and then loads the server's state, so that the
        // server has the last word on whether it took place.
        stones.RestorePromoteLocal(stone.InstanceID, before);
        await stones.SyncFromServerAsync(false);
    }
}
