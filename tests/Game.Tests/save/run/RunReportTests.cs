/*
 * Checks the buffer that gathers what happened in a run until the server has confirmed it.
 * BeginRun opens a report for a user and a run, the Add, Record and Set calls fill it,
 * FinalizeActive closes it with a result, and AcknowledgePending removes it by user, run and
 * number. RunSessionReportDispatcher does the closing and sends the report by way of
 * DurableOutboundQueue. The buffer's methods are called without a class name through the static
 * using. Its state outlives a game in a file, so some tests start a second game on the same files.
 */
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using static RunSessionReportBuffer;

public sealed class RunReportTests : IDisposable
{
    const string FileName = "run_session_report_buffer.json";

    /// <summary>
    /// Not readonly, because tests replace it with a second game on the same files; Dispose then
    /// ends whichever came last.
    /// </summary>
    GameDriver _driver = GameDriver.Start("dim");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_run_has_one_report_and_what_is_left_of_another_one_waits()
    {
        BeginRun("me", "a");
        BeginRun("me", "a");
        SetProgressMirrorAndPersist(2, 3);
        // Mirrored progress alone is not worth a report. None is made and no number is used up, as
        // the next one is still number 1.
        Assert.Null(FinalizeActive("clear"));
        BeginRun("me", "a");
        AddQuestProgress("q", 2, "today");
        AddQuestProgress("q", 3, "today");
        // Amounts are summed by quest and day: 2 and 3 become 5 for today, while a null day is
        // kept apart under an empty key.
        AddQuestProgress("q", 1, null);
        RecordAchievementProjection(4, 5, "list", 9);
        // A later projection can't set anything back: progress stays 5 and not 3, the empty
        // catalog doesn't replace "list", and the ticks stay 9.
        RecordAchievementProjection(4, 3, "", 8);
        // Beginning run b moves the unfinished report of run a to the pending ones, without a call
        // to FinalizeActive.
        BeginRun("me", "b");
        Report left = Assert.Single(SnapshotPendingForUid("me"));
        Assert.Equal(
            ("a", 1, "5 today, 1 ", 5L, "list", 9L),
            (
                left.runId,
                left.reportSeq,
                string.Join(", ", left.questDeltas.Select(static one => $"{one.amount} {one.dayKey}")),
                left.achievementEntries.Single().progress,
                left.achievementCatalogId,
                left.achievementClientTicks
            )
        );
        // Returning to run a opens its second report. Numbers count on within a run, so the server
        // can tell the two apart and each is acknowledged alone.
        BeginRun("me", "a");
        RecordKarmaPick("k");
        Assert.Equal(
            ("death", 2),
            FinalizeActive("death") is { } second ? (second.runResult, second.reportSeq) : default
        );
        AcknowledgePending("me", "a", 1);
        Assert.Equal([2], SnapshotPendingForUid("me").Select(static report => report.reportSeq));
        Assert.Empty(SnapshotPendingForUid("you"));
    }

    [Fact]
    public void Nothing_counts_twice_and_nothing_without_a_run()
    {
        Assert.Equal(0, AddEventShellDrop(5, "early"));
        // A run without a user opens no report.
        BeginRun("", "a");
        Assert.False(HasAnyActive);
        BeginRun("me", "a");
        // The call returns how much was counted. A key counts once, so the second "x" gives 0, and
        // a report holds at most 2000: after 1500 only 500 of the 800 fit, and "z" gets nothing.
        Assert.Equal(
            [1500, 0, 500, 0],
            [
                AddEventShellDrop(1500, "x"),
                AddEventShellDrop(1, "x"),
                AddEventShellDrop(800, "y"),
                AddEventShellDrop(1, "z"),
            ]
        );
        for (int i = 0; i < 40; i++)
            AddQuestProgress($"{i}", 1, "");
        // Each id from 1 to 100 comes twice. Discovered ones are kept once, which leaves 100;
        // selected ones may repeat and stop at 128 of the 200.
        for (int i = 0; i < 200; i++)
        {
            AddBlessDiscovered(i / 2 + 1);
            RecordSelectedBless(i / 2 + 1);
        }
        Report report = FinalizeActive("clear");
        // The run goes on: the game was closed before its end was saved.
        BeginRun("me", "a");
        // The keys are remembered for the run, beyond the closed report, so "x" still gives 0. The
        // limit starts afresh with the new report, so "new" is counted although 2000 were reached
        // before.
        Assert.Equal([0, 1], [AddEventShellDrop(1, "x"), AddEventShellDrop(1, "new")]);
        Assert.Equal(
            (2000, 32, 100, 128),
            (
                report.eventShellDropTotal,
                report.questDeltas.Count,
                report.blessDiscoveredIds.Count,
                report.selectedBlessIds.Count
            )
        );
    }

