using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Finds, sets, locks, rolls, lifts and breaks stones at random while answers are late, lost, doubled or refused, until
/// the power goes. After each restart the device must have what the server has, and each stone and shard must be
/// accounted for.
/// </summary>
sealed class StoneKills(int kills, int changes, int seed)
{
    const string Journal = "soak-stone-roll";

    readonly Random _chance = new(seed);
    readonly Findings _wrong = new();
    readonly Dictionary<string, PendingRoll> _rolls = [];
    readonly HashSet<string> _busy = [];
    int _found,
        _paid,
        _taken,
        _lifted,
        _broken,
        _shards,
        _wishes,
        _kill,
        _made;
    Dictionary<string, StoneEntryFb> _known = [];
    bool _isRolling;
    OwnServer _server;
    Device _device;

    [Trial(
        "--stones",
        "cuts the power while somebody changes his stones over a bad line, and looks whether all of them are still "
            + "there"
    )]
    public static int Run(int kills = 3, int changes = 40, int seed = 1) => new StoneKills(kills, changes, seed).Try();

    int Try()
    {
        var wall = new WallClock();
        var errors = new Findings();
        using OwnServer server = _server = new(wall);
        _device = new Device(_chance, wall, _server) { Hears = errors.Hear };
        for (int kill = 0; kill <= kills; kill++)
        {
            wall.Now += TimeSpan.FromHours(1);
            _device.Live("ground", seed + kill, driver => Live(driver, kill));
        }
        Trials.Tell(
            new
            {
                kills,
                seed,
                changes = _made,
                found = _found,
                paid = _paid,
                taken = _taken,
                lifted = _lifted,
                broken = _broken,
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
        _isRolling = false;
        Player hero = driver.Put<Player>("warrior", 4, 4);
        stones.Initialize();
        if (kill == 0)
            driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
        driver.Ask(_ => Recover(stones));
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
        Compare(kill, driver, stones, hero);
        if (kill == kills)
            return;
        Provide(driver, stones);

        // New ones may be broken up before anybody has counted them, so it is one or the other.
        bool finds = _chance.Next(2) == 0;
        int cut = _chance.Next(changes);
        for (int change = 0; change < changes; change++, _made++)
        {
            if (change == cut && _chance.Next(3) > 0)
                _device.CutAt(_chance.Next(1, 40));
            BadLine.Vary(driver.Server, _chance);
            // A stone that is refused for good is lost, as it should be.
            driver.Server.IsRefusing = !finds && _chance.Next(12) == 0;
            Change(stones, finds);
            for (int steps = _chance.Next(3) == 0 ? _chance.Next(400) : _chance.Next(10); steps > 0; steps--)
                driver.Step();
        }
    }

    void Compare(int kill, GameDriver driver, StoneManager stones, Player hero)
    {
        _kill = kill;
        List<StoneEntryFb> told = driver.Ask(static ct => BackendClients.Stone.GetStateAsync(ct)).items;
        (string here, string there) = (OnDevice(stones), OnServer(told));
        Expect(here == there, $"the device has\n{here}\nand the server\n{there}");
        CompareWithBefore(told, driver.Content.Get<StoneBag>(StoneBag.ResourceName));
        int added = told.Count(stone => !_known.ContainsKey(stone.instanceId));
        _found += added;
        _paid += _rolls.Count;
        Expect(added <= _wishes, $"{_wishes} stones were found, and {added} came");
        _shards -= _rolls.Values.Sum(static roll => roll.price);
        int counted = driver.Find<SaveLoadDataManager>().Server.stoneShard;
        Expect(counted == _shards, $"there should be {_shards} shards, and there are {counted}");
        _shards = counted;
        _known = told.ToDictionary(static stone => stone.instanceId);
        _rolls.Clear();
        _busy.Clear();
        _wishes = 0;
        if (EquipmentKills.DiffersMadeAnew(driver, hero) is { } difference)
            _wrong.Add($"kill {_kill}: {difference}");
    }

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

    /// <summary>What became of each stone that was there at the last start.</summary>
    void CompareWithBefore(List<StoneEntryFb> told, StoneBag worth)
    {
        foreach ((string id, StoneEntryFb before) in _known)
            if (told.Find(stone => stone.instanceId == id) is not { } stone)
            {
                _shards += worth.ShardsOf((ItemRarity)before.rarity);
                _broken++;
            }
            else if (stone.rarity == before.rarity)
                Expect(
                    stone.rerollCount == before.rerollCount + Paid(id),
                    $"{id} had {before.rerollCount} rolls and has {stone.rerollCount} after {Paid(id)} more"
                );
            else
            {
                _lifted++;
                Expect(
                    stone.rarity == before.rarity + 1 && stone.subOptions.Count == before.subOptions.Count + 1,
                    $"{id} was lifted from {before.rarity} to {stone.rarity} with {stone.subOptions.Count} options"
                );
            }
    }

    void Expect(bool isRight, string problem) => _wrong.Expect(isRight, $"kill {_kill}: {problem}");

    int Paid(string id) => _rolls.Values.Count(roll => roll.id == id);

    void Provide(GameDriver driver, StoneManager stones)
    {
        int most = _known.Count + 8;
        for (int i = _known.Count; i < Math.Min(most, 60); i++)
            stones.GrantByItemId(5001 + (i % 3 == 0 ? 5 : _chance.Next(5)), rollSubOptions: true);
        driver.StepUntil(
            () =>
                stones.Inventory.Count + stones.EquippedSlots.Count(static stone => stone is not null)
                >= Math.Min(most, 60),
            maxSeconds: 60
        );
        // Shards, and a stone that can be lifted.
        if (_shards < 5000)
            driver.Ask(_ => stones.DisassembleBatchAsync([5]));
        if (stones.Inventory.FirstOrDefault(static stone => stone.CurrentRarity == ItemRarity.Rare) is { } rare)
            for (int rolled = rare.RerollCount; rolled < StonePromoteProgress.RareRerollThreshold; rolled++)
                driver.Ask(_ => stones.RerollChargeAsync(rare.InstanceID, 0, null));
        _known = driver
            .Ask(static ct => BackendClients.Stone.GetStateAsync(ct))
            .items.ToDictionary(static stone => stone.instanceId);
        _shards = driver.Find<SaveLoadDataManager>().Server.stoneShard;
    }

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
                _wishes += stones.GrantByItemId(5001 + _chance.Next(6), rollSubOptions: true) is null ? 0 : 1;
                break;
            case 7:
                stones.DisassembleBatchAsync([0, 1]).Watch("breaking");
                break;
            case 8:
                Break(stones, any).Watch("breaking");
                break;
            case 9:
                Lift(stones, stones.Inventory.FirstOrDefault(StonePromoteProgress.IsPromoteReady)).Watch("lifting");
                break;
            default:
                Roll(stones, any).Watch("rolling");
                break;
        }
    }

