using Engine;

/// <summary>
/// Sets, protects and locks stones. Each change is shown at once. The server learns of them in the same order, and only
/// its answer to the newest one is shown, since an older answer lacks the later changes.
/// </summary>
public sealed class StoneSettingChanges(OwnedStones stones, StoneLine line)
{
    /// <summary>How long others wait until the server knows all changes.</summary>
    public const int PatienceMs = 15_000;
    const int StepMs = 50;

    /// <summary>The number of the newest change.</summary>
    int _newest;

    /// <summary>How many changes the server hasn't answered yet.</summary>
    int _underWay;

    public bool Equip(StoneInstance? wanted, int slot)
    {
        if (!StoneManager.IsValidEquipSlot(slot) || stones.Find(wanted?.InstanceID) is not { } stone)
            return false;
        if (stones.Worn[slot] is null && !StoneSlots.IsOpen(slot))
        {
            Log.Warning($"[StoneManager] Equip blocked: slot {slot} locked.");
            return false;
        }
        if (stones.SlotOf(stone) == slot)
            return true;
        bool hasHero = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power);
        stones.Put(stone, slot);
        stones.Unconfirmed.Arrange(stones.Worn);
        stones.Tell();
        if (hasHero)
            PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(power);
        Send($"EquipAsync instanceId={stone.InstanceID} slot={slot}", () =>
            StoneService.EquipAsync(stone.InstanceID, slot)
        );
        return true;
    }

    public bool Unequip(int slot)
    {
        if (!StoneManager.IsValidEquipSlot(slot) || stones.Worn[slot] is not { } stone)
            return false;
        stones.TakeOut(slot);
        stones.Unconfirmed.Arrange(stones.Worn);
        stones.Tell();
        Send($"UnequipAsync instanceId={stone.InstanceID}", () => StoneService.UnequipAsync(stone.InstanceID));
        return true;
    }

    public bool Protect(StoneInstance? wanted, bool isProtected)
    {
        if (stones.Find(wanted?.InstanceID) is not { } stone)
            return false;
        if (stone.IsProtected == isProtected)
            return true;
        stone.SetProtected(isProtected);
        stones.Unconfirmed.Protect(stone);
        stones.TellInventory();
        Send($"SetProtectedAsync instanceId={stone.InstanceID}", () =>
            StoneService.SetProtectedAsync(stone.InstanceID, isProtected)
        );
        return true;
    }

    public bool Lock(StoneInstance? wanted, IReadOnlyList<bool> locks)
    {
        if (stones.Find(wanted?.InstanceID) is not { } stone)
            return false;
        stone.SetOptionLocks([.. locks]);
        stones.Unconfirmed.Lock(stone);
        stones.TellInventory();
        bool[] sent = stone.CopyOptionLocks();
        Send($"SetOptionLocksAsync instanceId={stone.InstanceID}", () =>
            StoneService.SetOptionLocksAsync(stone.InstanceID, sent)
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

    void Send(string what, Func<Task<List<StoneSaveData>?>> ask)
    {
        int number = ++_newest;
        _ = Tell(() => Ask(what, ask, () => number == _newest));
    }

    async Task Tell(Func<Task> change)
    {
        _underWay++;
        try
        {
            await line.InTurn(change);
        }
        // Cancelled when the game has ended, or another account plays by now.
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error($"[StoneManager] Mutation queue item failed: {problem.GetType().Name} {problem.Message}");
        }
        finally
        {
            _underWay--;
        }
    }

    async Task Ask(string what, Func<Task<List<StoneSaveData>?>> ask, Func<bool> isNewest)
    {
        List<StoneSaveData>? told = await ask();
        if (!isNewest())
            return;
        stones.Unconfirmed.ForgetSettings();
        if (told is not null)
        {
            stones.Replace(told, isSaved: true, marksNew: false);
            return;
        }
        Log.Warning($"[StoneManager] {what} returned null. Reconciling from GetState.");
        // Without an answer the stones of the save are shown, since those are the last that the server has confirmed.
        if (await line.Read(isWanted: isNewest) is null && isNewest())
            stones.Load();
    }
}
