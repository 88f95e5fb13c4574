/// <summary>Lets a pass grow.</summary>
public sealed class PassAddExpRequest
{
    public string passId = "";
    public int points;
    public string idempotencyKey = "";
    public string appVersion = "";
}

public sealed class PassAddExpResponse
{
    public bool ok;
    /// <summary>
    /// This and the next two numbers stay 0 when the answer leaves them out, so look at ok first.
    /// </summary>
    public int newStarGem;
    public int newExp;
    public int newLevel;
    public bool idempotent;
}
