using Engine;

/// <summary>What a report holds, and how it comes into it. Without a run nothing is noted.</summary>
public static partial class RunSessionReportBuffer
{
    const int MaxShellDelta = 2000, MaxQuestDeltas = 32, MaxAchievementEntries = 128, MaxBlessIds = 128, MaxAuditEntries = 128;

    /// <param name="dropKey">The same drop counts once.</param>
    /// <returns>How many of them count.</returns>
    public static int AddEventShellDrop(int amount, string dropKey)
    {
        int accepted = 0;
        if (amount > 0) Change(nameof(AddEventShellDrop), isKeptAtOnce: true, report =>
        {
            if (dropKey.Length > 0 && report.eventShellDropKeys.Contains(dropKey)) return false;
            accepted = Math.Min(amount, MaxShellDelta - report.eventShellDropTotal);
            if (accepted < amount) Log.Warning($"[RunReportBuffer] event shell delta clamped requested={amount} accepted={accepted}.");
            if (accepted < 1) return false;
            if (dropKey.Length > 0) report.eventShellDropKeys.Add(dropKey);
            report.eventShellDropTotal += accepted;
            return true;
        });
        return Math.Max(0, accepted);
    }

    /// <param name="dayKey">The day that it counts for.</param>
    public static void AddQuestProgress(string questId, int amount, string? dayKey)
    {
        if (questId.Length > 0 && amount > 0) Change(nameof(AddQuestProgress), isKeptAtOnce: false, report =>
        {
            string day = dayKey ?? "";
            if (report.questDeltas.Find(one => one.questId == questId && one.dayKey == day) is { } known) known.amount += amount;
            else if (IsFull(report.questDeltas.Count, MaxQuestDeltas, $"quest {questId}")) return false;
            else report.questDeltas.Add(new() { questId = questId, amount = amount, dayKey = day });
            return true;
        });
    }

    /// <summary>How far it has come, and not how much was added: a smaller number changes nothing.</summary>
    public static void RecordAchievementProjection(int triggerType, long progress, string? catalogId, long clientTicks)
    {
        if (triggerType >= 0 && progress > 0) Change(nameof(RecordAchievementProjection), isKeptAtOnce: false, report =>
        {
            if (!string.IsNullOrEmpty(catalogId)) report.achievementCatalogId = catalogId;
            report.achievementClientTicks = Math.Max(report.achievementClientTicks, clientTicks);
            if (report.achievementEntries.Find(one => one.triggerType == triggerType) is { } known) known.progress = Math.Max(known.progress, progress);
            else if (!IsFull(report.achievementEntries.Count, MaxAchievementEntries, $"achievement {triggerType}")) report.achievementEntries.Add(new() { triggerType = triggerType, progress = progress });
            return true;
        });
    }

    public static void AddBlessDiscovered(int blessItemId)
    {
        if (blessItemId > 0) Change(nameof(AddBlessDiscovered), isKeptAtOnce: false, report =>
        {
            if (report.blessDiscoveredIds.Contains(blessItemId) || IsFull(report.blessDiscoveredIds.Count, MaxBlessIds, $"blessing {blessItemId}")) return false;
            report.blessDiscoveredIds.Add(blessItemId);
            return true;
        });
    }

    /// <summary>Taken at an altar.</summary>
    public static void RecordSelectedBless(int blessItemId)
    {
        if (blessItemId > 0) Change(nameof(RecordSelectedBless), isKeptAtOnce: false, report => Append(report.selectedBlessIds, blessItemId));
    }

    /// <summary>Which karma card was taken.</summary>
    public static void RecordKarmaPick(string pickKey)
    {
        if (pickKey.Length > 0) Change(nameof(RecordKarmaPick), isKeptAtOnce: false, report => Append(report.karmaPicks, pickKey));
    }

    /// <summary>Where the hero is.</summary>
    public static void SetProgressMirrorAndPersist(int stageIndex, int floorIndex) => Change(nameof(SetProgressMirrorAndPersist), isKeptAtOnce: true, report =>
    {
        (report.stageIndex, report.floorIndex) = (stageIndex, floorIndex);
        return true;
    });

    /// <param name="change">False when it has changed nothing.</param>
    static void Change(string name, bool isKeptAtOnce, Func<Report, bool> change)
    {
        if (!HasAnyActive)
        {
            Log.Warning($"[RunReportBuffer] {name}: active 리포트 없음 — 무시 (BeginRun 미호출?)");
            return;
        }
        if (!change(State.active)) return;
        State.active.updatedAtUnixMs = NowUnixMs;
        if (isKeptAtOnce) File.Write();
    }

    static bool Append<T>(List<T> list, T one)
    {
        if (list.Count >= MaxAuditEntries) return false;
        list.Add(one);
        return true;
    }

    static bool IsFull(int count, int most, string what)
    {
        if (count >= most) Log.Warning($"[RunReportBuffer] {most} are in the report; {what} ignored.");
        return count >= most;
    }

    public sealed class Report
    {
        public int schemaVersion = 1;
        public string uid = "";
        public string runId = "";
        /// <summary>Counted from 1 in each run; 0 while it is written.</summary>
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
        public bool IsEmpty => eventShellDropTotal < 1 && questDeltas.Count + achievementEntries.Count + blessDiscoveredIds.Count + selectedBlessIds.Count + karmaPicks.Count == 0;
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
