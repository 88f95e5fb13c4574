/// <summary>
/// A roll that isn't settled yet, as the journal keeps it. After a restart the same request is sent again, and the same
/// lines are shown.
/// </summary>
public sealed class PendingReroll
{
    public string instanceId = "",
        chargeKey = "",
        applyKey = "";
    public List<StoneSubOption> options = [];

    /// <summary>The locks of the lines that were there before the roll.</summary>
    public List<bool> locks = [];
    public int rerollCountBefore;
    public ItemRarity rarityBefore;
    public RerollPhase phase;

    public int CountLocks() => locks.Count(static isLocked => isLocked);

    public bool IsWholeFor(string stone) =>
        instanceId == stone
        && !string.IsNullOrEmpty(chargeKey)
        && !string.IsNullOrEmpty(applyKey)
        && options.Count > 0
        && Enum.IsDefined(phase);
}

/// <summary>How far a roll is. The journal keeps the numbers.</summary>
public enum RerollPhase
{
    /// <summary>The server hasn't confirmed the payment yet.</summary>
    Paying = 0,

    /// <summary>The roll waits for the player's choice.</summary>
    Paid = 1,

    /// <summary>The player has taken the roll, and the server has to confirm that.</summary>
    Taking = 2,
}
