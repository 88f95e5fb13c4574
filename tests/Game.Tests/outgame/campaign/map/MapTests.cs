/*
 * Plays the campaign map in a whole game through clicks, keys and the driver's time, and checks
 * what becomes of the save, the popups and the messages. Tests set their scene with Begin, which
 * clears stages, brings tickets and opens the map; Sweep, OfferMissingStars and ClaimMissingStars
 * then walk through the popups that several tests need. Faults of the server are switched on
 * through the driver before the click whose request they shall hit. Run, Step and StepUntil let
 * time pass, so an effect that takes time is checked after one of them. Stages count from zero:
 * after Begin(12) the stages 0 to 11 are cleared and the map stands on 12.
 */
using System.Numerics;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class MapTests : IDisposable
{
    /// <summary>
    /// Serves as the distance between the rounds whose first places are looked at, and as the floor
    /// count from which the seeds of a sweep are reckoned.
    /// </summary>
    const int Floors = 10;

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so every test gets a game of its own
    /// and Dispose ends it afterwards. Faults, tickets and stars don't leak from one test to the
    /// next through this field.
    /// </summary>
    readonly ModeGame _game = new();

    /// <summary>
    /// Looked up again at each use and not kept, so a test that closes and reopens the map asks
    /// Popups for it afresh.
    /// </summary>
    static CampaignStageSelectionPopupUI Map => Popups.Get<CampaignStageSelectionPopupUI>();
    static SaveLoadDataManager Save => ModeGame.Save;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// One ticket and one stake, however often the answer is lost. After the last ticket he still learns what it
    /// brought.
    /// </summary>
    [Fact]
    public void A_sweep_costs_once_also_when_its_first_answer_is_lost()
    {
        // The map opens on stage 12, which is not cleared and can't be swept. One click to the
        // left leads to stage 11, the twelfth, whose seeds SeedsOfTwelfth reckons.
        Begin(12, tickets: 1);
        int satiety = Save.Server.satiety;
        int seeds = Save.Server.starSeed;
        _game.Driver.Click(Map.stageLeftButton);
        _game.Driver.Click(Map.sweeping.sweepToggleButton);
        _game.Driver.Server.Troubled = ["campaignSweep"];
        // More answers are lost than the game waits for, so it gives up and frees the button with
        // the message for an unanswered request. Ticket and stake are already gone at that point.
        _game.Driver.Server.LostAnswers = 9;
        Sweep();
        _game.Driver.StepUntil(() => Map.enterButton.isPressable, maxSeconds: 120);
        Assert.Equal((0, satiety - RunEntry.Price), (SweepPopup.Tickets, Save.Server.satiety));
        Assert.Equal(Game.Of<Texts>().Get(Refusals.Unanswered), _game.Driver.Message);
        _game.Driver.Server.LostAnswers = 0;
        // With no ticket left this click can't pay for another sweep. It brings the outcome of the
        // first one: the reward opens, tickets and satiety stay as they were, and the seeds have
        // risen by one sweep.
        _game.Driver.Click(Map.enterButton);
        _game.Driver.StepUntil(() => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 30);
        Assert.Equal((0, satiety - RunEntry.Price), (SweepPopup.Tickets, Save.Server.satiety));
        Assert.Equal(seeds + SeedsOfTwelfth, Save.Server.starSeed);
    }

    /// <summary>The late answer tells how many there were before he bought another one.</summary>
    [Fact]
    public void Tickets_that_are_bought_during_a_slow_sweep_stay()
    {
        // Two tickets, less one for the sweep, plus one bought while its answer is under way, make
        // two. Taking over the count of the late answer as it stands would leave one.
        Begin(12, tickets: 2);
        _game.Driver.Click(Map.stageLeftButton);
        _game.Driver.Click(Map.sweeping.sweepToggleButton);
        _game.Driver.Server.Troubled = ["campaignSweep"];
        _game.Driver.Server.DelaySeconds = 5;
        Sweep();
        Assert.True(_game.Driver.Ask(static _ => ShopManager.Instance.Tickets.Buy(1)));
        Assert.Equal(2, SweepPopup.Tickets);
        // Eight seconds outlast the delay of five, so the second check comes after the late answer
        // has arrived. The check before it sees the count while the answer is still out.
        _game.Driver.Run(8);
        Assert.Equal(2, SweepPopup.Tickets);
    }

    /// <summary>The server may end an open run for a sweep, so none begins before it has answered.</summary>
    [Fact]
    public void A_sweep_that_is_under_way_locks_the_map_also_when_it_opens_again()
    {
        Begin(12, tickets: 1);
        _game.Driver.Click(Map.stageLeftButton);
        _game.Driver.Click(Map.sweeping.sweepToggleButton);
        _game.Driver.Server.Troubled = ["campaignSweep"];
        _game.Driver.Server.LostAnswers = 9;
        Sweep();
        // Closing and opening again must not lose the lock. The button is looked at half a second
        // after the reopening, while the answers are still being lost, and it has to come free by
        // itself later.
        Map.Close();
        _game.Driver.Run(0.5f);
        Assert.True(PopupCanvasManager.Instance.OpenCampaignStageSelectionPopup((_, _) => { }));
        _game.Driver.Run(0.5f);
        Assert.False(Map.enterButton.isPressable);
        _game.Driver.StepUntil(() => Map.enterButton.isPressable, maxSeconds: 120);
    }

    /// <summary>
    /// The count on the map is still zero when the supply claim is queued. The click on the way in
    /// must therefore wait for that claim instead of turning him away, and the sweep popup has to
    /// open within five seconds although the server takes one second to answer.
    /// </summary>
    [Fact]
    public void A_ticket_that_is_not_counted_yet_pays_for_a_sweep()
    {
        Begin(12, tickets: 0);
        _game.Driver.Click(Map.stageLeftButton);
        _game.Driver.Click(Map.sweeping.sweepToggleButton);
        _game.Driver.Server.DelaySeconds = 1;
        Assert.True(
            _game.Driver.Ask(static _ =>
                ClaimPendingOverlay.EnqueueSweepTicketPackageDailySupplyClaim(
                    AuthRuntimeContext.Uid,
                    DailyGemGift.Day,
                    10,
                    1
                )
            )
        );
        _game.Driver.Click(Map.enterButton);
        _game.Driver.StepUntil(static () => Popups.Get<SweepPopup>().IsOpen, maxSeconds: 5);
    }

    /// <summary>
    /// Whether a sweep can be switched on hangs on the stage and not on the tickets. On stage 12,
    /// not cleared, the switch is off; on stage 11 it goes on and shows its picture even with no
    /// ticket, but the way in opens no popup; back on 12 it is disabled again.
    /// </summary>
    [Fact]
    public void Without_a_ticket_nothing_is_asked_and_an_uncleared_stage_has_no_sweep()
    {
        Begin(12, tickets: 0);
        Assert.False(Map.sweeping.sweepToggle.Object.IsOn);
        _game.Driver.Click(Map.stageLeftButton);
        _game.Driver.Click(Map.sweeping.sweepToggleButton);
        _game.Driver.Run(0.5f);
        Assert.Equal((true, Map.sweeping.sweepOn), (Map.IsSweepToggleEnabled, Map.sweeping.sweepToggleImage.picture));
        _game.Driver.Click(Map.enterButton);
        Assert.False(Popups.Get<SweepPopup>().IsOpen);
        _game.Driver.Click(Map.stageRightButton);
        Assert.False(Map.IsSweepToggleEnabled);
    }

    /// <summary>Otherwise the run would begin behind a closed map.</summary>
    [Fact]
    public void While_a_run_begins_it_stays_and_a_refusal_frees_it()
    {
        Begin(12, tickets: 0);
        var told = new List<(int, int)>();
        // Begin opened the map with a callback that does nothing. It is closed and opened again
        // with one that notes the stage and the stake of each run that is asked for.
        Map.Close();
        _game.Driver.Run(0.5f);
        Assert.True(
            PopupCanvasManager.Instance.OpenCampaignStageSelectionPopup(
                (route, stake) => told.Add((route.stageIndex, stake))
            )
        );
        _game.Driver.Run(0.5f);
        _game.Driver.Click(Map.enterButton);
        // The second click comes while the first request is still open and must not reach the
        // callback. Three clicks in this test thus leave two entries: one from the first, and one
        // from the click after the refusal.
        _game.Driver.Click(Map.enterButton);
        Map.Close();
        _game.Driver.Press(Key.Escape);
        Assert.True(Map.IsOpen);
        Assert.False(Map.stageLeftButton.isPressable);
        Assert.False(Map.enterButton.isPressable);
        // Whoever got the request answers it here with a refusal. Without that answer the map
        // would stay locked and couldn't be closed, as the checks before show.
        Map.CompleteEntryRequest(false);
        Assert.True(Map.enterButton.isPressable);
        _game.Driver.Click(Map.enterButton);
        Assert.Equal([(12, 1), (12, 1)], told);
        // If nobody says what has become of the run, the map can be closed after twenty seconds.
        _game.Driver.Run(20.1f);
        Map.Close();
        _game.Driver.Run(0.5f);
        Assert.False(Map.IsOpen);
    }

    /// <summary>
    /// Closing everything at once goes past the map's own Close. The canvas of the camp must still
    /// become fully visible again, and the manager must count the map as closed, or it couldn't be
    /// opened a second time.
    /// </summary>
    [Fact]
    public void Closed_with_all_others_it_gives_the_camp_back()
    {
        Begin(12, tickets: 0);
        UIManager.Instance.ForceCloseAll();
        _game.Driver.Run(0.5f);
        Assert.False(PopupCanvasManager.Instance.IsCampaignStageSelectionPopupOpen);
        Assert.Equal(1f, FixedCanvasManager.Instance.canvasGroup.alpha);
        Assert.True(PopupCanvasManager.Instance.OpenCampaignStageSelectionPopup((_, _) => { }));
    }

    /// <summary>
    /// With 50 stages cleared the normal ones, 0 to 49, fill the records 0 to 49 of the list, and
    /// the first hard one is record 50. That makes 51 records, and the tap on record 50 has to give
    /// Hard 0 and not Normal 50.
    /// </summary>
    [Fact]
    public void The_list_shows_each_open_stage_and_a_tap_chooses_it()
    {
        Begin(50, tickets: 0);
        Assert.Equal(CampaignDifficulty.Hard, Map.Choice.Difficulty);
        Assert.Equal(0, Map.Choice.Stage);
        Assert.False(Map.plate.goals.Object.IsOn);
        _game.Driver.Click(Map.listButton);
        Assert.Equal(51, Map.list.stages.Count);
        // It begins where he is.
        Assert.NotNull(Map.list.stages.CellOf(50));
        CampaignStageListRowUI row = _game.Driver.RowOf<CampaignStageListRowUI>(Map.list.stages, 6);
        _game.Driver.Click(row.button);
        Assert.Equal(CampaignDifficulty.Normal, Map.Choice.Difficulty);
        Assert.Equal(6, Map.Choice.Stage);
        Assert.True(Map.plate.goals.Object.IsOn);
        Assert.True(row.cursor.Object.IsOn);
        // The list uses the same cell for another stage.
        row = _game.Driver.RowOf<CampaignStageListRowUI>(Map.list.stages, 50);
        _game.Driver.Click(row.button);
        Assert.Equal((CampaignDifficulty.Hard, 0), (Map.Choice.Difficulty, Map.Choice.Stage));
    }

    /// <summary>In every language, also beside his best floor.</summary>
    [Fact]
    public void The_map_says_what_is_different_in_each_round_of_the_first_places()
    {
        Begin(50, tickets: 0);
        Text words = Map.plate.stageSubtitleText;
        List<string> wrong = [];
        foreach (GameLanguage language in _game.Driver.Content.All<GameLanguage>().Where(static one => one.isComplete))
        {
            Game.Of<Texts>().Language = language.Name;
            // Looks at the stages 10, 20, 30 and 40. Each line must hold the theme and the best
            // floor in full, neither shortened nor with a broken word.
            for (int stage = Floors; stage < 50; stage += Floors)
            {
                CampaignStage shown = CampaignStage.AtGate(stage);
                Map.plate.Show(shown, rewardScale: 1, multiplier: 1);
                // The plate is read after a step of the game. Failures are gathered over all
                // languages and stages, so one run names every line that doesn't fit.
                _game.Driver.Step();
                if (words.Value != $"{shown.Theme} · {shown.BestFloorLine}" || words.IsShortened || words.BreaksWord)
                    wrong.Add($"{language.Name}: {words.Value}");
            }
        }
        Assert.Empty(wrong);
    }

    /// <summary>He presses Escape for the list first, and only then for the map.</summary>
    [Fact]
    public void Keys_come_to_the_chosen_stage_of_the_list_and_back_to_the_way_in()
    {
        Begin(30, tickets: 0);
        _game.Driver.Press(Key.Down);
        KeyCursor keys = KeyCursor.Instance;
        // Puts the key cursor on the list button directly, so the test doesn't depend on how many
        // presses lead there from the place where the first key has set it.
        keys.Offer(Map.listButton);
        _game.Driver.Press(Key.Enter);
        _game.Driver.Run(0.5f);
        // The list opens with the cursor on the chosen stage, 30. Fourteen presses upward lead to
        // 30 - 14 = 16, which Enter then chooses.
        for (int press = 0; press < 14; press++)
            _game.Driver.Press(Key.Up);
        _game.Driver.Run(0.5f);
        Assert.Equal(30 - 14, Map.list.stages.RecordOf(keys.At!.Object));
        _game.Driver.Press(Key.Enter);
        _game.Driver.Press(Key.Escape);
        _game.Driver.Run(0.5f);
        // The first Escape has closed the list alone: the map is open, stage 16 is kept, and the
        // cursor stands on the way in. The next Escape closes the map.
        Assert.Equal((16, true, false, Map.enterButton), (Map.Choice.Stage, Map.IsOpen, Map.list.IsShown, keys.At));
        _game.Driver.Press(Key.Escape);
        Assert.False(Map.IsOpen);
    }

    /// <summary>
    /// Null stands for a click, the other values for the key that presses the arrow once the cursor
    /// is on it. The message counts stages from one: with 0 to 11 cleared, the way past stage 12
    /// asks for number 13, and the next chapter asks for number 50. The choice itself must not
    /// move.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData(Key.Enter)]
    [InlineData(Key.ControllerSouth)]
    public void A_locked_arrow_tells_which_stage_opens_it(Key? press)
    {
        Begin(12, tickets: 0);
        foreach ((Button arrow, int stage) in new[] { (Map.chapterRightButton, 50), (Map.stageRightButton, 13) })
        {
            if (press is { } key)
            {
                _game.Driver.Press(Key.ControllerRightShoulder);
                // Goes round the buttons until the cursor is on the arrow. The limit keeps a
                // button that can't be reached from hanging the test; the key then lands elsewhere
                // and the check of the message fails.
                for (int steps = 0; steps < 20 && KeyCursor.Instance.At != arrow; steps++)
                    _game.Driver.Press(Key.ControllerRightShoulder);
                _game.Driver.Press(key);
            }
            else
                _game.Driver.Click(arrow);
            Assert.Equal(Game.Of<Texts>().Format("UI_ReqStageClear_Info", stage), _game.Driver.Message);
            Assert.Equal((12, 0), (Map.Choice.Stage, Map.Choice.ChapterIndex));
        }
    }

    [Fact]
    public void Each_stage_is_read_with_its_number_in_every_language()
    {
        Begin(12, tickets: 0);
        _game.Driver.Click(Map.listButton);
        CampaignStageListRowUI row = _game.Driver.RowOf<CampaignStageListRowUI>(Map.list.stages, 6);
        var choice = new StageChoice { Catalog = CampaignCatalogData.LoadDefault() };
        // TrySelect refuses a chapter that has no open track, so the second one is unlocked here
        // before the loop goes through the catalog.
        Save.Server.campaignProgress.tracks.Add(new() { chapterId = "main_002", unlocked = true });
        List<string> wrong = [];
        foreach (CampaignChapterDefinition chapter in choice.Catalog.chapters)
        {
            Assert.True(choice.TrySelect(chapter.chapterId));
            foreach (CampaignDifficulty difficulty in Enum.GetValues<CampaignDifficulty>())
                for (int stage = 0; stage < chapter.GetStageCount(difficulty); stage++)
                {
                    row.Show(choice, difficulty, stage, static () => { });
                    Map.plate.Show(choice.At(difficulty, stage), 1, 1);
                    // Lays the row out at once, because Look measures the texts right after they
                    // were set and no step of the game lies between.
                    row.Object.Need<Box>().LayoutNow();
                    Look();
                }
        }
        Assert.Empty(wrong);

        // Measures both names in every complete language against the room of their boxes. One unit
        // of overhang is let through; a shortened text or a broken word counts as wrong even if
        // its size fits.
        void Look()
        {
            foreach (GameLanguage one in _game.Driver.Content.All<GameLanguage>().Where(static one => one.isComplete))
            {
                Game.Of<Texts>().Language = one.Name;
                foreach (Text text in new[] { row.stageNameText, Map.plate.stageNameText })
                {
                    Vector2 room = text.Object.Need<Box>().Size,
                        size = text.SizeIn(room);
                    if (size.X > room.X + 1 || size.Y > room.Y + 1 || text.IsShortened || text.BreaksWord)
                        wrong.Add($"{one.Name}: {text.Value} in {room}");
                }
            }
        }
    }

    /// <summary>
    /// The arrow starts a slide to stage 11, which the shifted road proves. The tap on stage 3
    /// comes in the middle of it, and half a second later the road must lie at zero with stage 3
    /// still chosen, so the older slide may neither go on nor set its own stage.
    /// </summary>
    [Fact]
    public void A_place_chosen_while_another_one_slides_in_stays_where_it_is()
    {
        Begin(12, tickets: 0);
        _game.Driver.Click(Map.listButton);
        CampaignStageListRowUI row = _game.Driver.RowOf<CampaignStageListRowUI>(Map.list.stages, 3);
        _game.Driver.Click(Map.stageLeftButton);
        Assert.NotEqual(0, Map.scene.road.Shift.X);
        _game.Driver.Click(row.button);
        _game.Driver.Run(0.5f);
        Assert.Equal((3, 0f), (Map.Choice.Stage, Map.scene.road.Shift.X));
    }

    [Fact]
    public void Gifts_for_stars_that_were_taken_on_another_device_have_no_dot()
    {
        Begin(12, tickets: 0);
        Assert.True(Map.starRewardRedDot.Object.IsOn);
        Map.Close();
        _game.Driver.Run(0.5f);
        // Claims the gift straight from the server, past the map and its popup. The dot is
        // therefore still due by what the game last knew, and goes out once the reopened map has
        // learned of the claim.
        _game.Driver.Ask(static ct =>
            BackendClients.Campaign.ClaimStarRewardsAsync(
                new() { idempotencyKey = "elsewhere", rewardIds = ["star_010"] },
                ct
            )
        );
        PopupCanvasManager.Instance.OpenCampaignStageSelectionPopup((_, _) => { });
        _game.Driver.StepUntil(() => !Map.starRewardRedDot.Object.IsOn, maxSeconds: 5);
    }

    /// <summary>Gems that come while the gifts are closed are told at their next opening.</summary>
    [Fact]
    public void Stars_bring_gems_once_and_they_are_told_when_somebody_looks()
    {
        Begin(12, tickets: 0);
        int gems = Save.Server.starGem;
        Assert.True(Map.starRewardRedDot.Object.IsOn);
        _game.Driver.Click(Map.rewardButton);
        _game.Driver.Run(0.5f);
        CampaignStarRewardPopupUI gifts = Popups.Get<CampaignStarRewardPopupUI>();
        // With the line cut the claim can't be answered, yet the game already treats it as made:
        // the button in the row is shown but can't be pressed, and the dot on the map is gone.
        _game.Driver.Server.IsCut = true;
        _game.Driver.Click(gifts.claimAllButton);
        _game.Driver.StepUntil(() => !gifts.claimAllButton.isPressable, maxSeconds: 10);
        CampaignStarRewardSlotUI row = _game.Driver.RowOf<CampaignStarRewardSlotUI>(gifts.gifts, 0);
        Assert.True(row.claimButton.Object.IsOn);
        Assert.False(row.claimButton.isPressable);
        Assert.False(Map.starRewardRedDot.Object.IsOn);
        gifts.Close();
        _game.Driver.Run(0.5f);
        _game.Driver.Server.IsCut = false;
        _game.Driver.TellAll();
        CampaignStarRewardMilestoneDefinition first = CampaignCatalogData.LoadDefault().starRewardMilestones[0];
        // The gems have arrived, but no popup disturbs him while the gifts are closed. It comes at
        // the next opening, and the single id among the claimed ones shows that the gift was taken
        // once.
        Assert.Equal((gems + first.shineCrystalAmount, false), (Save.Server.starGem, Popups.Get<RewardPopup>().IsOpen));
        _game.Driver.Click(Map.rewardButton);
        _game.Driver.StepUntil(() => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 5);
        Assert.Equal([first.rewardId], Save.Server.campaignProgress.claimedStarRewardIds);
    }

    /// <summary>
    /// One lost answer means that the server may have given the gems already. The claim has to be
    /// asked again and its reward shown, and the long limit leaves time for that.
    /// </summary>
    [Fact]
    public void Gems_for_stars_are_shown_also_when_the_first_answer_is_lost()
    {
        Begin(12, tickets: 0);
        _game.Driver.Click(Map.rewardButton);
        _game.Driver.Run(0.5f);
        _game.Driver.Server.Troubled = ["campaignClaimStarRewards"];
        _game.Driver.Server.LostAnswers = 1;
        _game.Driver.Click(Popups.Get<CampaignStarRewardPopupUI>().claimAllButton);
        _game.Driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 90);
    }

    [Fact]
    public void A_gift_that_neither_disk_nor_server_takes_can_be_taken_again()
    {
        Begin(12, tickets: 0);
        _game.Driver.Click(Map.rewardButton);
        _game.Driver.Run(0.5f);
        CampaignStarRewardPopupUI gifts = Popups.Get<CampaignStarRewardPopupUI>();
        // The files fail after one more call and the server is cut, so the claim can be kept
        // nowhere. Then the button, locked by the click, must be freed and the failure told.
        _game.Files.CallsLeft = 1;
        _game.Driver.Server.IsCut = true;
        _game.Driver.Click(gifts.claimAllButton);
        Assert.False(gifts.claimAllButton.isPressable);
        string why = Game.Of<Texts>().Get("dq_claim_failed");
        _game.Driver.StepUntil(() => _game.Driver.Message.EndsWith(why, StringComparison.Ordinal), maxSeconds: 30);
        Assert.True(gifts.claimAllButton.isPressable);
        // Lets the files work again so that the saving can finish. The errors logged until then
        // must all come from the failing files; any other one fails the test before the log is
        // emptied.
        _game.Files.CallsLeft = int.MaxValue;
        _game.Driver.FinishSaving();
        Assert.All(_game.Driver.Log.Errors, static error => Assert.Contains(ForgetfulFiles.NoPower, error));
        _game.Driver.Log.Errors.Clear();
    }

    /// <summary>
    /// Clearing a stage in Begin leaves one star on the first chapter's stage 0, as the refused
    /// case shows. The win lifts it to three and takes the offer off the map.
    /// </summary>
    [Fact]
    public void A_strong_hero_wins_missing_stars()
    {
        ClaimMissingStars();
        _game.Driver.StepUntil(() => !Map.sweeping.autoClear.Object.IsOn && StarsOfFirst == 3, maxSeconds: 30);
    }

    /// <summary>The server has given them, so nothing may say that it failed.</summary>
    [Fact]
    public void Missing_stars_are_won_also_when_the_answer_is_lost()
    {
        // The faults are set before the game is prepared, because ClaimMissingStars sends the
        // request itself. They name this one call, so the preparations are not hit by them.
        _game.Driver.Server.Troubled = ["gameCampaignAutoClearStars"];
        _game.Driver.Server.LostAnswers = 9;
        ClaimMissingStars();
        _game.Driver.StepUntil(static () => StarsOfFirst == 3, maxSeconds: 120);
        // Gives a late failure message one more second to appear before the empty message is
        // checked.
        _game.Driver.Run(1);
        Assert.Equal("", _game.Driver.Message);
    }

    [Fact]
    public void Whoever_is_refused_the_missing_stars_hears_of_it()
    {
        _game.Driver.Server.Refuse("gameCampaignAutoClearStars");
        ClaimMissingStars();
        _game.Driver.StepUntil(() => _game.Driver.Message.Length > 0, maxSeconds: 30);
        Assert.Equal(1, StarsOfFirst);
    }

    /// <summary>He may turn to a chapter that has none to win, while the server is still asked.</summary>
    [Fact]
    public void Whoever_turns_to_another_chapter_hears_all_the_same_that_no_stars_were_won()
    {
        // Fifty cleared stages open the second chapter, so Turn(1) can succeed. The step to the
        // left in OfferMissingStars leads from the first hard stage back to normal stage 49, still
        // in the first chapter.
        OfferMissingStars(cleared: 50);
        _game.Driver.Server.IsCut = true;
        _game.Driver.Click(Popups.Get<AllClearPopup>().confirmButton);
        Assert.True(Map.Choice.Turn(1));
        _game.Driver.StepUntil(() => _game.Driver.Message.Length > 0, maxSeconds: 120);
        Assert.Equal(1, StarsOfFirst);
    }

    /// <summary>
    /// The stars are won straight on the server and fetched by a refresh. The row taken before must
    /// still stand for record 9 afterwards, now with its third star filled: the list is brought up
    /// to date in place and not sent back to the chosen stage.
    /// </summary>
    [Fact]
    public void An_open_list_shows_stars_that_were_won_elsewhere_and_stays_where_it_is()
    {
        Begin(12, tickets: 0);
        _game.Driver.Click(Map.listButton);
        CampaignStageListRowUI row = _game.Driver.RowOf<CampaignStageListRowUI>(Map.list.stages, 9);
        Assert.Equal(row.emptyStar, row.star3.picture);
        _game.Driver.Ask(ct =>
            BackendClients.Campaign.AutoClearStarsAsync(
                new()
                {
                    idempotencyKey = "elsewhere",
                    playerCombatPower = int.MaxValue,
                    candidates = [new() { route = Map.Choice.At(CampaignDifficulty.Normal, 9).Route }],
                },
                ct
            )
        );
        _game.Driver.Ask(ct => CampaignProgressService.RefreshAsync(ct));
        _game.Driver.Step();
        Assert.Equal((9, row.filledStar), (Map.list.stages.RecordOf(row.Object), row.star3.picture));
    }

    /// <summary>
    /// Takes the stage by its number, 12, while the map calls the same stage 11. Sweep looks for
    /// this amount in the popup, and the first test looks for it in the save.
    /// </summary>
    static int SeedsOfTwelfth => StarSeedReward.Amount(12, Floors, 1, 1);

    /// <summary>
    /// The route names the chapter alone, so stage and difficulty keep their defaults.
    /// </summary>
    static int StarsOfFirst =>
        CampaignProgressService.GetMaxStars(new() { chapterId = CampaignProgressService.Chapter1Id });

    void ClaimMissingStars()
    {
        OfferMissingStars(cleared: 12);
        _game.Driver.Click(Popups.Get<AllClearPopup>().confirmButton);
    }

    /// <summary>A hero who is strong enough is asked on the map whether he wants them.</summary>
    void OfferMissingStars(int cleared)
    {
        Begin(cleared, tickets: 0);
        AttributeSystem hero = ModeGame.Run.ActivePlayer.AttributeSystem;
        // Strengthens attack and health so that the hero is strong enough for the offer. The
        // recalculation follows before the map is touched, so that the offer is judged by the new
        // values.
        foreach (StatType stat in new[] { StatType.Attack, StatType.Hp })
            hero.AddModifier(stat, new(100, ModifierType.Percent, this, StatModifierLayer.Meta));
        hero.ForceRecalculate();
        _game.Driver.Click(Map.stageLeftButton);
        _game.Driver.Click(Map.sweeping.autoClearButton);
        _game.Driver.Run(0.5f);
    }

    /// <summary>
    /// Needs a cleared stage, the sweep switched on and a ticket at hand. It checks that the popup
    /// names gain and price before he agrees, and returns half a second after the confirmation, so
    /// a delayed or lost answer is still outstanding for the caller.
    /// </summary>
    void Sweep()
    {
        _game.Driver.Click(Map.enterButton);
        _game.Driver.Run(0.5f);
        Assert.EndsWith(
            $"+{SeedsOfTwelfth:N0}   <sprite=icons/meat> -{RunEntry.Price}",
            Popups.Get<SweepPopup>().descriptionText.Value,
            StringComparison.Ordinal
        );
        _game.Driver.Click(Popups.Get<SweepPopup>().confirmButton);
        _game.Driver.Run(0.5f);
    }

    /// <summary>That many stages lie behind him, and the map is open.</summary>
    void Begin(int cleared, int tickets)
    {
        // Clear takes the index of the last cleared stage, hence one less: for 12 it clears up to
        // 11.
        _game.Clear(cleared - 1);
        if (tickets > 0)
        {
            _game.Driver.Ask(ct => BackendClients.SweepTicket.ClaimPackageDailySupplyAsync("supply", ct));
            // The supply brings one ticket and the rest is bought, so 2 means one of each and 1
            // means a purchase of none. These calls go straight to the server; the refresh after
            // them brings the count into the game, and the wait makes sure that it has come.
            _game.Driver.Ask(ct => BackendClients.SweepTicket.PurchaseDailyAsync("bought", tickets - 1, ct));
            _game.Driver.Ask(_ => RewardSettlement.RequestRefresh(RewardSettlement.ReplayRecoveryDomains));
            _game.Driver.StepUntil(() => SweepPopup.Tickets == tickets, maxSeconds: 30);
        }
        Assert.True(PopupCanvasManager.Instance.OpenCampaignStageSelectionPopup((_, _) => { }));
        // Lets the map finish opening before a test clicks on it.
        _game.Driver.Run(1.2f);
    }
}
