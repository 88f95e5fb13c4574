/// <summary>
/// A roll that isn't settled yet, as the journal keeps it: who finds it sends the same again, and shows the same lines.
/// </summary>
public sealed class PendingReroll
{
    /// <summary>Nobody knows yet whether it is paid, it waits for the player's choice, or he has taken it.</summary>
    public const int Paying = 0,
        Paid = 1,
        Taking = 2;

    public string instanceId = "",
        chargeKey = "",
        applyKey = "";
    public List<StoneSubOption> options = [];

    /// <summary>Of the lines that it was rolled from.</summary>
    public List<bool> locks = [];
    public int rerollCountBefore;
    public ItemRarity rarityBefore;
    public int phase;

    public int CountLocks() => locks.Count(static isLocked => isLocked);

    public bool IsWholeFor(string stone) =>
        instanceId == stone
        && !string.IsNullOrEmpty(chargeKey)
        && !string.IsNullOrEmpty(applyKey)
        && options.Count > 0
        && phase is >= Paying and <= Taking;
}
