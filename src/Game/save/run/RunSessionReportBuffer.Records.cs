/// <summary>What a report holds, and the file of them.</summary>
public static partial class RunSessionReportBuffer
{
    public sealed class Report
    {
        public int schemaVersion = 1;
        public string uid = "";
        public string runId = "";

        /// <summary>Counted from 1 in each run; while it is written, where the count begins.</summary>
        public int reportSeq;
        public long startedAtUnixMs;
        public long updatedAtUnixMs;
        public int stageIndex = -1;
        public int floorIndex = -1;
        public string runResult = "";
        public int eventShellDropTotal;
        public List<string> eventShellDropKeys = [];
        public List<QuestDelta> questDeltas = [];
        public List<AchievementProjectionEntry> achievementEntries = [];
        public string achievementCatalogId = "";
        public long achievementClientTicks;
        public List<int> blessDiscoveredIds = [];
        public List<int> selectedBlessIds = [];
        public List<string> karmaPicks = [];

        /// <summary>Nobody needs to hear of it.</summary>
        public bool IsEmpty =>
            eventShellDropTotal < 1
            && questDeltas.Count
                + achievementEntries.Count
                + blessDiscoveredIds.Count
                + selectedBlessIds.Count
                + karmaPicks.Count
                == 0;
        public bool HasValidIdentity => !string.IsNullOrWhiteSpace(uid) && !string.IsNullOrWhiteSpace(runId);
    }

    public sealed class QuestDelta
    {
        public string questId = "";
        public int amount;
        public string dayKey = "";
    }

    public sealed class AchievementProjectionEntry
    {
        /// <summary>A value of <see cref="AchievementTriggerType"/>.</summary>
        public int triggerType;
        public long progress;
    }

    /// <summary>The whole file.</summary>
    public sealed class PersistedState
    {
        /// <summary>Without a name when no run is reported.</summary>
        public Report active = new();

        /// <summary>The server hasn't answered them yet; the oldest come first.</summary>
        public List<Report> pendingReports = [];

        /// <summary>Runs that had reports, and the number of the last one, each at the same place.</summary>
        public List<string> seqRunIds = [];
        public List<int> seqValues = [];

        /// <summary>Whose shells were told; a run that goes on all the same doesn't bring them again.</summary>
        public List<ToldRun> toldRuns = [];
    }

    public sealed class ToldRun
    {
        public string runId = "";
        public List<string> dropKeys = [];
    }
}
