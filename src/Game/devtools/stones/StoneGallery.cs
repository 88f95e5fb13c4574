using System.Collections;
using Engine;
using OutGame.Auth;

/// <summary>
/// Tries out stones on a hero who strikes: a tap chooses one, and the buttons find, set, protect, roll, lift and break it up. The server
/// gives stones only to developers.
/// </summary>
public sealed class StoneGallery : SparringRoom
{
    public required ItemTryout first, second, third;
    public required Rows bag, lines;
    public required Button find, set, protect, smash, roll, take, lift;
    public required Text stats, chosen;

    readonly HashSet<ItemTryout> _heard = [];
    readonly HashSet<StoneLineTryout> _heardLines = [];
    string? _chosen;
    List<StoneSubOption>? _rolled;
    bool[] _lockedInRoll = [];
    int _found;
    bool _isBusy;

    static StoneManager? Stones => StoneManager.Instance;

    StoneInstance? Chosen => Stones is { } stones && stones.TryGetByInstanceId(_chosen, out StoneInstance? stone) ? stone : null;

    protected override void Created()
    {
        base.Created();
        find.Clicked += () => Find(_found++ % StoneSettings.RarityCount);
        set.Clicked += SetOrTakeOut;
        protect.Clicked += () => Stones?.ToggleProtected(Chosen);
        smash.Clicked += () => Do(Break);
        roll.Clicked += () => Do(Roll);
        take.Clicked += () => Do(Take);
        lift.Clicked += () => Do(Lift);
    }

    protected override void Started()
    {
        base.Started();
        Run(Co_Fill());
    }

    protected override void Destroyed()
    {
        if (StoneManager.InstanceOrNone is not { } stones) return;
        stones.OnInventoryChanged -= Show;
        stones.OnEquipmentChanged -= Show;
    }

    protected override void LateUpdate()
    {
        if (Hero?.AttributeSystem is { } now) stats.Value = Game.Of<Texts>().Format("stone-gallery.stats", now.GetStableCombatPower(), now.GetCalculateStat(StatType.Attack), now.GetCalculateStat(StatType.Hp), SaveLoadDataManager.Instance?.Server.stoneShard ?? 0);
    }

    IEnumerator Co_Fill()
    {
        SaveLoadDataManager.Instance?.InitializeFromLocal();
        yield return Wait.Until(static () => AuthRuntimeContext.Instance.FirebaseUid is not null);
        if (Stones is not { } stones) yield break;
        stones.Initialize();
        yield return stones.SyncFromServerAsync(markNewInventoryPin: false);
        stones.OnInventoryChanged += Show;
        stones.OnEquipmentChanged += Show;
        if (stones.Inventory.Count == 0)
            for (; _found < StoneSettings.RarityCount; _found++) Find(_found);
        Show();
    }

    /// <summary>Anybody else's queue would keep a stone that the server refuses.</summary>
    void Find(int below)
    {
        if (Game.Application.IsDeveloper) Stones?.GrantByItemId(StonePromoteProgress.GetItemIdForRarity(ItemRarity.Mythic - below), rollSubOptions: true);
    }

    void SetOrTakeOut()
    {
        if (Stones is not { } stones || Chosen is not { } stone) return;
        if (stones.GetEquipSlotIndex(stone) is >= 0 and var slot) stones.Unequip(slot);
        else stones.Equip(stone, Enumerable.Range(0, StoneManager.EquipSlotCount).FirstOrDefault(slot => stones.GetEquipped(slot) is null && stones.IsEquipSlotUnlocked(slot)));
    }

    async Task Break(StoneManager stones, StoneInstance stone)
    {
        if (stones.TryBeginOptimisticDisassemble(stone.InstanceID, out OptimisticDisassembleSnapshot? snapshot) && await stones.DisassembleAsync(stone.InstanceID) < 0) stones.RestoreOptimisticDisassemble(snapshot);
    }

