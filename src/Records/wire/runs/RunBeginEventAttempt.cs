/// <summary>Enters a special mode that was paid for before.</summary>
public sealed class RunBeginEventAttemptRequest
{
    public string attemptId = "";
    public string mode = "";
    public int level;
    public int rewardMultiplier = 1;
    public string entryCostType = "";
    public int entryCostAmount;
}

public sealed class RunBeginEventAttemptResponse
{
    public bool ok;
    public string error = "";
    public string attemptId = "";
    public bool idempotent;
}
