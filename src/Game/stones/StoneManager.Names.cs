/*
 * Gives other code one way in to the stones. Most calls pass straight to helpers that the
 * constructor builds around one shared OwnedStones, so what one helper changes the others see. A
 * change that is shown before the server agrees hands out the earlier state, which the caller
 * keeps and gives back if the change has to be undone. The methods that do their own work change
 * the lists first, store them next and tell listeners last.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>The names by which others ask for what stands in the small classes.</summary>
public sealed partial class StoneManager
{
    // What the server tells.

    /// <param name="markNewInventoryPin">New stones are marked in the camp.</param>
    public void ApplyServerList(IReadOnlyList<StoneSaveData> list, bool save, bool markNewInventoryPin) =>
        _stones.Replace(list, save, markNewInventoryPin);

    /// <summary>
    /// Initialize calls this after loading the save and doesn't wait for it, so the saved stones
    /// are there until the answer comes. If the server has no stones but the save has some, the
    /// saved ones are offered to it first.
    /// </summary>
    public Task SyncFromServerAsync(bool markNewInventoryPin) => _line.Sync(markNewInventoryPin);

    /// <summary>For others who ask the server to change stones.</summary>
    public Task<T> InTurn<T>(Func<Task<T>> ask) => _line.InTurn(ask);

    /// <summary>Called when another account begins to play.</summary>
    public void ForgetUnconfirmed() => _stones.Unconfirmed.ForgetAll();

    // Changes that are shown at once. The server learns of them in the same order.

    public bool Equip(StoneInstance? instance, int slotIndex) => _changes.Equip(instance, slotIndex);

    public bool Unequip(int slotIndex) => _changes.Unequip(slotIndex);

    public bool SetProtected(StoneInstance? instance, bool isProtected) => _changes.Protect(instance, isProtected);

    /// <summary>
    /// The flag is read from the stone that the manager holds, not from the caller's object, which
    /// may be outdated. A stone that isn't found gives false, without the warning that Own logs.
    /// </summary>
    public bool ToggleProtected(StoneInstance? instance) =>
        _stones.Find(instance?.InstanceID) is { } stone && SetProtected(stone, !stone.IsProtected);

    public bool SetOptionLocks(StoneInstance? instance, IReadOnlyList<bool> optionLocks) =>
        _changes.Lock(instance, optionLocks);

    /// <summary>
    /// Keep the snapshot until the server has answered: RestoreOptimisticDisassemble needs it to
    /// bring the stone back.
    /// </summary>
    public bool TryBeginOptimisticDisassemble(string instanceId, out OptimisticDisassembleSnapshot? snapshot) =>
        _breaking.TryBegin(instanceId, out snapshot);

    public bool RestoreOptimisticDisassemble(OptimisticDisassembleSnapshot? snapshot) => _breaking.Restore(snapshot);

    /// <summary>
    /// The shards that came of it; 0 when the stone is gone but the answer was lost, -1 when it failed.
    /// </summary>
    public Task<int> DisassembleAsync(string instanceId) => _breaking.Break(instanceId);

    /// <inheritdoc cref="DisassembleAsync"/>
    public Task<int> DisassembleBatchAsync(IReadOnlyList<int> rarities) => _breaking.Break(rarities);

    public bool TryBuildRerollPreview(
        StoneInstance? instance,
        IReadOnlyList<bool>? lockedSlotMask,
        [NotNullWhen(true)] out List<StoneSubOption>? preview
    )
    {
        // Needed because TryPreview, which also sets it, is skipped when the stone isn't owned.
        preview = null;
        return Own(instance) is { } stone && _rerolls.TryPreview(stone, lockedSlotMask, out preview);
    }

    /// <inheritdoc cref="StoneRerolls.Charge"/>
    public Task<int> RerollChargeAsync(
        string instanceId,
        int lockedCount,
        string? idempotencyKey,
        Func<bool>? isCurrent = null
    ) => _rerolls.Charge(instanceId, lockedCount, idempotencyKey, isCurrent);

    /// <inheritdoc cref="StoneRerolls.RecoverCharge"/>
    public Task<int> RecoverRerollChargeAsync(
        string instanceId,
        int lockedCount,
        string key,
        int rerollCountBefore,
        ItemRarity rarityBefore,
        Func<bool>? isCurrent = null
    ) => _rerolls.RecoverCharge(instanceId, lockedCount, key, rerollCountBefore, rarityBefore, isCurrent);

    /// <summary>
    /// The previous options belong in RerollApplyAsync as previousForRollback, so keep them between
    /// the two calls.
    /// </summary>
    public bool TryReplaceSubOptionsOptimistic(
        string instanceId,
        IReadOnlyList<StoneSubOption> next,
        out List<StoneSubOption>? previous
    ) => _rerolls.TryTake(instanceId, next, out previous);

    /// <inheritdoc cref="StoneRerolls.Apply"/>
    public Task<bool> RerollApplyAsync(
        string instanceId,
        IReadOnlyList<bool>? lockedMask,
        IReadOnlyList<StoneSubOption> subOptions,
        List<StoneSubOption>? previousForRollback,
        string idempotencyKey,
        Action<string>? onRejected = null,
        Func<bool>? isCurrent = null
    ) => _rerolls.Apply(instanceId, lockedMask, subOptions, previousForRollback, idempotencyKey, onRejected, isCurrent);

    /// <summary>
    /// Only rolls the option. Give the same one to TryApplyPromoteOptimistic and to PromoteAsync,
    /// or the stone shown and the stone asked for would differ.
    /// </summary>
    public bool TryBuildPromoteNewOption(StoneInstance? instance, out StoneSubOption newOption)
    {
        newOption = default;
        return Own(instance) is { } stone && StonePromotions.TryRollOption(stone, out newOption);
    }

    public bool TryApplyPromoteOptimistic(
        string instanceId,
        StoneSubOption newOption,
        out StonePromoteSnapshot? previous
    ) => _promotions.TryLift(instanceId, newOption, out previous);

    /// <summary>
    /// Takes the snapshot that TryApplyPromoteOptimistic gave for the same stone.
    /// </summary>
    public void RestorePromoteLocal(string instanceId, StonePromoteSnapshot? previous) =>
        _promotions.Restore(instanceId, previous);

    /// <inheritdoc cref="StonePromotions.Lift"/>
    public Task<bool> PromoteAsync(string instanceId, StoneSubOption newOption, Action<string>? onError = null) =>
        _promotions.Lift(instanceId, newOption, onError);

    // What the stones give.

    public void ApplyPermanentUpgradesTo(AttributeSystem attributeSystem) => _stats.GiveTo(attributeSystem);

    /// <inheritdoc cref="StoneStats.GainOf"/>
    public int GainOf(AttributeSystem stats, StoneInstance stone, StoneInstance? instead) =>
        _stats.GainOf(stats, stone, instead);

    public static bool IsStableCombatPowerSource(object? source) => StoneStats.IsSource(source);

    // For others; nobody here calls these.

    public int UnlockedEquipSlotCount => Enumerable.Range(0, EquipSlotCount).Count(IsEquipSlotUnlocked);

    public void LoadFromRuntime() => _stones.Load();

    /// <summary>Null when the account has the stone already.</summary>
    public StoneInstance? AddInstance(StoneInstance? instance, bool save, bool markNewInventoryPin)
    {
        if (instance is null)
            return null;
        // Stones are looked up by their id, so a second one with the same id could not be told
        // apart from the first.
        if (_stones.Find(instance.InstanceID) is not null)
        {
            Log.Warning($"[StoneManager] AddInstance skipped duplicate instanceId={instance.InstanceID}");
            return null;
        }
        // The stone comes in loose. An instance doesn't know its socket, so setting it takes a
        // call to Equip.
        _stones.Loose.Add(instance);
        if (save)
            _stones.Keep();
        // Marked before listeners are told, so that whoever redraws on the event finds the mark.
        if (markNewInventoryPin)
            SaveLoadDataManager.Instance.MarkPendingStoneInventoryPins([instance.InstanceID]);
        _stones.TellInventory();
        return instance;
    }

    /// <summary>
    /// Takes the stone away for good, from its socket or from the loose ones; a set stone doesn't
    /// become loose. False when it is in neither place, and then nothing is stored or told.
    /// </summary>
    public bool Remove(StoneInstance? instance, bool save)
    {
        // Read before the socket is emptied, since TellLost below must still know whether the
        // stone was set.
        int slot = _stones.SlotOf(instance);
        // The socket is emptied and not cut out of the list, so a stone in socket 1 stays there
        // when socket 0 loses its own.
        if (slot >= 0)
            _stones.Worn[slot] = null;
        else if (instance is null || !_stones.Loose.Remove(instance))
            return false;
        if (save)
            _stones.Keep();
        // For a stone that was set, the equipment event comes before the inventory event, against
        // the usual order.
        _stones.TellLost(wasSet: slot >= 0);
        return true;
    }

    /// <returns>How many there were.</returns>
    public int ClearAllStones()
    {
        // Counted first, because it is the result and would be 0 after Clear.
        int count = _stones.Count;
        if (count == 0)
            return 0;
        _stones.Clear();
        // Must follow Clear, or the old stones would be stored again.
        _stones.Keep();
        _stones.Tell();
        return count;
    }

    /// <summary>
    /// False when the time runs out before the server knows all changes. The caller has to choose
    /// the wait, as PatienceMs isn't used by default here.
    /// </summary>
    public Task<bool> FlushPendingMutationsAsync(int timeoutMs) => _line.Finish(timeoutMs);

    /// <summary>Without the server, and for nothing.</summary>
    public bool RerollAllSubOptions(StoneInstance? instance) => Own(instance) is { } stone && _rerolls.RollAll(stone);

    /// <inheritdoc cref="RerollAllSubOptions"/>
    public bool RerollSubOptionAt(StoneInstance? instance, int slotIndex) =>
        Own(instance) is { } stone && _rerolls.RollOne(stone, slotIndex);

    /// <summary>
    /// Swaps the caller's object for the one that the manager holds under the same id, so that
    /// rolls reach the real stone. The stone returned by Grant, for example, has a fresh id of its
    /// own that isn't in the lists, so it gives null here.
    /// </summary>
    StoneInstance? Own(StoneInstance? wanted)
    {
        if (_stones.Find(wanted?.InstanceID) is { } stone)
            return stone;
        Log.Warning($"[StoneManager] TryResolveOwnedInstance: not owned id={wanted?.InstanceID}");
        return null;
    }
}
