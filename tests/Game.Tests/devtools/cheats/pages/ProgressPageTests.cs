/*
 * Sets the campaign forward and back on the progress page and compares what the server tells with
 * the local save and the doors of the camp. Other tests cover hero fragments, refusal by the
 * server, two requests at once and the special modes. The constructor signs in and waits for the
 * camp, Mark makes the account a developer's on the server, and Apply presses through the page
 * without waiting for the answer, so the tests wait themselves.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>In the real camp, on the real server.</summary>
public sealed class ProgressPageTests : IDisposable
{
    /// <summary>
    /// Kept beside the driver, because Mark changes the account on it directly.
    /// </summary>
    readonly OwnServer _server = new();
    readonly GameDriver _driver;

    public ProgressPageTests()
    {
        _driver = GameDriver.Start("1.Game", isDeveloper: true, language: "en", server: _server);
        // The account must exist before the camp is awaited and before Mark uses its uid.
        _driver.SignIn();
        _driver.StepUntil(() => Whereabouts.IsInCamp, 30);
    }

    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_campaign_can_be_set_forward_and_back_with_the_modes_that_it_opens()
    {
        Mark();
        // Done before the campaign is changed, so that the check at the end can show that no hero
        // was lost.
        LocalHeroes.CheatUnlockAllCharactersLocal();
        // The steps go up and then down, so modes must also close again: at 3 the classic mode is
        // gone, at 1 the ghoul mode too.
        foreach (
            (int stage, bool ghoul, bool classic) in new[]
            {
                (12, true, true),
                (50, true, true),
                (3, true, false),
                (1, false, false),
            }
        )
        {
            Apply(stage);
            // Success closes the panel and leads to the camp, so both are awaited before anything
            // is read.
            _driver.StepUntil(() => !CheatManager.IsAnyPanelOpen, 10);
            _driver.StepUntil(() => Whereabouts.IsInCamp, 10);
            CampaignProgressData told = _driver.Ask(BackendClients.Campaign.GetProgressAsync).campaignProgress;
            // The stage counts from 1 and the saved index from 0: for 12 the index is 11. The
            // second chapter has a track only at 50.
            Assert.Equal(
                (stage - 1, stage - 1, ghoul, classic, stage == 50),
                (
                    told.tracks.Single(static track =>
                        track is { chapterId: "main_001", difficulty: CampaignDifficulty.Normal }
                    ).highestClearedStageIndex,
                    Save.Server.highestNormalStageCleared,
                    Save.Server.goldenGhoulModeUnlocked,
                    Save.Server.classicModeUnlocked,
                    told.tracks.Exists(static track => track.chapterId == "main_002")
                )
            );
            // For 3 the completed ones are 0, 1 and 2, without a gap and without leftovers from
            // the higher setting before.
            Assert.Equal(Enumerable.Range(0, stage), Save.Progress.completedStageIndices);
            // He has had his lessons, and finds the doors that they open.
            Assert.All(
                [CampUnlock.WakeUp, CampUnlock.FirstHero, CampUnlock.Astra, CampUnlock.DailyGifts],
                static door => Assert.True(CampUnlocks.Has(door))
            );
            Assert.Equal(stage - 1, Save.Server.campaignProgress.tracks[0].highestClearedStageIndex);
        }
        // The heroes were won before, and nobody loses them by such a change.
        Assert.Equal((int)PlayerType.Total, Save.Server.characterProgress.Count(static hero => hero.isUnlocked));
    }

    [Fact]
    public void Fragments_for_a_hero_are_news_at_the_camp_fire()
    {
        LocalHeroes.CheatUnlockAllCharactersLocal();
        CampFire fire = _driver.Find<CampFire>();
        // The sign must be off at first, or its later appearance would not be owed to the
        // fragments.
        Assert.False(fire.news.Object.IsOn);
        LocalHeroes.CheatGrantCharacterFragmentLocal(PlayerType.Niv, 500);
        _driver.StepUntil(() => fire.news.Object.IsOn, 2);
        Assert.Equal("Heroes", _driver.Find<InGameMessageView>().Value);
    }

    [Theory]
    [InlineData("ordinary", "this account is no developer's.")]
    [InlineData("cut", "no answer from the server.")]
    public void Nothing_changes_for_whom_it_is_not_meant(string whose, string said)
    {
        // The cut case gets a marked account, so that the missing line is the only reason to
        // refuse.
        if (whose != "ordinary")
            Mark();
        _driver.Server.IsCut = whose == "cut";
        _driver.Server.DelaySeconds = 1;
        // The room is kept to show that a refused change does not load the camp again.
        RoomController? room = GameManager.Instance.CurrentRoom;
        Apply(12);
        // Longer than the server's delay of one second, so a wrongly granted change would have had
        // time to arrive.
        _driver.Run(3.3f);
        Assert.Equal(
            (-1, false, room),
            (Save.Server.highestNormalStageCleared, Save.Server.classicModeUnlocked, GameManager.Instance.CurrentRoom)
        );
        // Only the end of the status is compared. Without a line it takes longer, hence up to 40
        // seconds.
        _driver.StepUntil(() => _driver.StatusOfPanel().EndsWith(said, StringComparison.Ordinal), 40);
    }

    [Fact]
    public void Two_pages_ask_for_one_change_at_a_time()
    {
        Mark();
        // The long delay keeps the first request open while the other page is tried.
        _driver.Server.DelaySeconds = 5;
        _driver.PressInPanel(Key.F9, "cheat.campaign.cleared", 9);
        CheatManager.Instance.SetActiveCategory(CheatCategory.Progress);
        // The second page shows the change as under way, and a click there must not send another.
        _driver.Click(_driver.FindInPanel("cheat.progress.applying"));
        _driver.StepUntil(() => Save.Server.highestNormalStageCleared >= 0, 10);
        // A second request would have its answer by now. The index is still 8, which belongs to
        // stage 9 of the first press.
        _driver.Run(5);
        Assert.Equal(8, Save.Server.highestNormalStageCleared);
    }

    [Fact]
    public void No_special_mode_waits_for_the_campaign_after_one_press()
    {
        CheatManager.Instance.SetActiveCategory(CheatCategory.Progress);
        _driver.Click(_driver.FindInPanel("cheat.event_modes.unlock"));
        // A mode is open if the stage it asks for is not beyond what counts as cleared.
        Assert.All(ModeTrial.Modes, static mode => Assert.InRange(ModeUnlocks.StageFor(mode), 0, ModeUnlocks.Cleared));
        Assert.True(Save.Server.classicModeUnlocked);
    }

    /// <summary>
    /// Opens the list, picks the stage by its number and applies it. It returns before the server
    /// has answered.
    /// </summary>
    void Apply(int stage)
    {
        CheatManager.Instance.SetActiveCategory(CheatCategory.Progress);
        _driver.Click(_driver.FindInPanel("cheat.progress.list.open"));
        _driver.Click(_driver.FindInPanel("cheat.name", stage));
        _driver.Click(_driver.FindInPanel("cheat.progress.apply"));
    }

    /// <summary>
    /// The server turns down campaign changes for unmarked accounts, so this comes before Apply
    /// where the change is meant to succeed.
    /// </summary>
    void Mark() => _driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
}
