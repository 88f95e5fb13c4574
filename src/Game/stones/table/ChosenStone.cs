/// <summary>
/// The stone that the player has in hand. All stones are made anew with each list of the server, so this one has to be
/// found again by its name.
/// </summary>
sealed class ChosenStone
{
    static StoneManager Stones => StoneManager.Instance;

    public StoneInstance? Stone { get; set; }

    public bool IsInSocket => Stones.GetEquipSlotIndex(Stone) >= 0;

    public bool Is(StoneInstance? other) => other is not null && other.InstanceID == Stone?.InstanceID;

    /// <summary>False when the chosen stone is gone, and then none is chosen.</summary>
    public bool FindAgain()
    {
        if (Stone is null)
            return true;
        Stones.TryGetByInstanceId(Stone.InstanceID, out StoneInstance? now);
        Stone = now;
        return now is not null;
    }

    /// <summary>
    /// The socket that a stone would go into: the first open one that is empty, or else the first, which is always
    /// open.
    /// </summary>
    public static int FindTarget()
    {
        for (int slot = 0; slot < StoneManager.EquipSlotCount; slot++)
            if (Stones.IsEquipSlotUnlocked(slot) && Stones.GetEquipped(slot) is null)
                return slot;
        return 0;
    }
}
