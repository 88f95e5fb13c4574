/*
 * Checks how quest progress is counted, stored, sent and reset, mostly by calling
 * DailyQuestManager directly and seldom through the popup. Progress comes in two ways:
 * ReportProgress for what the game has seen, and ReportConfirmedProgress for what the server has
 * granted to a certain player. Whether the quests are loaded when a report arrives decides what
 * becomes of it, so some tests begin with Read and others leave it out on purpose. The tests
 * around midnight move Wall.Begin and then let the game run until it notices.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;
using Xunit;

public sealed class QuestProgressTests : QuestGame
{
    [Fact]
    public void Progress_is_capped_and_never_falls()
    {
        Read();
        List<string> told = [];
        Quests.OnQuestProgressChanged += (quest, progress, target) => told.Add($"{quest} {progress}/{target}");
        // The target is 40, so 30 and 15 end at 40 and not at 45. The change of hero belongs to
        // none of the five quests, so it tells the listeners nothing.
        Quests.ReportProgress(DailyQuestType.KillMonster, 30);
        Quests.ReportProgress(DailyQuestType.KillMonster, 15);
        Quests.ReportProgress(DailyQuestType.HeroChange, 1);
        Assert.Equal(["daily_kill 30/40", "daily_kill 40/40"], told);
        // An older answer changes nothing, nor does one without quests.
        Quests.InitializeWithServerState(
            new()
            {
                currentDate = Quests.CurrentDailyId,
                selectedQuests = [Kill],
                questProgress = { [Kill] = 3 },
            }
        );
        Quests.InitializeWithServerState(new() { currentDate = "2000-01-01" });
        Assert.Equal(40, Quests.GetQuestProgress(Kill));
    }

    [Fact]
    public void A_screen_that_fails_keeps_nobody_from_hearing_of_a_quest()
    {
        Read();
        // This listener is added first and throws on each change of progress. The completion must
        // still be announced, and the exception must end up in the log as its only error.
        Quests.OnQuestProgressChanged += static (_, _, _) => throw new InvalidOperationException("a broken screen");
        List<string> done = [];
        Quests.OnQuestCompleted += done.Add;
        Quests.ReportProgress(DailyQuestType.KillMonster, 40);
        Assert.Equal([Kill], done);
        Assert.Contains("a broken screen", Assert.Single(Driver.Log.Errors));
        Driver.Log.Errors.Clear();
    }

    /// <summary>
    /// The report of a run tells the server what was done in it. It hears of everything else when a reward is taken.
    /// </summary>
    [Fact]
    public void What_was_done_in_a_run_counts_once()
    {
        Read();
        SaveLoadDataManager save = Driver.Find<SaveLoadDataManager>();
        // The seven foes fall between the beginning and the end of a run, so its report carries
        // them to the server. The three foes and the elevators come after it.
        save.ActiveRun.runInProgress = true;
        RunSessionReportBuffer.BeginRun(AuthRuntimeContext.Uid, "run");
        Quests.ReportProgress(DailyQuestType.KillMonster, 7);
        Driver.Run(1);
        RunSessionReportDispatcher.FinalizeAndDispatch(AuthRuntimeContext.Uid, "clear");
        save.ActiveRun.runInProgress = false;
        Quests.ReportProgress(DailyQuestType.KillMonster, 3);
        Quests.ReportProgress(DailyQuestType.UseElevator, 100);
        Settle();
        // Claiming the floors sends the progress of that quest, not of the foes. So the server
        // still knows 7 foes, neither 10 nor 14, while the game itself counts 10.
        Open().OnQuestClaimRequested(Floors);
        Settle();
        Assert.Equal(
            (7, 10),
            (
                Driver.Ask(static _ => DailyQuestService.GetDailyQuestStatusAsync(forceRefresh: true)).questProgress[
                    Kill
                ],
                Quests.GetQuestProgress(Kill)
            )
        );
    }

    [Fact]
    public void Forty_foes_in_one_step_are_one_write()
    {
        Read();
        SaveLoadDataManager save = Driver.Find<SaveLoadDataManager>();
        // Writes that are still due from the start must be done before the counting begins.
        Driver.FinishSaving();
        int writes = 0;
        save.OnLocalSaved += _ => writes++;
        // No step passes between these reports, so they can share one write. The loop further down
        // does step after each foe, but there the progress already stands at its target of 40.
        for (int foe = 0; foe < 40; foe++)
            Quests.ReportProgress(DailyQuestType.KillMonster, 1);
        Driver.Run(1);
        // Further ones change nothing that is kept.
        for (int foe = 0; foe < 40; foe++)
        {
            Quests.ReportProgress(DailyQuestType.KillMonster, 1);
            Driver.Step();
        }
        Driver.FinishSaving();
        Assert.Equal(40, Kept(Kill));
        // Other parts of the game may save something meanwhile, but none of the eighty foes causes a write of its own.
        Assert.InRange(writes, 1, 3);
        // Whoever leaves the game in the same step loses nothing.
        Quests.ReportProgress(DailyQuestType.UseElevator, 3);
        // No time passes between the report and the pause, so the pause itself must bring the 3
        // into the save data.
        Driver.Game.Application.SetPaused(true);
        Assert.Equal(3, Kept(Floors));

        // Reads the save data and not the manager. Single also fails if a quest has no entry or
        // more than one.
        int Kept(string quest) => save.Server.dailyQuestProgressList.Single(entry => entry.questId == quest).progress;
    }

    [Fact]
    public void What_the_server_has_granted_waits_for_the_first_word_of_the_day()
    {
        // The quests aren't loaded yet. The 5 foes are therefore not counted, while the 2 granted
        // floors are kept until the quests arrive. The 3 for another player and the 0 add nothing,
        // so 2 remains and not 5.
        Quests.ReportProgress(DailyQuestType.KillMonster, 5);
        Quests.ReportConfirmedProgress(DailyQuestType.UseElevator, 2, AuthRuntimeContext.Uid);
        Quests.ReportConfirmedProgress(DailyQuestType.UseElevator, 3, "somebody");
        Quests.ReportConfirmedProgress(DailyQuestType.UseElevator, 0, AuthRuntimeContext.Uid);
        Driver.Run(1);
        Assert.Equal((0, 2), (Quests.GetQuestProgress(Kill), Quests.GetQuestProgress(Floors)));
    }

    /// <summary>There was no line before midnight, so the progress of yesterday is still waiting.</summary>
    [Fact]
    public void What_the_server_has_granted_yesterday_doesnt_count_today()
    {
        Driver.Server.IsCut = true;
        Quests.ReportConfirmedProgress(DailyQuestType.UseElevator, 2, AuthRuntimeContext.Uid);
        Driver.Run(1);
        // The day changes while the granted progress is still waiting, so the first quests to
        // arrive are already those of the next day.
        Wall.Begin += TimeSpan.FromDays(1);
        Driver.Server.IsCut = false;
        Open();
        Assert.Equal((true, 0), (Quests.IsInitialized, Quests.GetQuestProgress(Floors)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_begins_without_a_line_gets_his_quests_within_a_minute_or_in_the_camp(bool comesHome)
    {
        Driver.Server.IsCut = true;
        Driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        Driver.Run(3);
        Assert.False(Quests.IsInitialized);
        Driver.Server.IsCut = false;
        Driver.Run(3);
        // During a run the return of the line alone doesn't load the quests within three seconds.
        // Reaching the camp does so in half a second; otherwise the next try comes within a
        // minute.
        Assert.False(Quests.IsInitialized);
        if (comesHome)
            Quests.ReachCamp();
        Driver.Run(comesHome ? 0.5f : 60);
        Assert.True(Quests.IsInitialized);
    }

    /// <summary>Also while play is paused and a claim still waits for the line.</summary>
    [Fact]
    public void At_midnight_of_the_server_the_next_day_begins()
    {
        DailyQuestUIController popup = Open();
        string day = Quests.CurrentDailyId;
        Driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        Game.Current.Clock.Pause(this);
        DoAll();
        // Just the first request for a single reward gets lost, so the claim is still open when
        // the day changes.
        Driver.Server.Troubled = ["questClaimReward"];
        Driver.Server.LostRequests = 1;
        popup.OnQuestClaimRequested(Kill);
        Driver.Run(1);
        CloseGifts();
        // Ten seconds before midnight the old day must still stand with all five quests done. The
        // ten seconds added below cross midnight, and the 62 seconds after that leave time for the
        // game to notice.
        Wall.Begin += TimeSpan.FromSeconds(DailyQuestClientTime.GetSecondsUntilNextAuthoritativeMidnight() - 10);
        Driver.Run(1);
        Assert.Equal(
            (day, 5),
            (Quests.CurrentDailyId, popup.Slots.Count(quest => Quests.IsQuestCompleted(quest.questId)))
        );
        Wall.Begin += TimeSpan.FromSeconds(10);
        Driver.Run(62);
        Assert.Equal(
            (DailyQuestClientTime.GetAuthoritativeLocalDateString(), 0, 0),
            (
                Quests.CurrentDailyId,
                Quests.ClaimedQuests.Count,
                popup.Slots.Count(quest => Quests.IsQuestCompleted(quest.questId))
            )
        );
        Assert.NotEqual(day, Quests.CurrentDailyId);
        // The claim is paid for the day on which it was made.
        Settle();
        // The late payment raises the gems, but must not mark the new day's quest as claimed.
        Assert.Equal((GemsAtFirst + GiftOf(Kill), 0), (Gems, Quests.ClaimedQuests.Count));
    }

    [Fact]
    public void At_midnight_nothing_of_yesterday_can_be_claimed_on_the_open_page()
    {
        DailyQuestUIController popup = Open();
        Driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        DoAll();
        Driver.Run(0.2f);
        Assert.True(popup.claimAllButton.isPressable);
        // Without a line the new quests can't be read, so the page has to empty itself by the
        // clock alone.
        Driver.Server.IsCut = true;
        Wall.Begin += TimeSpan.FromDays(1);
        Driver.StepUntil(() => popup.Slots.Count == 0, maxSeconds: 90);
        Assert.False(popup.claimAllButton.isPressable);
    }

    [Fact]
    public void Another_player_finds_his_own_quests()
    {
        Read();
        DoAll();
        AccountScopedCacheCoordinator.ClearAll();
        // The day is an empty string after clearing, not null.
        Assert.Equal((false, ""), (Quests.IsInitialized, Quests.CurrentDailyId));
    }
}
