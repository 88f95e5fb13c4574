/// <summary>
/// The stone that the player has selected. Each list from the server makes all stones anew, so this one then has to be
/// found again by its identifier.
/// </summary>
sealed class ChosenStone
{
    static StoneManager Stones => StoneManager.Instance;

    public StoneInstance? Stone { get; set; }

    public bool IsInSocket => Stones.GetEquipSlotIndex(Stone) >= 0;

    public bool Is(StoneInstance? other) => other is not null && other.InstanceID == Stone?.InstanceID;

    /// <summary>
    /// Called when the stones were made anew. False when the selected one is gone; then none is selected.
    /// </summary>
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
