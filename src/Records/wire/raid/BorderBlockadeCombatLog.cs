/// <summary>How the fight of a raid went, so that an impossible score can be told from a good one.</summary>
public sealed class BorderBlockadeCombatLog
{
    public int version = 1;
    public string attemptId = "";
    public bool battleStarted;

    /// <summary>In game time.</summary>
    public long battleElapsedMilliseconds;

    /// <summary>In real time, pauses included.</summary>
    public long wallElapsedMilliseconds;

    /// <summary>In real time, without pauses and changes of hero.</summary>
    public long activeUnscaledMilliseconds;
    public long pausedMilliseconds;
    public long switchingMilliseconds;

    /// <summary>How often the party was hurt.</summary>
    public int damageEventCount;
    public long totalHpLoss;
    public long maxHpLoss;

    /// <summary>How many samples had no room in the log.</summary>
    public int droppedSamples;
    public bool truncated;
    public List<BorderBlockadeCombatPartyMember> party = [];
    public List<BorderBlockadeRaidBlessPlacement> blessings = [];

    /// <summary>One sample for each second of game time, as long as there is room.</summary>
    public List<BorderBlockadeCombatSample> samples = [];
}

public sealed class BorderBlockadeCombatPartyMember
{
    public int characterType;
    public int skinIndex;
}

public sealed class BorderBlockadeCombatSample
{
    public int second;
    public int partyIndex;

    /// <summary>The numbers here and below count from the fight's beginning to that second.</summary>
    public int damageEventCount;
    public long totalHpLoss;
    public long maxHpLoss;
}
