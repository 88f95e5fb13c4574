/// <summary>What a change of stones has led to.</summary>
public sealed class StoneMutationResponse
{
    public bool ok;
    public string error = "";

    /// <summary>All stones after the change; null when the answer doesn't say.</summary>
    public List<StoneEntryFb>? items;
    public bool idempotent;
    public int grantedShardCount;
    public int stoneShardFinalCount;
    public int removedCount;
    public int costCharged;
}