    async Task Roll(StoneManager stones, StoneInstance stone)
    {
        bool[] locked = stone.CopyOptionLocks();
        if (stones.TryBuildRerollPreview(stone, locked, out List<StoneSubOption>? rolled) && await stones.RerollChargeAsync(stone.InstanceID, locked.Count(static isLocked => isLocked), null) >= 0 && _chosen == stone.InstanceID)
            (_rolled, _lockedInRoll) = (rolled, locked);
    }

    async Task Take(StoneManager stones, StoneInstance stone)
    {
        List<StoneSubOption>? rolled = _rolled;
        _rolled = null;
        if (stones.TryReplaceSubOptionsOptimistic(stone.InstanceID, rolled, out List<StoneSubOption>? before)) await stones.RerollApplyAsync(stone.InstanceID, _lockedInRoll, rolled, before, null);
    }

    async Task Lift(StoneManager stones, StoneInstance stone)
    {
        _rolled = null;
        if (!stones.TryBuildPromoteNewOption(stone, out StoneSubOption option) || !stones.TryApplyPromoteOptimistic(stone.InstanceID, option, out StonePromoteSnapshot? before) || await stones.PromoteAsync(stone.InstanceID, option)) return;
        stones.RestorePromoteLocal(stone.InstanceID, before);
        await stones.SyncFromServerAsync(markNewInventoryPin: false);
    }

    void Do(Func<StoneManager, StoneInstance, Task> change)
    {
        if (!_isBusy && Stones is { } stones && Chosen is { } stone) Finish(change(stones, stone)).Watch("changing a stone");
    }

    async Task Finish(Task change)
    {
        _isBusy = true;
        Show();
        try { await change; }
        finally { _isBusy = false; }
        Show();
    }

    void Show()
    {
        if (Stones is not { } stones) return;
        foreach ((ItemTryout cell, int slot) in (ReadOnlySpan<(ItemTryout, int)>)[(first, 0), (second, 1), (third, 2)])
        {
            Hear(cell);
            cell.Show(stones.GetEquipped(slot), stones.GetEquipSlotUnlockLocKey(slot) is null ? "" : "<sprite=icons/lock>");
        }
        bag.Show(stones.Inventory, (ItemTryout cell, StoneInstance stone) =>
        {
            Hear(cell);
            cell.Show(stone);
        });
        StoneInstance? now = Chosen;
        lines.Show(Enumerable.Range(0, now?.SubOptions.Count ?? 0).ToList(), (StoneLineTryout line, int place) =>
        {
            if (_heardLines.Add(line)) line.Tapped += Lock;
            if (now is not null) line.Show(place, now.SubOptions[place], place < _rolled?.Count ? _rolled[place] : null, now.GetOptionLock(place));
        });
        int price = now is null ? 0 : StoneRerollCostTable.GetCost(now.CurrentRarity, now.CopyOptionLocks().Count(static isLocked => isLocked));
        chosen.Value = now?.Data is null ? "" : Game.Of<Texts>().Format("stone-gallery.chosen", Game.Of<Texts>().Get(now.Data.localizedName.Name), now.RerollCount, StonePromoteProgress.GetRerollThreshold(now.CurrentRarity), Math.Max(0, price));
        bool isFree = now is not null && !_isBusy;
        (set.isPressable, protect.isPressable, smash.isPressable) = (isFree, isFree, isFree && now is { IsProtected: false } && stones.GetEquipSlotIndex(now) < 0);
        (roll.isPressable, take.isPressable, lift.isPressable) = (isFree && price > 0 && price <= SaveLoadDataManager.Instance?.Server.stoneShard, isFree && _rolled is not null, isFree && StonePromoteProgress.IsPromoteReady(now));
    }

    void Lock(int place, bool isLocked)
    {
        if (Chosen is not { } stone) return;
        bool[] locks = stone.CopyOptionLocks();
        locks[place] = isLocked;
        Stones?.SetOptionLocks(stone, locks);
    }

    void Hear(ItemTryout cell)
    {
        if (_heard.Add(cell)) cell.Tapped += Choose;
    }

    void Choose(object? shown)
    {
        if (shown is not StoneInstance stone) return;
        (_chosen, _rolled) = (stone.InstanceID, null);
        Show();
    }
}
