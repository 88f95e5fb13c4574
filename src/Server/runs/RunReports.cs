namespace Server;

/// <summary>
/// Receives reports about what was found and done in a run, and keeps the last answers. Runs of special modes choose
/// their own ids, so a request can invent some. What they can bring is limited by the day, and the number of stored
/// answers is limited here.
/// </summary>
sealed class RunReports
{
    /// <summary>
    /// How many answers are stored. A device sends its reports in order, and repeats only the last one.
    /// </summary>
    const int Remembered = 32;

    public List<RunSubmitSessionReportResponse> answers = [];

    /// <summary>Counts what a report contains. The same report again gets the same answer.</summary>
    [Function("gameRunSubmitClientSessionReport", KnowsRepeats = true)]
    static RunSubmitSessionReportResponse Submit(Account account, RunSubmitSessionReportRequest asked)
    {
        if (asked.runId.Length is 0 or > Runs.LongestId)
            throw new RefusedException("INVALID_ARGUMENT", "A report needs the name of its run.");
        RunReports told = account.Get<RunReports>();
        if (told.Find(asked) is { } first)
        {
            first.idempotent = true;
            return TellAgain(account, first);
        }
        int shells = EventShells.PayDrops(account, asked.eventShellDropTotal, account.MsOf(asked.secondsAgo));
        return TellAgain(
            account,
            told.Add(
                new()
                {
                    ok = true,
                    runId = asked.runId,
                    reportSeq = asked.reportSeq,
                    shellAppliedAmount = shells,
                    shellClampedAmount = Math.Max(0, asked.eventShellDropTotal - shells),
                    questAppliedCount = DailyQuests.Count(account, asked.questDeltas),
                    blessDiscoveredAppliedCount = Blessings.Discover(account, asked.blessDiscoveredIds),
                    achievementAppliedCount = Achievements.Raise(
                        account,
                        asked.achievementEntries.Select(static one => new AchievementProgressEntryFb
                        {
                            triggerType = one.triggerType,
                            progress = (int)Math.Clamp(one.progress, 0, int.MaxValue),
                        })
                    ),
                }
            )
        );
    }

    /// <summary>Fills in the current number of shells, also for a repeated answer.</summary>
    static RunSubmitSessionReportResponse TellAgain(Account account, RunSubmitSessionReportResponse first)
    {
        EventShellStatusResponse shells = EventShells.Tell<EventShellStatusResponse>(account);
        first.eventCoin = shells.eventCoin;
        first.shellDailyDropCount = shells.dailyDropCount;
        first.shellDailyDropCap = shells.dailyDropCap;
        return first;
    }

    RunSubmitSessionReportResponse? Find(RunSubmitSessionReportRequest asked) =>
        answers.Find(answer => answer.runId == asked.runId && answer.reportSeq == asked.reportSeq);

    RunSubmitSessionReportResponse Add(RunSubmitSessionReportResponse answer)
    {
        answers.Add(answer);
        if (answers.Count > Remembered)
            answers.RemoveAt(0);
        return answer;
    }
}
