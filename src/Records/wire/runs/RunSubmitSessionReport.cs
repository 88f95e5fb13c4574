/// <summary>What happened in a run since the last report.</summary>
public sealed class RunSubmitSessionReportRequest
{
    public string clientUid = "";
    public string appVersion = "";
    public string runId = "";

    /// <summary>Counted from 1 in each run.</summary>
    public int reportSeq;
    public int stageIndex = -1;
    public int floorIndex = -1;
    public string runResult = "";
    public int eventShellDropTotal;
    public List<RunSessionQuestDeltaFb> questDeltas = [];
    public List<RunSessionAchievementEntryFb> achievementEntries = [];
    public string achievementCatalogId = "";
    public long achievementClientTicks;
    public List<int> blessDiscoveredIds = [];
    public List<int> selectedBlessIds = [];
    public List<string> karmaPicks = [];

    /// <summary>How long ago the run has ended. Without a line, the server hears of it late.</summary>
    public int secondsAgo;
}

public sealed class RunSessionQuestDeltaFb
{
    public string questId = "";
    public int amount;

    /// <summary>The day that the progress counts for.</summary>
    public string dayKey = "";
}

public sealed class RunSessionAchievementEntryFb
{
    /// <summary>A value of <see cref="AchievementTriggerType"/>.</summary>
    public int triggerType;
    public long progress;
}

public sealed class RunSubmitSessionReportResponse
{
    public bool ok;
    public string error = "";
    public bool idempotent;
    public string runId = "";
    public int reportSeq;
    public int shellAppliedAmount;
    public int shellClampedAmount;

    /// <summary>-1 when the answer doesn't say.</summary>
    public int eventCoin = -1;
    public int shellDailyDropCount;
    public int shellDailyDropCap;
    public int questAppliedCount;
    public int achievementAppliedCount;
    public int blessDiscoveredAppliedCount;
}
