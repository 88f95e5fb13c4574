/*
 * Plays one player's stones through several lives of a device whose power may fail, against one
 * server that outlives them all. Each life runs Live: it signs in, takes over the server's state,
 * and lets Compare hold it against what was noted in the life before. Then Provide fills up the
 * stones and notes a new beginning in _known and _shards, and Change is called over and over while
 * requests are still under way. The last life only compares. Fields carry the notes from one life
 * to the next, so the order of Compare, Provide and the changes matters.
 */
using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player finds, inserts, locks, rolls, promotes and breaks up stones at random over a bad line, until the power
/// fails. After each restart the device must have what the server has, and every stone and shard must be accounted for.
/// </summary>
sealed class StoneKills(int kills, int changes, int seed)
{
    /// <summary>
    /// Provide fills up to the first number of stones, and breaks up mythic ones when there are
    /// fewer shards than the second.
    /// </summary>
    const int MostStones = 60,
        FewestShards = 5000;

    /// <summary>
    /// Shared with the rolls and the device, so one more draw anywhere changes all that follows for
    /// the same seed.
    /// </summary>
    readonly Random _chance = new(seed);
    readonly Tally _done = new();
    readonly Findings _wrong = new();

    /// <summary>Stones that are being changed in this game.</summary>
    readonly HashSet<string> _busy = [];

    /// <summary>The stones and shards at the beginning of this game.</summary>
    Dictionary<string, StoneEntryFb> _known = [];
    int _shards;

    /// <summary>How many stones were found in this game, and how many of them are surely on the disk.</summary>
    int _wishes,
        _kept;
    int _kill,
        _made;
    StoneRolls _rolls;
    OwnServer _server;
    Device _device;

    [Trial(
        "--stones",
        "cuts the power while a player changes his stones over a bad line, and checks that all of them are still there"
    )]
    public static int Run(int kills = 3, int changes = 40, int seed = 1) => new StoneKills(kills, changes, seed).Try();

    int Try()
    {
        var wall = new WallClock();
        var errors = new Findings();
        using OwnServer server = _server = new(wall);
        _rolls = new(_chance, _busy, _done);
        _device = new Device(_chance, wall, _server) { Hears = errors.Hear };
        // Runs once more than there are kills, as the changes of the last kill can be checked only
        // after another start: 3 kills make 4 lives.
        for (int kill = 0; kill <= kills; kill++)
        {
            wall.Begin += TimeSpan.FromHours(1);
            _device.Live("ground", seed + kill, driver => Live(driver, kill));
        }
        _device.ExpectCuts(kills, _wrong);
        Trials.Tell(
            new
            {
                kills,
                seed,
                cuts = _device.Cuts,
                changes = _made,
                done = _done,
                wrong = _wrong.Count,
                errors = errors.Count,
            }
        );
        return _wrong.Count + errors.Count == 0 ? 0 : 1;
    }

    void Live(GameDriver driver, int kill)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        driver.SignIn();
        StoneManager stones = driver.Find<StoneManager>();
        Player hero = driver.Put<Player>("warrior", 4, 4);
        stones.Initialize();
        // Once is enough, as the same server serves all lives.
        if (kill == 0)
            driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
        // Comes before Compare, which counts the paid rolls and so must find those of the last
        // life settled.
        driver.Ask(_ => _rolls.Resume(stones));
        TakeOverFromServer(driver, stones);
        Compare(kill, driver, stones, hero);
        if (kill == kills)
            return;
        Provide(driver, stones);

