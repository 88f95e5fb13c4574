/// <summary>The records of a report and of their file.</summary>
public static partial class RunSessionReportBuffer
{
    public sealed class Report
    {
        public int schemaVersion = 1;
        public string uid = "";
        public string runId = "";

        /// <summary>
        /// The number of the report within its run. An open report has none yet. It only says after which number its
        /// run goes on counting: 0, or another thousand each time that the run was continued.
        /// </summary>
        public int reportSeq;

        // For people who read the file; the server doesn't get them.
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

        /// <summary>An empty report isn't sent.</summary>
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
        /// <summary>The open report. It has no name while there is no run.</summary>
        public Report active = new();

        /// <summary>Reports that the server hasn't answered yet, the oldest first.</summary>
        public List<Report> pendingReports = [];

        /// <summary>Runs that had reports. <see cref="seqValues"/> has the number of each one's last report.</summary>
        public List<string> seqRunIds = [];
        public List<int> seqValues = [];

        /// <summary>
        /// Runs whose shells were reported. If such a run goes on all the same, the same shells don't count again.
        /// </summary>
        public List<ToldRun> toldRuns = [];
    }

    public sealed class ToldRun
    {
        public string runId = "";
        public List<string> dropKeys = [];
    }
}