    /// <summary>Older games have put a copy into the queue, and it is still told.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("""{"runId":"a","reportSeq":1,"questDeltas":[{"questId":"q","amount":2,"dayKey":"today"}]}""")]
    public void It_is_kept_once_and_told_also_after_the_game_was_closed(string copy)
    {
        IFiles files = Game.Of<IFiles>();
        _driver.SignIn("me");
        ReleaseChannelContext.ApplyFromDto(new());
        // With the connection cut the report can't leave, so it has to wait until the second game.
        _driver.Server.IsCut = true;
        BeginRun("me", "a");
        AddQuestProgress("q", 2, "today");
        RunSessionReportDispatcher.FinalizeAndDispatch("me", "clear");
        QueueItem item = Assert.Single(DurableOutboundQueue.SnapshotForUid("me"));
        // The queue item must not carry the report's content, which stays in the buffer alone.
        Assert.DoesNotContain("today", item.payloadJson);
        if (copy.Length > 0)
        {
            // Builds the older state: the buffer's report is acknowledged, so that the copy inside
            // the queue item is the only one left to send.
            DurableOutboundQueue.RemoveWhere("me", one => one == item);
            AcknowledgePending("me", "a", 1);
            item.payloadJson = new WireJson().Write(
                new DurableOutboundQueue.RunSubmitSessionReportPayload { requestJson = copy }
            );
            DurableOutboundQueue.Enqueue(item);
        }
        // Pending writes have to reach the files before this game ends, since the next one knows
        // only what they hold.
        _driver.FinishSaving();
        _driver.Dispose();
        _driver = GameDriver.Start("dim", files: files);
        _driver.Find<DailyQuestManager>().IsOn = false;
        var server = new InstantServer();
        FirebaseHttpClient.SetInstanceForTests(server);
        _driver.SignIn("me");
        ReleaseChannelContext.ApplyFromDto(new());
        // Waits for the empty queue as well as the request, so that a second sending would be seen
        // by the check for a single one.
        _driver.StepUntil(() => server.Requests.Count > 0 && DurableOutboundQueue.SnapshotForUid("me").Count == 0, 40);
        (string function, string told) = Assert.Single(server.Requests);
        Assert.Equal("gameRunSubmitClientSessionReport", function);
        Assert.Contains("""{"questId":"q","amount":2,"dayKey":"today"}""", told);
        Assert.Empty(SnapshotPendingForUid("me"));
    }

    /// <summary>
    /// The server gets a field only if the report has one of the same name and type. Fill a new one here as well.
    /// </summary>
    [Fact]
    public void It_holds_whatever_the_server_asks_for()
    {
        var server = new InstantServer();
        FirebaseHttpClient.SetInstanceForTests(server);
        _driver.SignIn("me");
        ReleaseChannelContext.ApplyFromDto(new());
        BeginRun("me", "a");
        SetProgressMirrorAndPersist(2, 3);
        AddEventShellDrop(1, "x");
        AddQuestProgress("q", 2, "today");
        RecordAchievementProjection(4, 5, "list", 9);
        AddBlessDiscovered(6);
        RecordSelectedBless(6);
        RecordKarmaPick("k");
        RunSessionReportDispatcher.FinalizeAndDispatch("me", "clear");
        _driver.StepUntil(() => server.Requests.Count > 0, 40);
        var json = new WireJson();
        RunSubmitSessionReportRequest told = json.Read<RunSubmitSessionReportRequest>(server.Requests[0].Body),
            empty = new();
        // Lists the fields that arrived with the same value as in an untouched request, and
        // expects none but secondsAgo. Comparing them as JSON makes lists count by content, where
        // Equals would compare references.
        Assert.Empty(
            typeof(RunSubmitSessionReportRequest)
                .GetFields()
                .Where(field => json.Write(field.GetValue(told)) == json.Write(field.GetValue(empty)))
                .Select(static field => field.Name)
                .Except([nameof(empty.secondsAgo)]) // The run has just ended.
        );
    }

    /// <summary>What lies beside the file, and how many shells are known then.</summary>
    [Theory]
    [InlineData("", "", 3)]
    [InlineData("newer", "", 9)]
    [InlineData("torn", "", 3)]
    [InlineData("", "nobody's", 0)]
    public void It_survives_the_game(string beside, string file, int shells)
    {
        BeginRun("me", "a");
        AddEventShellDrop(3, "x");
        IFiles files = Game.Of<IFiles>();
        _driver.Dispose();
        string kept = Encoding.UTF8.GetString(files.Read(FileName));
        // A ".tmp" file that can be read wins over the main file, hence 9 shells. Cut off after 30
        // characters it is ignored, and the main file's 3 count.
        if (beside.Length > 0)
            files.Write(
                FileName + ".tmp",
                Encoding.UTF8.GetBytes(
                    beside == "torn"
                        ? kept[..30]
                        : kept.Replace("\"eventShellDropTotal\":3", "\"eventShellDropTotal\":9")
                )
            );
        // A report whose uid is empty belongs to nobody and isn't taken over by the player who
        // signs in, hence 0 shells and no active run.
        if (file.Length > 0)
            files.Write(FileName, Encoding.UTF8.GetBytes(kept.Replace("\"uid\":\"me\"", "\"uid\":\"\"")));
        _driver = GameDriver.Start("dim", files: files);
        _driver.SignIn("me");
        Assert.Equal((shells > 0, shells), (HasActiveFor("me", "a"), GetUnsettledEventShellDropTotal()));
        // The count depends on who is signed in, so another player must not see these shells.
        _driver.SignIn("you");
        Assert.Equal(0, GetUnsettledEventShellDropTotal());
    }
}