        // A new stone might be broken up before it was counted, so a game either finds plain stones or breaks them up.
        bool finds = _chance.Next(2) == 0;
        int cut = _chance.Next(changes);
        for (int change = 0; change < changes; change++, _made++)
        {
            // One change is chosen for the cut, and in two of three games the cut is ordered
            // there. The other games can reach the end with power, so that a finished saving is
            // tried as well.
            if (change == cut && _chance.Next(3) > 0)
                _device.CutAt(_chance.Next(1, 40));
            BadLine.Vary(driver.Server, _chance);
            // A new stone that the server refuses is lost, as it should be, so it refuses only in games that find none.
            driver.Server.IsRefusing = !finds && _chance.Next(12) == 0;
            Change(stones, finds);
            // Two of three times fewer than ten steps pass, so the next change often meets
            // requests still under way; otherwise up to 399 steps give them time to end.
            for (int steps = _chance.Next(3) == 0 ? _chance.Next(400) : _chance.Next(10); steps > 0; steps--)
                driver.Step();
        }
        // Without power nothing more can be saved, and _kept stays 0. Only after a finished saving
        // are all stones found in this game sure to be on the disk.
        if (!_device.HasPower)
            return;
        driver.FinishSaving();
        _kept = _wishes;
    }

    /// <summary>Waits until the server knows all new stones, and loads all stones and shards from it.</summary>
    public static void TakeOverFromServer(GameDriver driver, StoneManager stones)
    {
        // A stone still in the queue is not yet known to the server, so loading before the queue
        // has none left would show a state without it.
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

    /// <summary>
    /// Here the books of the last game are closed, and the order counts: CompareWithBefore reads
    /// the old _known and adds the shards of broken stones, then the price of paid rolls is taken
    /// off, and only then are the notes replaced. In the first life all of them are empty, so the
    /// player must have neither stones nor shards.
    /// </summary>
    void Compare(int kill, GameDriver driver, StoneManager stones, Player hero)
    {
        _kill = kill;
        List<StoneEntryFb> told = driver.Ask(static ct => BackendClients.Stone.GetStateAsync(ct)).items;
        string here = OnDevice(stones);
        string there = OnServer(told);
        Expect(here == there, $"the device has\n{here}\nand the server\n{there}");
        CompareWithBefore(told, driver.Content.Get<StoneBag>(StoneBag.ResourceName));
        int added = told.Count(stone => !_known.ContainsKey(stone.instanceId));
        _done.AddMany("found", added);
        _done.AddMany("paid", _rolls.Paid.Count);
        // After a cut, 5 found stones may have come as anything from 0 to 5. After a finished
        // saving _kept is 5 too, and exactly 5 must have come.
        Expect(
            added >= _kept && added <= _wishes,
            $"{_wishes} stones were found, {_kept} of them were on the disk, and {added} came"
        );
        // With 6000 shards at the beginning, broken stones worth 50 and rolls paid with 120, there
        // must be 5930.
        _shards -= _rolls.Paid.Sum(static roll => roll.price);
        int counted = driver.Find<SaveLoadDataManager>().Server.stoneShard;
        Expect(counted == _shards, $"there should be {_shards} shards, and there are {counted}");
        // Goes on from the real count, even if it was wrong, so that Provide decides by what the
        // player has.
        _shards = counted;
        _known = told.ToDictionary(static stone => stone.instanceId);
        _rolls.Forget();
        _busy.Clear();
        _wishes = _kept = 0;
        if (MadeAnew.Difference(driver, hero) is { } difference)
            _wrong.Add($"kill {_kill}: {difference}");
    }

    /// <summary>
    /// Must write the same fields in the same order as OnServer, since the two texts are compared
    /// as a whole. The lines are sorted, so the order of stones on either side does not matter.
    /// Empty slots are null, and OfType leaves them out.
    /// </summary>
    static string OnDevice(StoneManager stones) =>
        string.Join(
            '\n',
            stones
                .Inventory.Concat(stones.EquippedSlots.OfType<StoneInstance>())
                .Select(stone =>
                    Text(
                        stone.InstanceID,
                        stone.CurrentRarity,
                        stones.GetEquipSlotIndex(stone),
                        stone.IsProtected,
                        stone.RerollCount,
                        stone.CopyOptionLocks(),
                        stone.SubOptions.Select(static option => option.value)
                    )
                )
                .Order(StringComparer.Ordinal)
        );

    static string OnServer(List<StoneEntryFb> told) =>
        string.Join(
            '\n',
            told.Select(static stone =>
                    Text(
                        stone.instanceId,
                        (ItemRarity)stone.rarity,
                        stone.equipSlotIndex,
                        stone.isProtected,
                        stone.rerollCount,
                        stone.optionLocks,
                        stone.subOptions.Select(static option => option.value)
                    )
                )
                .Order(StringComparer.Ordinal)
        );

    /// <summary>Checks what has become of each stone of the last start.</summary>
    void CompareWithBefore(List<StoneEntryFb> told, StoneBag worth)
    {
        // A missing stone is taken for a broken one and is no error here. If it was lost without
        // payment, the count of shards in Compare is short by its worth.
        foreach ((string id, StoneEntryFb before) in _known)
            if (told.Find(stone => stone.instanceId == id) is not { } stone)
            {
                _shards += worth.ShardsOf((ItemRarity)before.rarity);
                _done.Add("broken");
            }
            else if (stone.rarity == before.rarity)
                Expect(
                    stone.rerollCount == before.rerollCount + Paid(id),
                    $"{id} had {before.rerollCount} rolls and has {stone.rerollCount} after {Paid(id)} more"
                );
            else
            {
                _done.Add("lifted");
                // A promotion lifts by just one rarity and adds just one option; the number of
                // rolls is not checked in this case.
                Expect(
                    stone.rarity == before.rarity + 1 && stone.subOptions.Count == before.subOptions.Count + 1,
                    $"{id} was lifted from {before.rarity} to {stone.rarity} with {stone.subOptions.Count} options"
                );
            }
    }

    void Expect(bool isRight, string problem) => _wrong.Expect(isRight, $"kill {_kill}: {problem}");

    int Paid(string id) => _rolls.Paid.Count(roll => roll.id == id);

    void Provide(GameDriver driver, StoneManager stones)
    {
        // With 20 stones 8 are added, with 55 only 5, and with 60 or more none.
        int wanted = Math.Min(_known.Count + 8, MostStones);
        for (int i = _known.Count; i < wanted; i++)
            stones.GrantByItemId(
                i % 3 == 0 ? StoneManager.StoneItemIdMythic : StoneManager.StoneItemIdCommon + _chance.Next(5),
                rollSubOptions: true
            );
        driver.StepUntil(
            () => stones.Inventory.Count + stones.EquippedSlots.Count(static stone => stone is not null) >= wanted,
            maxSeconds: 60
        );
        // Breaks up stones for shards, and rolls one stone so often that it can be promoted.
        if (_shards < FewestShards)
            driver.Ask(_ => stones.DisassembleBatchAsync([(int)ItemRarity.Mythic]));
        // Rolls one after another, each waiting for its answer, from the count the stone already
        // has up to the threshold; a stone that has reached it is not rolled.
        if (stones.Inventory.FirstOrDefault(static stone => stone.CurrentRarity == ItemRarity.Rare) is { } rare)
            for (int rolled = rare.RerollCount; rolled < StonePromoteProgress.RareRerollThreshold; rolled++)
                driver.Ask(_ => stones.RerollChargeAsync(rare.InstanceID, 0, null));
        // Read after all that was done above, so that these gifts, breakings and rolls belong to
        // the new beginning and not to the changes to be checked.
        _known = driver
            .Ask(static ct => BackendClients.Stone.GetStateAsync(ct))
            .items.ToDictionary(static stone => stone.instanceId);
        _shards = driver.Find<SaveLoadDataManager>().Server.stoneShard;
    }

    /// <summary>
    /// Draws one of 16 numbers: 0 and 1 equip, 2 to 9 have one deed each, and 10 to 15 roll, so
    /// rolling is the most frequent. Requests are watched and not awaited, so several can overlap.
    /// </summary>
    void Change(StoneManager stones, bool finds)
    {
        StoneInstance? any =
            stones.Inventory.Count == 0 ? null : stones.Inventory[_chance.Next(stones.Inventory.Count)];
        int slot = _chance.Next(StoneManager.EquipSlotCount);
        switch (_chance.Next(16))
        {
            case < 2:
                stones.Equip(any, slot);
                break;
            case 2:
                stones.Unequip(slot);
                break;
            case 3:
                stones.SetProtected(any, _chance.Next(4) == 0);
                break;
            case 4:
                stones.SetOptionLocks(any, [_chance.Next(3) == 0, _chance.Next(3) == 0]);
                break;
            case 5:
                stones.LoadFromRuntime();
                break;
            case 6:
                stones.SyncFromServerAsync(false).Watch("reading");
                break;
            case 7 when finds:
                // Only a stone that was really granted counts as a wish, as _wishes is the upper
                // limit for what may come.
                if (
                    stones.GrantByItemId(
                        StoneManager.StoneItemIdCommon + _chance.Next(StoneSettings.RarityCount),
                        rollSubOptions: true
                    )
                    is not null
                )
                    _wishes++;
                break;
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
                // Only stones known since the beginning are passed on, because the number of rolls
                // can be checked only against an earlier one.
                _rolls
                    .Roll(stones, any is not null && _known.ContainsKey(any.InstanceID) ? any : null)
                    .Watch("rolling");
                break;
        }
    }

    async Task Break(StoneManager stones, StoneInstance? stone)
    {
        // The last condition already takes the stone away on the device, so it must stay behind
        // the checks that can still refuse. The stone is marked as busy before the first wait, so
        // no later change can take it meanwhile. A negative answer brings it back.
        if (
            stone is null
            || _busy.Contains(stone.InstanceID)
            || !_known.ContainsKey(stone.InstanceID)
            || !stones.TryBeginOptimisticDisassemble(stone.InstanceID, out OptimisticDisassembleSnapshot? snapshot)
        )
            return;
        _busy.Add(stone.InstanceID);
        if (await stones.DisassembleAsync(stone.InstanceID) < 0)
            stones.RestoreOptimisticDisassemble(snapshot);
    }

    async Task Lift(StoneManager stones, StoneInstance? stone)
    {
        // As in Break, the condition that changes the stone stands last.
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
        // Undoes the promotion on the device, then loads the server's state, which decides what
        // the stone is now.
        stones.RestorePromoteLocal(stone.InstanceID, before);
        await stones.SyncFromServerAsync(false);
    }

    /// <summary>
    /// Gives one line for each stone, such as "a1 Rare 2 False 3 10 0.5 1.25", where 10 means that
    /// the first option is locked and the second is not. Options keep their order, so swapped ones
    /// count as a difference; of each option only the value is written.
    /// </summary>
    static string Text(
        string id,
        ItemRarity rarity,
        int slot,
        bool isProtected,
        int rolls,
        IEnumerable<bool> locks,
        IEnumerable<float> values
    ) =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"{id} {rarity} {slot} {isProtected} {rolls} "
                + $"{string.Concat(locks.Select(static isLocked => isLocked ? 1 : 0))} {string.Join(' ', values)}"
        );
}
