/*
 * Collects shells, quest progress, achievements, blessings, karma cards and the hero's place in
 * the open report, State.active. Each public method hands Change a function that edits the report
 * and tells whether anything changed; most of them first refuse arguments that carry nothing.
 * Change then sets the time of the update and, for shells and the hero's place, writes the file at
 * once. Other changes stay in memory until a later write. The lists have upper limits, beyond
 * which new entries are logged and dropped.
 */
using Engine;

/// <summary>Notes what happens in the run. While no report is open, nothing is noted.</summary>
public static partial class RunSessionReportBuffer
{
    /// <summary>
    /// MaxShellDelta limits the total of a report and not a single drop. MaxAuditEntries holds for
    /// each list that Append fills, separately.
    /// </summary>
    const int MaxShellDelta = 2000,
        MaxQuestDeltas = 32,
        MaxAchievementEntries = 128,
        MaxBlessIds = 128,
        MaxAuditEntries = 128;

    /// <param name="dropKey">The same drop counts once.</param>
    /// <returns>How many of the shells count.</returns>
    public static int AddEventShellDrop(int amount, string dropKey)
    {
        // Stays 0 when no report is open or the drop is refused, so the caller is told that
        // nothing counted.
        int accepted = 0;
        if (amount > 0)
            Change(nameof(AddEventShellDrop), isKeptAtOnce: true, report =>
            {
                if (dropKey.Length > 0 && report.eventShellDropKeys.Contains(dropKey))
                    return false;
                // With 1990 shells in the report, a drop of 30 counts as 10; at 2000 the next one
                // counts as 0.
                accepted = Math.Clamp(MaxShellDelta - report.eventShellDropTotal, 0, amount);
                if (accepted < amount)
                    Log.Warning($"[RunReportBuffer] event shell delta clamped requested={amount} accepted={accepted}.");
                if (accepted < 1)
                    return false;
                // The key is stored only once shells have counted, so a drop refused at the limit
                // leaves no key behind.
                if (dropKey.Length > 0)
                    report.eventShellDropKeys.Add(dropKey);
                report.eventShellDropTotal += accepted;
                return true;
            });
        return accepted;
    }

    /// <param name="dayKey">The day for which the progress counts.</param>
    public static void AddQuestProgress(string questId, int amount, string? dayKey)
    {
        if (questId.Length > 0 && amount > 0)
            Change(nameof(AddQuestProgress), isKeptAtOnce: false, report =>
            {
                string day = dayKey ?? "";
                // Quest and day together identify an entry, and a null day becomes an empty one.
                // The search comes before the limit, so known entries still grow when all 32
                // places are taken.
                if (report.questDeltas.Find(one => one.questId == questId && one.dayKey == day) is { } known)
                {
                    known.amount += amount;
                    return true;
                }
                if (IsFull(report.questDeltas.Count, MaxQuestDeltas, $"quest {questId}"))
                    return false;
                report.questDeltas.Add(
                    new()
                    {
                        questId = questId,
                        amount = amount,
                        dayKey = day,
                    }
                );
                return true;
            });
    }

    /// <param name="progress">The total, and not what was added. One that is smaller than before is ignored.</param>
    /// <param name="catalogId">The last one given counts for the whole report.</param>
    public static void RecordAchievementProjection(int triggerType, long progress, string? catalogId, long clientTicks)
    {
        if (triggerType >= 0 && progress > 0)
            Change(nameof(RecordAchievementProjection), isKeptAtOnce: false, report =>
            {
                if (!string.IsNullOrEmpty(catalogId))
                    report.achievementCatalogId = catalogId;
                report.achievementClientTicks = Math.Max(report.achievementClientTicks, clientTicks);
                // Totals are compared and not added: 40 followed by 35 stays 40.
                if (report.achievementEntries.Find(one => one.triggerType == triggerType) is { } known)
                    known.progress = Math.Max(known.progress, progress);
                else if (!IsFull(report.achievementEntries.Count, MaxAchievementEntries, $"achievement {triggerType}"))
                    report.achievementEntries.Add(new() { triggerType = triggerType, progress = progress });
                // True even if no total rose, so the time of the update moves with each accepted
                // call.
                return true;
            });
    }

    public static void AddBlessDiscovered(int blessItemId)
    {
        if (blessItemId > 0)
            Change(nameof(AddBlessDiscovered), isKeptAtOnce: false, report =>
            {
                // Known blessings are sorted out first, so a repeat in a full list causes no
                // warning.
                if (
                    report.blessDiscoveredIds.Contains(blessItemId)
                    || IsFull(report.blessDiscoveredIds.Count, MaxBlessIds, $"blessing {blessItemId}")
                )
                    return false;
                report.blessDiscoveredIds.Add(blessItemId);
                return true;
            });
    }

    /// <summary>Notes a blessing that was taken at an altar.</summary>
    public static void RecordSelectedBless(int blessItemId)
    {
        // Unlike discoveries, repeats are kept: the same blessing taken twice stands in the list
        // twice.
        if (blessItemId > 0)
            Change(nameof(RecordSelectedBless), isKeptAtOnce: false, report =>
                Append(report.selectedBlessIds, blessItemId, $"blessing {blessItemId}")
            );
    }

    /// <summary>Notes a karma card that was taken.</summary>
    public static void RecordKarmaPick(string pickKey)
    {
        if (pickKey.Length > 0)
            Change(nameof(RecordKarmaPick), isKeptAtOnce: false, report =>
                Append(report.karmaPicks, pickKey, $"karma card {pickKey}")
            );
    }

    /// <summary>Notes where the hero is.</summary>
    public static void SetProgressMirrorAndPersist(int stageIndex, int floorIndex) =>
        Change(nameof(SetProgressMirrorAndPersist), isKeptAtOnce: true, report =>
        {
            // Only the latest place is kept, and the file is written even if the hero has not
            // moved.
            report.stageIndex = stageIndex;
            report.floorIndex = floorIndex;
            return true;
        });

    /// <param name="change">False when it has changed nothing.</param>
    static void Change(string name, bool isKeptAtOnce, Func<Report, bool> change)
    {
        if (!HasAnyActive)
        {
            Log.Warning($"[RunReportBuffer] {name}: no report is open, so it isn't noted.");
            return;
        }
        // A refused change leaves both the time and the file as they were.
        if (!change(State.active))
            return;
        // Set before the write, so that the file holds the new time too.
        State.active.updatedAtUnixMs = NowUnixMs;
        if (isKeptAtOnce)
            File.Write();
    }

    static bool Append<T>(List<T> list, T one, string what)
    {
        if (IsFull(list.Count, MaxAuditEntries, what))
            return false;
        list.Add(one);
        return true;
    }

    static bool IsFull(int count, int most, string what)
    {
        // Warns as well as tests, so ask only when an entry is about to be added.
        if (count >= most)
            Log.Warning($"[RunReportBuffer] {most} are in the report; {what} ignored.");
        return count >= most;
    }
}
