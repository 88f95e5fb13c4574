namespace Server;

/// <summary>A run that was paid for with stamina.</summary>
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

    /// <summary>The floor on which the run would be continued.</summary>
    public int checkpoint;

    /// <summary>
    /// How many floors were cleared when the run ended. If it ended on two machines, this is the better end. -1 while
    /// it is open, and for old runs where it wasn't stored.
    /// </summary>
    public int cleared = -1;
    public RunState state;
    public bool isBossDefeated;

    // These fields are for repeating an answer that a device has missed. The answer itself isn't stored, because it
    // would be outdated by then.
    public StageClear? clear;
    public List<int> wonBlessings = [];

    /// <summary>How many star seeds were paid for the run; -1 if its reward hasn't been claimed.</summary>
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
