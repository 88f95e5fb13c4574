namespace Server;

/// <summary>One run that was paid for.</summary>
sealed class Run
{
    public string id = "";
    public CampaignStageRoute route = new();
    public long seed,
        karmaSeed,
        startedAtTicks;
    public int playerType;
    public int paid,
        multiplier = 1;
    public float scale = 1;
    public int floors;

    /// <summary>The floor on which it would go on.</summary>
    public int checkpoint;

    /// <summary>
    /// The floors that were cleared at its best end: a run may end on two machines. -1 before that, and when it ended
    /// before this was written down.
    /// </summary>
    public int cleared = -1;
    public RunState state;
    public bool isBossDefeated;

    // These tell an answer again that a device has missed. The answer itself isn't kept: by then it would take back
    // what came after it.
    public StageClear? clear;
    public List<int> wonBlessings = [];

    /// <summary>-1 until its reward was claimed.</summary>
    public int paidStarSeeds = -1;

    public bool IsOpen => state == RunState.Open;
}

enum RunState
{
    Open,
    Cleared,
    Lost,
    GivenUp,
}
