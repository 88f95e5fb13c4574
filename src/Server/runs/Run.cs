namespace Server;

/// <summary>One run that was paid for.</summary>
sealed class Run
{
    public string id = "";
    public CampaignStageRoute route = new();
    public long seed, karmaSeed, startedAtTicks;
    public int playerType;
    public int paid, multiplier = 1;
    public float scale = 1;
    public int floors;
    /// <summary>The floor on which it would go on.</summary>
    public int checkpoint;
    public RunState state;
    public bool isBossDefeated;

    public bool IsOpen => state == RunState.Open;
}

enum RunState { Open, Cleared, Lost, GivenUp }
