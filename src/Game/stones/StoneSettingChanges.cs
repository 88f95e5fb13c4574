using Engine;

/// <summary>
/// What is set, protected and locked shows at once. The server learns of it in the same order, and only its answer to
/// the newest change is shown: an older one lacks what came after it.
/// </summary>
public sealed class StoneSettingChanges(OwnedStones stones, StoneLine line)
{
    /// <summary>How long others wait for it, in milliseconds.</summary>
    public const int Patience = 15_000;
    const int StepMilliseconds = 50;

    readonly Queue<Func<Task>> _waiting = [];
    bool _isSending;
    int _newest;

    bool IsIdle => _waiting.Count == 0 && !_isSending;

    public bool Equip(StoneInstance? wanted, int slot)
    {
        if (
            wanted?.Data is null
            || !StoneManager.IsValidEquipSlot(slot)
            || stones.Find(wanted.InstanceID) is not { } stone
        )
            return false;
        if (stones.Set[slot] is null && !StoneSlots.IsOpen(slot))
        {
            Log.Warning($"[StoneManager] Equip blocked: slot {slot} locked.");
            return false;
        }
        if (stones.SlotOf(stone) == slot)
            return true;
        bool hasHero = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power);
        stones.Put(stone, slot);
        stones.Unconfirmed.Arrange(stones.Set);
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
        if (!StoneManager.IsValidEquipSlot(slot) || stones.Set[slot] is not { } stone)
            return false;
        stones.TakeOut(slot);
        stones.Unconfirmed.Arrange(stones.Set);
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

    /// <summary>False when it takes too long.</summary>
    public async Task<bool> Finish(int timeoutMs)
    {
        for (int waited = 0; !IsIdle && waited < timeoutMs; waited += StepMilliseconds)
            await Task.Delay(TimeSpan.FromMilliseconds(StepMilliseconds), Game.Current.Clock);
        return IsIdle;
    }

    void Send(string what, Func<Task<List<StoneSaveData>?>> ask)
    {
        int number = ++_newest;
        _waiting.Enqueue(() => line.InTurn(() => Ask(what, ask, () => number == _newest)));
        Drain().Watch("changing stones");
    }

    async Task Drain()
    {
        if (_isSending)
            return;
        _isSending = true;
        try
        {
            while (_waiting.TryDequeue(out Func<Task>? change))
                try
                {
                    await change();
                }
                // Another game or account plays by now.
                catch (OperationCanceledException) { }
                catch (Exception problem)
                {
                    // The other changes must not wait for ever.
                    Log.Error($"[StoneManager] Mutation queue item failed: {problem.GetType().Name} {problem.Message}");
                }
        }
        finally
        {
            _isSending = false;
        }
    }

    async Task<bool> Ask(string what, Func<Task<List<StoneSaveData>?>> ask, Func<bool> isNewest)
    {
        List<StoneSaveData>? told = await ask();
        if (!isNewest())
            return false;
        stones.Unconfirmed.ForgetSettings();
        if (told is not null)
        {
            stones.Replace(told, isSaved: true, marksNew: false);
            return true;
        }
        Log.Warning($"[StoneManager] {what} returned null. Reconciling from GetState.");
        // What the save holds is the last that the server has said.
        if (await line.Read(isWanted: isNewest) is null && isNewest())
            stones.Load();
        return false;
    }
}
