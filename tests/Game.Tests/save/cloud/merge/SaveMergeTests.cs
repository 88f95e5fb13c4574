/*
 * Checks what becomes of the save on this device when a save from another device is joined with
 * it. A test usually fills both saves, Here and There, calls Overwrite, and then reads the outcome
 * through Here and Save; two tests build the joining objects themselves and skip the text. Tests
 * about goods used up since an earlier copy begin with Prepare, which records that copy on both
 * sides, and Copy builds the record. As Prepare sets the run counts, a test that needs other
 * counts must change them afterwards.
 */
using System.Reflection;
using Xunit;

public sealed class SaveMergeTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so both saves start afresh and
    /// Dispose clears up after each case.
    /// </summary>
    readonly SavedGame _game = new SavedGame().Load();
    /// <summary>
    /// Overwrite turns this save into text only when it is called, so whatever a test changes in it
    /// before then still counts.
    /// </summary>
    readonly GameSaveData _copy = NewSave.Create();

    /// <summary>
    /// These are looked up at each use and must stay so. Overwriting puts a new object in
    /// CurrentGameData, and a save kept in a variable from before would not show what was merged.
    /// </summary>
    SaveLoadDataManager Save => _game.Save;
    LocalData Here => Save.Local;
    LocalData There => _copy.local;

    /// <summary>
    /// Both devices start in the camp, between runs, so that a test about a run has to set its own
    /// place, as Begin does below.
    /// </summary>
    public SaveMergeTests() => Save.Progress.currentStage = _copy.activeRun.progress.currentStage = StageType.Camp;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Here has been played on, so its hero and its skins stay. The higher run count, 8 against 3,
    /// comes over, and so do the volume, the mine floor and the language, which the test sets only
    /// on the other device.
    /// </summary>
    [Fact]
    public void Choices_of_this_device_stay_and_what_was_counted_comes_along()
    {
        // A count above zero matters beyond the number itself: a device without runs would take
        // over the hero of the other one.
        Here.runCount = 3;
        Here.selectedPlayerType = PlayerType.Archer;
        Here.lastRecordedCombatPower = 900;
        // The test gives the other device no play time, so 7000 would be lost if the incoming save
        // simply replaced this one.
        Here.analyticsCumulativePlayTimeMs = 7000;
        Here.characterSkinSelections = [new() { type = PlayerType.Mage, selectedSkinIndex = 2 }];
        There.runCount = 8;
        There.selectedPlayerType = PlayerType.Mage;
        There.lastRecordedCombatPower = 800;
        There.bgmVolume = 0.25f;
        There.hiddenMineFloorProgress = 4;
        There.preferredLocaleCode = "en-US";
        // Overwrite asks to preserve the pending end of this device. Here nothing is pending, so
        // neither the flag nor the event "e" may come in from the other save.
        There.limitedPackagePendingNormalRunEnd = true;
        There.limitedPackagePendingNormalRunEndEventId = "e";
        Overwrite();
        Assert.Equal(
            (8, PlayerType.Archer, 900, 0.25f, 4, "en-US"),
            (
                Here.runCount,
                Here.selectedPlayerType,
                Here.lastRecordedCombatPower,
                Here.bgmVolume,
                Here.hiddenMineFloorProgress,
                Here.preferredLocaleCode
            )
        );
        Assert.Equal(
            (7000L, false, ""),
            (
                Here.analyticsCumulativePlayTimeMs,
                Here.limitedPackagePendingNormalRunEnd,
                Here.limitedPackagePendingNormalRunEndEventId
            )
        );
        Assert.Equal(2, Assert.Single(Here.characterSkinSelections).selectedSkinIndex);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_server_gets_nothing_of_another_players_save(bool isStrangers)
    {
        // Starting from the default leaves the other facts unset, so the two cases differ only in
        // whose save it is.
        PullFacts facts = default(PullFacts) with { HasNothingOfHis = isStrangers, HasAnswer = true, HasText = true };
        var pulled = new PulledSave(Save, "me", facts, _copy)
        {
            IsStrangers = isStrangers,
            Answer = new(),
            Problem = null,
        };
        // Null means that there is nothing to send. A save of his own gives a joined save instead.
        Assert.Equal(isStrangers, pulled.JoinForServer() is null);
    }

    [Fact]
    public void Of_two_records_the_better_one_counts()
    {
        Here.runCount = 1; // Or this would be a new device, which has none.
        // The two Prison entries are different records, as only the second has a linear key. The
        // other device's 5 is compared with the 7 and leaves the 2 alone.
        Here.bestSurviveFloorsByStage =
        [
            new() { stageType = StageType.Prison, bestFloor1Based = 7 },
            new()
            {
                stageType = StageType.Prison,
                hasLinearStageKey = true,
                linearStageKey = 3,
                bestFloor1Based = 2,
            },
            new() { stageType = StageType.Sewer, bestFloor1Based = -1 },
        ];
        There.bestSurviveFloorsByStage = [new() { stageType = StageType.Prison, bestFloor1Based = 5 }];
        // At "even" the scores are equal and the shorter time decides, 95000 against 97000. At
        // "lower" the 1200 of the other device wins over 1100. "wrong" stands only here and has
        // numbers below zero.
        Here.borderBlockadeBestScores = [Raid("even", 1200, 95000), Raid("lower", 1100), Raid("wrong", -1, -1)];
        There.borderBlockadeBestScores = [Raid("even", 1200, 97000), Raid("lower", 1200)];
        Here.borderBlockadeLeaderboardBestScoreCache = [new() { eventId = "wrong", bestScore = -1 }];
        Overwrite();
        // The Sewer floor of -1 comes out as 0, although the other device has no entry to compare
        // it with.
        Assert.Equal([7, 2, 0], Here.bestSurviveFloorsByStage.Select(floor => floor.bestFloor1Based));
        Assert.Equal(
            [(1200L, 95000), (1200L, 0), (0, 0)],
            Here.borderBlockadeBestScores.Select(raid => (raid.bestScore, raid.clearTimeMilliseconds))
        );

        // The cache follows the same rule as the scores: an entry known only here is kept, but its
        // -1 is raised to 0.
        Assert.Equal(0, Assert.Single(Here.borderBlockadeLeaderboardBestScoreCache).bestScore);

        static BorderBlockadeBestScoreSave Raid(string season, int score, int milliseconds = 0) =>
            new()
            {
                eventId = season,
                bestScore = score,
                clearTimeMilliseconds = milliseconds,
            };
    }

    /// <summary>
    /// The number of a hint says how often he has read it. That of a novelty is 1 once he has seen all its panels.
    /// </summary>
    [Theory]
    [InlineData("settings.keys.step", 3, 1, 3)]
    [InlineData("settings.keys.step", 1, 3, 3)]
    [InlineData("camp_content_unlock_stage3_popup_shown_v1", 1, 2, 1)]
    [InlineData("camp_content_unlock_stage3_popup_shown_v1", 3, 2, 3)]
    public void What_he_was_told_on_either_device_is_not_told_again(string key, int here, int there, int known)
    {
        // For the hint the larger number counts, so 1 here and 3 there give 3. For the novelty the
        // number of this device stays once it has one: 1 and 2 give 1, while 3 and 2 give 3.
        Here.runCount = 1;
        Here.shownIntroductions[key] = here;
        There.shownIntroductions[key] = there;
        Overwrite();
        Assert.Equal(known, Here.shownIntroductions[key]);
    }

    [Fact]
    public void What_he_has_won_or_read_on_either_device_he_knows()
    {
        Here.runCount = 1; // Or this would be a new device, which knows nothing.
        // Lists of ids are united without doubles, those of this device first: "b", "a" and "c",
        // "a" become "b", "a", "c". The assertions below check that order too.
        Here.unlockedBossBlessingItemIds = [5];
        Here.dontShowNoticeIds = ["b", "a"];
        There.unlockedBossBlessingItemIds = [6];
        There.dontShowNoticeIds = ["c", "a"];
        Here.shownIntroductions = new()
        {
            ["poison"] = 1,
            ["shop"] = 1,
            ["door"] = 1,
        };
        // "shop" rises from 1 to 2, but the 0 at "door" must not set back the 1 from here, and
        // "poison" must survive though it is missing there.
        There.shownIntroductions = new() { ["shop"] = 2, ["door"] = 0 };
        Here.readHeroDictionaryStoryIds = ["first"];
        There.readHeroDictionaryStoryIds = ["second"];
        (Here.inAppReviewPromptShown, Here.inAppReviewPromptShownUid) = (true, "player");
        // Visits are compared person by person and not added up: 1 and 4 give 4, 6 and 5 give 6.
        // Hazel is known only here and keeps her 9.
        Here.metPeople = new()
        {
            ["hazel"] = new() { visits = 9 },
            ["zeriz"] = new() { visits = 1 },
            ["reni"] = new() { visits = 6 },
        };
        There.metPeople = new()
        {
            ["zeriz"] = new() { visits = 4 },
            ["reni"] = new() { visits = 5 },
        };
        Overwrite();
        Assert.Equal(
            (9, 4, 6),
            (Here.metPeople["hazel"].visits, Here.metPeople["zeriz"].visits, Here.metPeople["reni"].visits)
        );
        Assert.Equal(["first", "second"], Here.readHeroDictionaryStoryIds);
        Assert.Equal((true, "player"), (Here.inAppReviewPromptShown, Here.inAppReviewPromptShownUid));
        Assert.Equal([5, 6], Here.unlockedBossBlessingItemIds);
        Assert.Equal(["b", "a", "c"], Here.dontShowNoticeIds);
        Assert.Equal(
            (1, 2, 1),
            (Here.shownIntroductions["poison"], Here.shownIntroductions["shop"], Here.shownIntroductions["door"])
        );
    }

    /// <summary>The news that hung at the board then. What has come since is new to him.</summary>
    [Theory]
    [InlineData("2026-05-02", "2026-05-01", "2026-05-02", "here")]
    [InlineData("2026-05-01", "2026-05-02", "2026-05-02", "there")]
    [InlineData("2026-05-02", "2026-05-02", "2026-05-02", "here there")]
    [InlineData("2026-05-02", "", "2026-05-02", "here")]
    public void News_that_he_has_hidden_for_today_are_hidden_on_all_devices(
        string here,
        string there,
        string day,
        string hidden
    )
    {
        // The later day wins together with its own ids, and the ids of an earlier day are dropped.
        // Only if the days are equal are both lists joined, this device's first. No day at all
        // loses against any day.
        Here.runCount = 1;
        (Here.noticePopupSuppressDate, Here.noticePopupSuppressIds) = (here, ["here"]);
        (There.noticePopupSuppressDate, There.noticePopupSuppressIds) = (there, there == "" ? [] : ["there"]);
        Overwrite();
        Assert.Equal((day, hidden), (Here.noticePopupSuppressDate, string.Join(' ', Here.noticePopupSuppressIds)));
    }

    /// <summary>
    /// The count belongs to its day, so the later day brings its own count, even if that is the
    /// lower one. On the same day the larger count stands, 2 out of 2 and 1, and not their sum of
    /// 3.
    /// </summary>
    [Theory]
    [InlineData("2026-05-02", "2026-05-01", 2)]
    [InlineData("2026-05-01", "2026-05-02", 1)]
    [InlineData("2026-05-02", "2026-05-02", 2)]
    public void The_free_boosts_of_a_day_are_for_all_devices_together(string here, string there, int used)
    {
        Here.runCount = 1;
        (Here.actionSpeedBoostLastResetDate, Here.dailyActionSpeedBoostAdCount) = (here, 2);
        (There.actionSpeedBoostLastResetDate, There.dailyActionSpeedBoostAdCount) = (there, 1);
        Overwrite();
        Assert.Equal(("2026-05-02", used), (Here.actionSpeedBoostLastResetDate, Here.dailyActionSpeedBoostAdCount));
    }

    /// <summary>
    /// Unlike its neighbours this test sets no run count here, and that is what makes the device a
    /// new one.
    /// </summary>
    [Fact]
    public void On_a_new_device_he_finds_the_hero_whom_he_played_last()
    {
        // The server has told it already what he has learnt.
        Save.Server.tutorialDone = true;
        Save.Server.campTutorialDone = true;
        // The other tests keep the hero of this device. Here he has to come from the other save,
        // along with what was won there.
        There.selectedPlayerType = PlayerType.Mage;
        There.unlockedBossBlessingItemIds = [6];
        // This record says which copies the other device has made. It must not come along, or this
        // device would go on under the name "other".
        There.serverCopy = new() { device = "other", number = 9 };
        Overwrite();
        Assert.Equal(
            (PlayerType.Mage, 6, ""),
            (Here.selectedPlayerType, Assert.Single(Here.unlockedBossBlessingItemIds), Here.serverCopy.device)
        );
    }

    /// <summary>
    /// What can only be gained is kept from either side. Gems can be spent, so the incoming 20
    /// stands, and neither the larger 500 nor a sum.
    /// </summary>
    [Fact]
    public void What_was_once_won_or_bought_stays()
    {
        Save.Server.permanentLevels = [new()];
        Save.Server.shineCrystalFirstPurchaseGranted20 = true;
        Save.Server.discoveredBlessingItemIds = [77];
        Save.Server.starGem = 500;
        _copy.server.astraContentUnlockTutorialDone = true;
        _copy.server.discoveredBlessingItemIds = [78];
        _copy.server.starGem = 20;
        Overwrite();
        Assert.Equal(
            (1, true, true, 20),
            (
                Save.Server.permanentLevels.Count,
                Save.Server.shineCrystalFirstPurchaseGranted20,
                Save.Server.astraContentUnlockTutorialDone,
                Save.Server.starGem
            )
        );
        // Sorting before the comparison leaves the order of the merged ids open.
        Assert.Equal([77, 78], Save.Server.discoveredBlessingItemIds.Order());
    }

    /// <summary>A bonus for the first purchase of each pack would be paid again, or never.</summary>
    [Fact]
    public void Each_first_purchase_is_known_whichever_device_made_it()
    {
        // The fields are found by the start of their name, so a field for another pack is tested
        // without being listed here.
        FieldInfo[] packs =
        [
            .. typeof(ServerAuthorityData)
                .GetFields()
                .Where(static field =>
                    field.Name.StartsWith("shineCrystalFirstPurchaseGranted", StringComparison.Ordinal)
                ),
        ];
        // Without this check a renamed field would leave the list empty, and Assert.All passes on
        // an empty list. A new pack has to raise the number.
        Assert.Equal(6, packs.Length);
        // Packs 0, 2 and 4 are bought here and 1, 3 and 5 there, so copying the flags of one side
        // alone would lose three of them.
        for (int i = 0; i < packs.Length; i++)
            packs[i].SetValue(i % 2 == 0 ? Save.Server : _copy.server, true);
        Overwrite();
        Assert.All(packs, pack => Assert.Equal(true, pack.GetValue(Save.Server)));
    }

    /// <summary>
    /// An empty id stands for the camp. What was prepared here stays only if both are in the camp.
    /// The mark of the beaten boss stays only if both are in the same run, "a" and "a"; with "a"
    /// and "b" nothing is kept.
    /// </summary>
    [Theory]
    [InlineData("", "", "blessed")]
    [InlineData("a", "", "")]
    [InlineData("", "a", "")]
    [InlineData("a", "b", "")]
    [InlineData("a", "a", "boss")]
    public void The_camp_of_this_device_gets_into_no_run(string here, string there, string kept)
    {
        Begin(Save.ActiveRun, here);
        Begin(_copy.activeRun, there);
        Here.runCount = 1;
        // This is set only here, so it can be true afterwards only if the merge has carried it
        // over from this device.
        Save.ActiveRun.stageBossDefeated = here.Length > 0;
        Save.Player1.ownedBlessings = [new() { instanceId = "x", itemId = (int)ItemIDType.ResonanceStoneChance }];
        Save.Player1.cursedSlots3x3[4] = true;
        Save.ActiveRun.inventory.karmaShopPermHp = 4;
        // The shield is for one session and is expected to be gone in each case, even where the
        // health beside it is kept.
        Save.ActiveRun.inventory.karmaShopSessionShieldAmount = 6;
        Save.Progress.campBlessSeed = 9;
        _copy.activeRun.progress.currentFloorInStage = 3;
        Overwrite();
        bool isCarried = kept == "blessed";
        Assert.Equal(
            (isCarried ? 1 : 0, isCarried, isCarried ? 4 : 0, isCarried ? 9 : 0, 0),
            (
                Save.Player1.ownedBlessings.Count,
                Save.Player1.cursedSlots3x3[4],
                Save.ActiveRun.inventory.karmaShopPermHp,
                Save.Progress.campBlessSeed,
                Save.ActiveRun.inventory.karmaShopSessionShieldAmount
            )
        );
        // The id comes from the other save whatever happens to the goods: that save decides which
        // run goes on.
        Assert.Equal((there, kept == "boss"), (Save.ActiveRun.runId, Save.ActiveRun.stageBossDefeated));

        static void Begin(ActiveRunData run, string id)
        {
            run.runId = id;
            run.runInProgress = id.Length > 0;
            run.progress.currentStage = id.Length > 0 ? StageType.Prison : StageType.Camp;
            // Ten rooms give the run a stage in which floor 3, set above for the other device,
            // exists.
            if (id.Length > 0)
                run.progress.currentStageData = new() { roomSequence = [.. Enumerable.Repeat(RoomType.Combat, 10)] };
        }
    }

    /// <summary>
    /// The mark is not built by Copy, yet it must still count as a copy that the other device has
    /// gone on from. So the seed 9 that Prepare sets here gives way to the other save, which has
    /// none.
    /// </summary>
    [Fact]
    public void What_was_used_up_on_the_other_device_stays_so_after_an_update()
    {
        const string MarkOfAnEarlierVersion = "99447eececf1f191";
        Prepare(MarkOfAnEarlierVersion);
        Overwrite();
        Assert.Equal(0, Save.Progress.campBlessSeed);
    }

    /// <summary>
    /// Of what Hazel has sold here nothing is lost, and nothing comes back that the other device knew and has used.
    /// </summary>
    /// <param name="copied">Which blessings waited in the newest copy from here.</param>
    [Theory]
    [InlineData(new int[0], new int[0], new int[0], new[] { 5, 7 }, new[] { 7 })]
    [InlineData(new int[0], new[] { 9 }, new int[0], new[] { 9, 5, 7 }, new[] { 7 })]
    [InlineData(new int[0], new[] { 8 }, new[] { 8 }, new[] { 8, 5, 7 }, new[] { 8, 7 })]
    [InlineData(new[] { 7 }, new[] { 9 }, new int[0], new[] { 9, 5 }, new int[0])]
    [InlineData(new[] { 7 }, new int[0], new int[0], new[] { 5 }, new int[0])]
    public void What_was_paid_for_waits_wherever_he_plays_until_it_was_laid(
        int[] copied,
        int[] there,
        int[] paidThere,
        int[] waiting,
        int[] paid
    )
    {
        // Blessings from the copy are no news to the other device. If 7 was copied and is missing
        // there, it has been used and goes from both lists; if it was not copied, it is new here
        // and joins those of the other device, which come first. So 9 there gives 9, 5, 7, or only
        // 9, 5 if 7 was copied.
        Prepare(Copy(blessings: copied));
        Save.Progress.pendingCampPriorityBlessItemIds = [7, 5];
        Save.Progress.paidCampPriorityBlessItemIds = [7];
        _copy.activeRun.progress.pendingCampPriorityBlessItemIds = [.. there];
        _copy.activeRun.progress.paidCampPriorityBlessItemIds = [.. paidThere];
        Overwrite();
        Assert.Equal(waiting, Save.Progress.pendingCampPriorityBlessItemIds);
        Assert.Equal(paid, Save.Progress.paidCampPriorityBlessItemIds);
    }

    /// <summary>
    /// It waits at the altar of the camp until it has been in a run, and a banner tells him of it. All that is the same
    /// whichever save goes on.
    /// </summary>
    /// <param name="one">
    /// What one save says of it: "waits" and "untold", or "known" and "carried" into a run. The other one may not know
    /// it, and has a blessing of its own.
    /// </param>
    [Theory]
    [InlineData("known waits untold", "", true, true)]
    [InlineData("known waits untold", "known waits", true, true)]
    [InlineData("known waits", "known carried", false, false)]
    [InlineData("known waits untold", "known carried", false, false)]
    public void What_he_has_won_from_a_boss_comes_first_until_a_run(string one, string other, bool waits, bool isUntold)
    {
        const int Won = 1171,
            Own = 1177;
        // Each pair is tried in both directions and by both ways of joining, four merges in all,
        // since none of them may change the answer.
        foreach ((string here, string there) in ((string, string)[])[(one, other), (other, one)])
        {
            GameSaveData merged = new SaveMerge(Begin(here), Begin(there)).IntoThere(keepsRunEnd: true);
            Check(merged, $"{there} comes here");
            merged = Begin(here);
            // IntoHere changes the save that was passed first, so that one is checked and no
            // result is taken.
            new SaveMerge(merged, Begin(there)).IntoHere();
            Check(merged, $"{here} stays");
        }

        void Check(GameSaveData merged, string way)
        {
            ProgressSave progress = merged.activeRun.progress;
            // The direction stands in both tuples only so that a failure shows which merge went
            // wrong. Own waits in both saves and must be there in each case, even when Won is
            // dropped.
            Assert.Equal(
                (way, waits, isUntold, true),
                (
                    way,
                    progress.pendingCampPriorityBlessItemIds.Contains(Won),
                    progress.pendingCampBossBlessingUnlockNotificationItemIds.Contains(Won),
                    progress.pendingCampPriorityBlessItemIds.Contains(Own)
                )
            );
        }

        // The words are looked up anywhere in the text, so their order is free. An empty state
        // gives a save that has only Own and has never heard of Won.
        static GameSaveData Begin(string state)
        {
            GameSaveData save = NewSave.Create();
            save.local.runCount = 1;
            ProgressSave progress = save.activeRun.progress;
            progress.currentStage = StageType.Camp;
            progress.pendingCampPriorityBlessItemIds = state.Contains("waits") ? [Own, Won] : [Own];
            progress.pendingCampBossBlessingUnlockNotificationItemIds = state.Contains("untold") ? [Won] : [];
            save.local.unlockedBossBlessingItemIds = state.Contains("known") ? [Own, Won] : [Own];
            save.local.bossBlessingRewardsCarriedIntoRun = state.Contains("carried") ? [Won] : [];
            return save;
        }
    }

    [Fact]
    public void A_blessing_that_is_laid_here_brings_back_no_goods_that_were_used_up_there()
    {
        // Since the copy, blessing 7 has gone from here, so the camp as a whole differs from it.
        // The health is still the 2 of the copy and so is nothing new; as the other device has
        // none left, it was used up there. Goods and blessings must be compared separately for
        // this.
        Prepare(Copy(health: 2, blessings: 7));
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Overwrite();
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
    }

    /// <summary>
    /// A stone of resonance is laid in the camp already, and the other device may still have it. But what he has
    /// bought there after a run stays, whether that was another run or the one that has ended here.
    /// </summary>
    [Theory]
    [InlineData(1, 1, 0)]
    [InlineData(1, 2, 2)]
    [InlineData(0, 1, 2)]
    public void What_was_used_up_here_comes_back_only_if_it_was_bought_anew(int runsBefore, int runsThere, int kept)
    {
        // The 2 there equals what was copied, so only the runs tell whether it is old. With 1 run
        // at the copy and 1 there, it is the same health and goes. With 2 there, or 0 at the copy,
        // a run lies between and it was bought anew.
        Prepare(Copy(runsBefore, health: 2));
        // This has to follow Prepare, which sets both counts to 1.
        There.runCount = There.normalRunCount = runsThere;
        _copy.activeRun.inventory.karmaShopPermHp = 2;
        Overwrite();
        Assert.Equal(kept, Save.ActiveRun.inventory.karmaShopPermHp);
    }

    /// <summary>
    /// The player has begun runs on both devices since the copy, on this one maybe without a line. Only a normal run
    /// uses up what he had bought.
    /// </summary>
    /// <param name="copied">
    /// Which goods were in the newest copy from here: "none", "health", or "unknown" if the other device has gone on
    /// from an earlier one.
    /// </param>
    /// <param name="runsHere">The runs since then, each of them "normal" or "special".</param>
    /// <param name="healthThere">How much health lies ready on the other device.</param>
    [Theory]
    [InlineData("none", "normal", "", 2, 2)]
    [InlineData("none", "normal normal", "normal", 2, 2)]
    [InlineData("health", "normal", "", 2, 0)]
    [InlineData("health", "normal", "special", 2, 0)]
    [InlineData("health", "normal", "normal", 2, 2)]
    [InlineData("unknown", "normal", "", 2, 0)]
    [InlineData("unknown", "normal", "normal", 2, 2)]
    [InlineData("health", "special", "normal", 0, 0)]
    [InlineData("health", "special", "normal special", 0, 0)]
    public void Goods_that_a_run_has_used_up_are_gone_and_those_bought_after_it_stay(
        string copied,
        string runsHere,
        string runsThere,
        int healthThere,
        int kept
    )
    {
        // In the unknown case the newest copy from here is "here/2", while Prepare lets the other
        // device go on from "here/1". The two names do not match, so the mark of this device says
        // nothing about what the other one had.
        Prepare(
            copied switch
            {
                "none" => Copy(),
                "health" => Copy(health: 2),
                _ => Copy(runs: 2, name: "here/2"),
            }
        );
        // The other device itself still remembers the copy that it came from, with health 2, and
        // that has to settle the case instead.
        if (copied == "unknown")
            There.serverCopy.run = Copy(health: 2);
        Play(Here, runsHere);
        Play(There, runsThere);
        // A normal run here has used up the health. After a special one it still lies ready, and
        // must go only because the other device has used it in a normal run.
        Save.ActiveRun.inventory.karmaShopPermHp = runsHere.Contains("normal") ? 0 : 2;
        _copy.activeRun.inventory.karmaShopPermHp = healthThere;
        Overwrite();
        Assert.Equal(kept, Save.ActiveRun.inventory.karmaShopPermHp);

        static void Play(LocalData save, string runs)
        {
            foreach (string run in runs.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                save.runCount++;
                // A special run raises only the count of all runs, so the two counts drift apart,
                // and goods have to be judged by the normal one.
                save.normalRunCount += run == "normal" ? 1 : 0;
            }
        }
    }

    /// <summary>
    /// Each run uses up the stones of resonance on the board. The save holds them a second time, for the way back from
    /// other modes.
    /// </summary>
    /// <param name="copied">How many stones both devices have had.</param>
    [Theory]
    [InlineData(0, 0, "here", 0, "", "here")]
    [InlineData(0, 0, "", 0, "there", "there")]
    [InlineData(0, 0, "here", 1, "", "here")]
    [InlineData(0, 1, "", 0, "there", "there")]
    [InlineData(1, 0, "here", 1, "", "")]
    [InlineData(1, 0, "here", 1, "there", "there")]
    [InlineData(1, 1, "", 0, "there", "")]
    [InlineData(1, 1, "here", 0, "there", "here")]
    [InlineData(1, 1, "here", 1, "", "here")]
    [InlineData(1, 1, "", 1, "there", "there")]
    public void A_stone_lies_on_the_board_until_a_run_on_either_device(
        int copied,
        int runsHere,
        string stoneHere,
        int runsThere,
        string stoneThere,
        string kept
    )
    {
        // A stone of the copy is used up by a run on either side: with one copied, "here" is lost
        // if only the other device has run. A stone laid after the run of its own device is new
        // and stays, and so does one that the copy did not have.
        Prepare(Copy(stones: copied));
        Here.runCount = Here.normalRunCount = 1 + runsHere;
        There.runCount = There.normalRunCount = 1 + runsThere;
        Lay(Save.ActiveRun, stoneHere);
        Lay(_copy.activeRun, stoneThere);
        Overwrite();
        // The board is loaded from the camp as it would be on the way back from another mode, so a
        // stone left behind in the second place would show up here.
        Save.Camp.Board.LoadInto(Save.Player1);
        Assert.Equal(kept, Save.Player1.ownedBlessings.SingleOrDefault()?.instanceId ?? "");
        Assert.Equal(kept, Save.Player1.bingoBoard3x3[0] ?? "");

        static void Lay(ActiveRunData run, string stone)
        {
            run.player.cursedSlots3x3[8] = true;
            run.player.bingoBoard3x3[0] = stone;
            if (stone.Length > 0)
                run.player.ownedBlessings =
                [
                    new() { instanceId = stone, itemId = (int)ItemIDType.ResonanceStoneChance },
                ];
            // Both places get the same board and stones, as in a save made in the camp. The seed
            // is the 9 that Prepare gives to this device.
            run.progress.campHubBingoPlacement = new()
            {
                campBlessSeed = 9,
                bingoBoard3x3 = run.player.bingoBoard3x3,
                resonanceBlessings = run.player.ownedBlessings,
            };
        }
    }

    /// <summary>
    /// Only a "local" object at the top level makes the text a save. Null there does not count, and
    /// neither does one nested deeper.
    /// </summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData(" ", false)]
    [InlineData("{}", false)]
    [InlineData("""{"local":null,"other":{"local":{}}}""", false)]
    [InlineData("""{"local":{"runCount":2}}""", true)]
    public void A_text_without_a_save_changes_nothing(string? text, bool isSave)
    {
        Save.Server.starGem = 5;
        GameSaveData before = Save.CurrentGameData;
        // The tuple is evaluated from left to right, so the text is read before the saves are
        // compared. The gems stay 5 even when it is accepted, since it has no server part.
        Assert.Equal(
            (isSave, !isSave, 5),
            (
                Save.OverwriteFromCloudJson(text, saveToDisk: false, false),
                Save.CurrentGameData == before,
                Save.Server.starGem
            )
        );
        // Broken text is not the same as a text without a save: it throws a FormatException, or
        // one derived from it, and does not return false.
        Assert.ThrowsAny<FormatException>(() => Save.OverwriteFromCloudJson("{\"local\":{", saveToDisk: false, false));
    }

    /// <summary>
    /// The copy goes through its written form, so a field that is lost in writing or reading fails
    /// the tests as well. The result is asserted so that no test goes on with a save that was
    /// refused.
    /// </summary>
    void Overwrite() =>
        Assert.True(
            Save.OverwriteFromCloudJson(
                new SaveText().Write(_copy),
                saveToDisk: true,
                preservePendingLimitedPackageNormalRunEnd: true
            )
        );

    /// <summary>What a device remembers of a copy of its camp.</summary>
    static string Copy(
        int runs = 1,
        int health = 0,
        int stones = 0,
        string name = "here/1",
        params IReadOnlyList<int> blessings
    ) =>
        new NewestCopy(
            new PlaceBetweenRuns("camp"),
            new(runs, Fingerprint.Of(new RunInventory { karmaShopPermHp = health }), stones, blessings),
            name
        ).ToString();

    /// <summary>Prepares the next run on this device. The other one has gone on from a copy of that.</summary>
    /// <param name="mark">What this device last told of its camp.</param>
    void Prepare(string mark)
    {
        // One run on each side matches the default of Copy, so a test that changes neither count
        // says that nobody has played since the copy.
        Here.runCount = Here.normalRunCount = 1;
        There.runCount = There.normalRunCount = 1;
        Save.Progress.campBlessSeed = 9;
        Here.serverCopy = new()
        {
            device = "here",
            number = 1,
            run = mark,
        };
        // The origin "here/1" is the device and number recorded above and the default name in
        // Copy. This link is what lets the merge tell old goods from new ones.
        There.serverCopy = new()
        {
            device = "there",
            number = 1,
            from = "here/1",
        };
    }
}
