/// <summary>
/// A roll that isn't settled yet, as the journal keeps it: who finds it sends the same again, and shows the same lines.
/// </summary>
public sealed class PendingReroll
{
    public string instanceId = "",
        chargeKey = "",
        applyKey = "";
    public List<StoneSubOption> options = [];

    /// <summary>Of the lines that it was rolled from.</summary>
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

/// <summary>Kept by its number.</summary>
public enum RerollPhase
{
    /// <summary>Nobody knows yet whether it is paid.</summary>
    Paying = 0,

    /// <summary>It waits for the player's choice.</summary>
    Paid = 1,

    /// <summary>He has chosen it, and the server has to hear of it.</summary>
    Taking = 2,
}
