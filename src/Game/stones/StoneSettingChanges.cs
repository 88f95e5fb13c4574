using Engine;

/// <summary>
/// Sets, protects and locks stones. Each change is shown at once, and the server learns of them in the same order.
/// </summary>
public sealed class StoneSettingChanges(OwnedStones stones, StoneLine line)
{
    /// <summary>How long others wait until the server knows all changes.</summary>
    public const int PatienceMs = 15_000;
    const int StepMs = 50;

    /// <summary>How many changes the server hasn't answered yet.</summary>
    int _underWay;

    public bool Equip(StoneInstance? wanted, int slot)
    {
        if (!StoneManager.IsValidEquipSlot(slot) || stones.Find(wanted?.InstanceID) is not { InstanceID: var id } stone)
            return false;
        if (stones.Worn[slot] is null && !StoneSlots.IsOpen(slot))
        {
            Log.Warning($"[StoneManager] Equip blocked: slot {slot} locked.");
            return false;
        }
        if (stones.SlotOf(stone) == slot)
            return true;
        bool hasHero = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power);
        Change(() => stones.Put(id, slot), stones.Tell, () => StoneService.EquipAsync(id, slot));
        if (hasHero)
            PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(power);
        return true;
    }

    public bool Unequip(int slot)
    {
        if (!StoneManager.IsValidEquipSlot(slot) || stones.Worn[slot] is not { InstanceID: var id })
            return false;
        Change(() => stones.TakeOut(id), stones.Tell, () => StoneService.UnequipAsync(id));
        return true;
    }

    public bool Protect(StoneInstance? wanted, bool isProtected)
    {
        if (stones.Find(wanted?.InstanceID) is not { InstanceID: var id } stone)
            return false;
        if (stone.IsProtected != isProtected)
            Change(
                () => stones.Find(id)?.SetProtected(isProtected),
                stones.TellInventory,
                () => StoneService.SetProtectedAsync(id, isProtected)
            );
        return true;
    }

    public bool Lock(StoneInstance? wanted, IReadOnlyList<bool> locks)
    {
        if (stones.Find(wanted?.InstanceID) is not { InstanceID: var id } stone)
            return false;
        bool[] wished = [.. locks.Take(stone.SubOptions.Count)];
        Change(
            () => stones.Find(id)?.SetOptionLocks(wished),
            stones.TellInventory,
            () => StoneService.SetOptionLocksAsync(id, wished)
        );
        return true;
    }

    /// <summary>Waits until the server knows all changes. False when that takes too long.</summary>
    public async Task<bool> Finish(int timeoutMs)
    {
        for (int waited = 0; _underWay > 0 && waited < timeoutMs; waited += StepMs)
            await Task.Delay(TimeSpan.FromMilliseconds(StepMs), Game.Current.Clock);
        return _underWay == 0;
    }

    void Change(Action change, Action tell, Func<Task<List<StoneSaveData>?>> ask)
    {
        object made = stones.Unconfirmed.Make(change);
        tell();
        Settle(made, ask).Watch("changing a stone");
    }

    async Task Settle(object change, Func<Task<List<StoneSaveData>?>> ask)
    {
        _underWay++;
        try
        {
            if (!await line.InTurn(() => stones.Unconfirmed.Settle(change, ask)))
                PopupCanvasManager.Instance.ShowSystemMessageType2(
                    SystemMessages.Unreachable,
                    SystemMessages.UsualSeconds
                );
        }
        finally
        {
            _underWay--;
        }
    }
}
