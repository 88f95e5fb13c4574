/*
 * Checks a wish, then passes Change a local step, a notice and a server request, and returns
 * without waiting for the answer. So true means that the wish holds here, not that the server has
 * agreed. The local steps hold the stone's id and look the stone up when they run, so they don't
 * depend on one StoneInstance staying in the list.
 */
using Engine;

/// <summary>
/// Sets, protects and locks stones. Each change is shown at once, and the server learns of them in the same order.
/// </summary>
public sealed class StoneSettingChanges(OwnedStones stones)
{
    public bool Equip(StoneInstance? wanted, int slot)
    {
        if (!StoneManager.IsValidEquipSlot(slot) || stones.Find(wanted?.InstanceID) is not { InstanceID: var id } stone)
            return false;
        // Only an empty slot has to be open; a stone in a slot that isn't open can still be
        // replaced.
        if (stones.Worn[slot] is null && !StoneSlots.IsOpen(slot))
        {
            Log.Warning($"[StoneManager] Equip blocked: slot {slot} locked.");
            return false;
        }
        if (stones.SlotOf(stone) == slot)
            return true;
        // Must be read before the change, as the notice below compares against the earlier power.
        bool hasHero = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power);
        Change(() => stones.Put(id, slot), stones.Tell, refused => StoneService.EquipAsync(id, slot, refused));
        if (hasHero)
            PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(power);
        return true;
    }

    public bool Unequip(int slot)
    {
        if (!StoneManager.IsValidEquipSlot(slot) || stones.Worn[slot] is not { InstanceID: var id })
            return false;
        Change(() => stones.TakeOut(id), stones.Tell, refused => StoneService.UnequipAsync(id, refused));
        return true;
    }

    public bool Protect(StoneInstance? wanted, bool isProtected)
    {
        if (stones.Find(wanted?.InstanceID) is not { InstanceID: var id } stone)
            return false;
        // No request is sent when nothing would change, yet the result is true.
        if (stone.IsProtected != isProtected)
            Change(
                () => stones.Find(id)?.SetProtected(isProtected),
                stones.TellInventory,
                refused => StoneService.SetProtectedAsync(id, isProtected, refused)
            );
        return true;
    }

    public bool Lock(StoneInstance? wanted, IReadOnlyList<bool> locks)
    {
        if (stones.Find(wanted?.InstanceID) is not { InstanceID: var id } stone)
            return false;
        // A copy, so later edits to the caller's list don't reach the request. With 2 options, 4
        // locks are cut to the first 2.
        bool[] wished = [.. locks.Take(stone.SubOptions.Count)];
        Change(
            () => stones.Find(id)?.SetOptionLocks(wished),
            stones.TellInventory,
            refused => StoneService.SetOptionLocksAsync(id, wished, refused)
        );
        return true;
    }

    void Change(Action change, Action tell, Func<Action<string>, Task<List<StoneSaveData>?>> ask)
    {
        // Not awaited: Watch takes the task, and tell runs before the server's answer is needed.
        stones.Unconfirmed.Send(change, ask).Watch("changing a stone");
        tell();
    }
}