    async Task Break(StoneManager stones, StoneInstance? stone)
    {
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
        stones.RestorePromoteLocal(stone.InstanceID, before);
        await stones.SyncFromServerAsync(false);
    }

    // As a screen does it: the keys are on the disk before the server hears of them, and stay there until it has
    // answered.
    async Task Roll(StoneManager stones, StoneInstance? stone)
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        if (_isRolling || !ItemMutationJournal.TryRead(scope, Journal, out PendingRoll? waiting))
            return;
        _isRolling = true;
        try
        {
            if (waiting is not null)
                await Recover(stones);
            // Plain ones may be broken up all together meanwhile.
            else if (
                stone is { CurrentRarity: >= ItemRarity.Rare }
                && _known.ContainsKey(stone.InstanceID)
                && _busy.Add(stone.InstanceID)
            )
                await Begin(stones, scope, stone);
        }
        finally
        {
            _isRolling = false;
        }
    }

    async Task Begin(StoneManager stones, ItemMutationJournal.Scope scope, StoneInstance stone)
    {
        bool[] locked = stone.CopyOptionLocks();
        int count = locked.Count(static isLocked => isLocked);
        PendingRoll? roll =
            !StoneRerollCostTable.TryGetCost(stone.CurrentRarity, count, out int price)
            || !stones.TryBuildRerollPreview(stone, locked, out List<StoneSubOption>? rolled)
                ? null
                : new()
                {
                    id = stone.InstanceID,
                    chargeKey = Guid.NewGuid().ToString("N"),
                    applyKey = Guid.NewGuid().ToString("N"),
                    locked = locked,
                    price = price,
                    rarity = (int)stone.CurrentRarity,
                    count = stone.RerollCount,
                    options = rolled.ConvertAll(StoneSubOptionSave.FromRuntime),
                };
        if (roll is null || !ItemMutationJournal.TryWrite(scope, Journal, roll))
            _busy.Remove(stone.InstanceID);
        else
            await Finish(stones, scope, roll, await stones.RerollChargeAsync(roll.id, count, roll.chargeKey));
    }

    async Task Recover(StoneManager stones)
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        if (!ItemMutationJournal.TryRead(scope, Journal, out PendingRoll? roll) || roll is null)
            return;
        await Finish(
            stones,
            scope,
            roll,
            roll.isPaid
                ? 0
                : await stones.RecoverRerollChargeAsync(
                    roll.id,
                    roll.locked.Count(static isLocked => isLocked),
                    roll.chargeKey,
                    roll.count,
                    (ItemRarity)roll.rarity
                )
        );
    }

    async Task Finish(StoneManager stones, ItemMutationJournal.Scope scope, PendingRoll roll, int result)
    {
        if (result == StoneRerolls.Failed)
            return;
        if (result >= 0)
        {
            _rolls.TryAdd(roll.chargeKey, roll);
            roll.isPaid = true;
            if (!ItemMutationJournal.TryWrite(scope, Journal, roll))
                return;
        }
        List<StoneSubOption> rolled = roll.options.ConvertAll(static option => option.ToRuntime());
        if (
            result >= 0
            && _chance.Next(4) > 0
            && stones.TryReplaceSubOptionsOptimistic(roll.id, rolled, out List<StoneSubOption>? before)
            && await stones.RerollApplyAsync(roll.id, roll.locked, rolled, before, roll.applyKey)
        )
            _taken++;
        if (ItemMutationJournal.TryWrite<PendingRoll>(scope, Journal, null))
            _busy.Remove(roll.id);
    }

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

    sealed class PendingRoll
    {
        public string id = "",
            chargeKey = "",
            applyKey = "";
        public bool[] locked = [];
        public int price,
            rarity,
            count;
        public bool isPaid;
        public List<StoneSubOptionSave> options = [];
    }
}
