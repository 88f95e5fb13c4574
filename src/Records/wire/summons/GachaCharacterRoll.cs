/// <summary>Draws fragments of heroes.</summary>
public sealed class GachaCharacterRollRequest
{
    public int count;
    public string idempotencyKey = "";
}

public sealed class GachaCharacterRollResponse
{
    /// <summary>
    /// False until it is set, so an answer that leaves it out reads as a refusal.
    /// </summary>
    public bool ok;
    public string error = "";
    /// <summary>
    /// Starts empty, so silence and a draw without results look the same.
    /// </summary>
    public List<GachaCharacterResultEntryFb> results = [];

    /// <summary>Below 0 when the answer doesn't say.</summary>
    public int remainingGem = -1;
    public bool idempotent;
}

public sealed class GachaCharacterResultEntryFb
{
    public string fragmentKey = "";
    public int amount;
}
