/*
 * Tests what happens when the hero arrives in the camp: which popups open, in what order, what
 * makes them wait, and when the player may move again. A test puts fakes into the driver's game or
 * steps into the queue, starts an arrival with CampStands, and lets time pass. StepUntil waits for
 * something that must come; Run passes a fixed time, often to show that something stays away. The
 * fakes and Say write to the shared list _seen, so its content and order are the record most tests
 * compare. Fakes must be added before the arrival that is to use them.
 */
using System.Collections;
using Engine;
using OutGame.Boot;
using Xunit;
using Step = CampArrivalFlowManager.Step;

public sealed class CampArrivalTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance for each test and each InlineData row, so the game and the list
    /// below start afresh every time.
    /// </summary>
    readonly GameDriver _driver = GameDriver.Start("1.Game");
    readonly List<string> _seen = [];

    /// <summary>
    /// These properties look the object up at each access, so a test holds no reference from an
    /// earlier moment.
    /// </summary>
    CampArrivalFlowManager Queue => _driver.Find<CampArrivalFlowManager>();
    GameManager Play => _driver.Find<GameManager>();
    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();
    /// <summary>
    /// Tells whether the arrival has let go of the player. An idle queue alone does not prove that,
    /// so many tests wait for both.
    /// </summary>
    bool CanWalk => !Play.InGamePlayPauseCheck();

    public CampArrivalTests() => _driver.WaitForCamp();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Steps_run_once_and_the_lowest_first_also_after_one_that_fails()
    {
        // Notice is queued first but must run last. While it runs it queues its own step again,
        // and neither that nor the second notice may reach the list.
        Queue.Enqueue(Step.Notice, () => Say("notice", again: Step.Notice));
        Queue.Enqueue(Step.Notice, () => Say("second notice"));
        Queue.Enqueue(Step.ContentUnlock, () => Say("news"));
        // The lambda throws as soon as it is called, before there is an enumerator. The queue must
        // log this and still go on to Notice.
        Queue.Enqueue(Step.DailyAttendance, static () => throw new InvalidOperationException("no gift"));
        // A step without a routine must be harmless: it adds no second error and does not stop the
        // queue.
        Queue.Enqueue(Step.LimitedPackage, null);
        _driver.StepUntil(() => Queue.IsIdle, 2);
        Assert.Equal(["news", "notice"], _seen);
        Assert.Contains("DailyAttendance failed", Assert.Single(_driver.Log.Errors), StringComparison.Ordinal);
        // The one expected error has been checked, so it is removed and the log is empty again
        // when the driver is disposed.
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Only_the_list_of_modes_comes_behind_a_cover()
    {
        Covers.EnsureFadeCover();
        Queue.Enqueue(Step.EventModePopupRestore, () => Say("modes"));
        Queue.Enqueue(Step.ContentUnlock, () => Say("news"));
        // The cover is still up for this second, so the news stays waiting although its step is
        // already queued.
        _driver.Run(1);
        Assert.Equal(["modes"], _seen);
        Covers.Uncover(TransitionType.Fade);
        _driver.StepUntil(() => Queue.IsIdle, 3);
        Assert.Equal(["modes", "news"], _seen);
    }

    [Fact]
    public void A_lesson_holds_the_queue_and_is_enough_for_one_arrival()
    {
        var offers = new Offers();
        _driver.Game.Add<OutGame.IAP.ICampOffers>(offers);
        TutorialManager lessons = BeginLesson();
        Queue.Enqueue(Step.ContentUnlock, () => Say("news"));
        _driver.Run(1);
        // One tuple compares all three at once: nothing shown yet, the phase that waits for the
        // lesson, and the reason given to the offers.
        Assert.Equal(
            (0, GameManager.CampEntryPhase.TutorialWait, "mandatory_tutorial"),
            (_seen.Count, Play.CurrentCampEntryPhase, offers.Blocked)
        );
        lessons.StopTutorialSequence();
        _driver.StepUntil(() => Queue.IsIdle, 1);
        Assert.Equal(("news", GameManager.CampEntryPhase.None), (Assert.Single(_seen), Play.CurrentCampEntryPhase));
    }

    [Fact]
    public void A_lesson_that_leads_out_of_the_camp_ends_the_arrival()
    {
        BeginLesson();
        Queue.Enqueue(Step.ContentUnlock, () => Say("news"));
        _driver.Run(1);
        Assert.Equal(GameManager.CampEntryPhase.TutorialWait, Play.CurrentCampEntryPhase);
        // The stage changes while the lesson is still active. The queue must then empty itself
        // without running the news, instead of waiting for the lesson's end.
        _driver.Find<SaveLoadDataManager>().Progress.currentStage = StageType.Tutorial;
        _driver.StepUntil(() => Queue.IsIdle, 1);
        Assert.Equal((0, GameManager.CampEntryPhase.None), (_seen.Count, Play.CurrentCampEntryPhase));
    }

    [Fact]
    public void Whoever_leaves_sees_no_more_of_the_arrival()
    {
        // Cancelling an empty queue must do nothing lasting, or the finds below would not open.
        Queue.CancelForCampExit("nothing to cancel");
        Play.Arrival.ShowFinds([new(ItemIDType.StarGem, 3)]);
        Play.Arrival.CampStands();
        _driver.StepUntil(() => Popups.Get<RewardPopup>().IsOpen, 2);
        Assert.True(Play.Arrival.Hold.IsHeld);
        Queue.CancelForCampExit("CampToRunDeparture");
        // Hold and queue are checked without a step in between, so both must be released within
        // the cancelling call. The popup is given a second to close.
        Assert.Equal((false, true), (Play.Arrival.Hold.IsHeld, Queue.IsIdle));
        _driver.Run(1);
        Assert.Equal((false, true), (Popups.Get<RewardPopup>().IsOpen, CanWalk));
    }

    [Fact]
    public void A_camp_that_is_built_twice_is_entered_once_and_lets_go_of_both_holds()
    {
        var notices = new Notices(_seen);
        _driver.Game.Add<INoticeBoard>(notices);
        // Two calls in the same frame stand for one arrival. A hold taken twice and released once
        // would leave CanWalk false and let the wait below run out.
        Play.Arrival.CampStands();
        Play.Arrival.CampStands();
        _driver.StepUntil(() => Queue.IsIdle && CanWalk, 5);
        Assert.Equal(["notices"], _seen);
        // Notices open by themselves only once, however often the hero comes home.
        Play.Arrival.CampStands();
        _driver.StepUntil(() => Queue.IsIdle && CanWalk, 5);
        Assert.Single(_seen);
    }

    /// <summary>He walks from one room of the camp into the other while he reads them.</summary>
    [Fact]
    public void Notices_over_a_camp_hold_nobody_in_the_next_one()
    {
        _driver.Game.Add<INoticeBoard>(new Notices(_seen) { OverCampSeconds = 5 });
        Play.Arrival.CampStands();
        // Two entries mean that the automatic notices are over, after half a second, and those
        // over the camp have begun. They last 5 seconds, so the next arrival falls into them.
        _driver.StepUntil(() => _seen.Count == 2, 3);
        Play.Arrival.CampStands();
        _driver.Run(0.1f);
        // The queue is still busy with the notices, yet the player is free. Waiting for an idle
        // queue here would miss the point.
        Assert.Equal((false, true), (Queue.IsIdle, CanWalk));
    }

    [Theory]
    [InlineData(false, true, "gift")]
    [InlineData(false, false, "")]
    [InlineData(true, true, "")]
    public void The_gift_opens_as_the_title_has_decided(bool isSuppressed, bool decision, string seen)
    {
        _driver.Game.Add<IDailyGifts>(new Gifts(_seen));
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        // A gift without a season id is recorded as "gift" by the fake; an empty list means there
        // is none to open.
        loaded.DailyGifts = decision ? [new()] : [];
        Play.Arrival.SuppressesGift = isSuppressed;
        Play.Arrival.CampStands();
        _driver.StepUntil(() => Queue.IsIdle && CanWalk, 5);
        Assert.Equal(seen, string.Concat(_seen));
        // Only an arrival without gifts leaves it for the next one.
        Assert.Equal(isSuppressed ? 1 : 0, loaded.DailyGifts.Count);
        // Suppression counts for one arrival and must be reset by it, also in the rows where it
        // was false from the start.
        Assert.False(Play.Arrival.SuppressesGift);
    }

    [Fact]
    public void Somebody_new_meets_one_new_thing_each_time_he_comes_home()
    {
        _driver.Game.Add<IDailyGifts>(new Gifts(_seen));
        _driver.Game.Add<INoticeBoard>(new Notices(_seen));
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        loaded.DailyGifts = [new()];
        // A lesson at the camp already counts as the new thing of this arrival, so the first
        // expected text is empty although a gift and notices are ready.
        Play.Arrival.NotifyMandatoryTutorialStartedAtCamp();
        ComeIntoCamp("");
        Play.Arrival.News.ComeHome();
        ComeIntoCamp("gift");
        // Without another ComeHome a further arrival brings nothing new, so the notices stay back
        // and the text is unchanged.
        ComeIntoCamp("gift");
        Play.Arrival.News.ComeHome();
        ComeIntoCamp("gift notices");
        // After his first homecomings he is told all of it.
        _driver.Find<SaveLoadDataManager>().Server.deathCount = 6;
        loaded.DailyGifts = [new()];
        // The new gift is added, but the notices are not, because they have already opened by
        // themselves once.
        ComeIntoCamp("gift notices gift");

        // The list is never cleared between arrivals, so the expected text is the whole history:
        // "gift notices" means that only "notices" was added by the latest one.
        void ComeIntoCamp(string seen)
        {
            Play.Arrival.CampStands();
            _driver.StepUntil(() => Queue.IsIdle && CanWalk, 8);
            Assert.Equal(seen, string.Join(' ', _seen));
        }
    }

    /// <param name="opensScreen">The step before the gift, or the one before the notices.</param>
    [Theory]
    [InlineData(Step.ContentUnlock)]
    [InlineData(Step.LimitedPackage)]
    public void A_lesson_in_a_screen_is_enough_too_for_somebody_new(Step opensScreen)
    {
        _driver.Game.Add<IDailyGifts>(new Gifts(_seen));
        _driver.Game.Add<INoticeBoard>(new Notices(_seen));
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        // With a gift waiting, the gift is what would follow ContentUnlock. Without one, the
        // notices are what would follow LimitedPackage. Each row so guards a different step.
        loaded.DailyGifts = opensScreen == Step.ContentUnlock ? [new()] : [];
        Play.Arrival.News.ComeHome();
        GiveUpPopup screen = Popups.Get<GiveUpPopup>();
        // The arrival before this one must have ended, or it would serve this one too.
        _driver.Step();
        Queue.Enqueue(opensScreen, Open);
        Play.Arrival.CampStands();
        _driver.Run(2);
        Assert.False(Queue.IsIdle);
        // The lesson is reported two seconds after the arrival began, so a decision made only at
        // its start would be too early: the step behind the screen must still be held back.
        Play.Arrival.NotifyMandatoryTutorialStartedAtCamp();
        screen.Close();
        _driver.StepUntil(() => Queue.IsIdle && CanWalk, 8);
        Assert.Empty(_seen);

        // The routine ends right after opening the screen. That the queue is still busy above
        // shows that it waits for the screen itself, not just for the step's routine.
        IEnumerator Open()
        {
            screen.Open(null, null);
            yield break;
        }
    }

    [Fact]
    public void Each_season_of_gifts_opens_once_and_after_the_one_before_it()
    {
        _driver.Game.Add<IDailyGifts>(new Gifts(_seen));
        // Somebody new would see one of them in each arrival.
        _driver.Find<SaveLoadDataManager>().Server.deathCount = 6;
        PreloadSessionCache.Instance.DailyGifts = [new() { seasonId = "usual" }, new() { seasonId = "welcome" }];
        Play.Arrival.CampStands();
        _driver.StepUntil(() => _seen.Count == 1, 3);
        // The fake stays open for 0.5 seconds, so after 0.3 the first season is still open: the
        // second must not have come, and the player is held.
        _driver.Run(0.3f);
        Assert.Equal((1, false), (_seen.Count, CanWalk));
        _driver.StepUntil(() => Queue.IsIdle && CanWalk, 5);
        // Both ways to open gifts are tried again, and neither may show a season a second time.
        Play.Arrival.Gifts.OpenRest();
        Play.Arrival.CampStands();
        _driver.Run(1);
        Assert.Equal(["usual", "welcome"], _seen);
    }

    /// <summary>The player has opened the usual board himself, and takes its gift.</summary>
    [Fact]
    public void The_rest_of_the_gifts_waits_for_the_camp_when_one_is_paid_late()
    {
        _driver.Game.Add<IDailyGifts>(new Gifts(_seen));
        PreloadSessionCache.Instance.DailyGifts = [new() { seasonId = "welcome" }];
        Play.SetState(GameManager.GameState.InRun);
        // Outside the camp this call must open nothing and also keep the gift in the list, or the
        // second call would find none.
        Play.Arrival.Gifts.OpenRest();
        _driver.Run(1);
        Assert.Empty(_seen);
        Play.SetState(GameManager.GameState.Camp);
        Play.Arrival.Gifts.OpenRest();
        _driver.Run(1);
        Assert.Equal("welcome", Assert.Single(_seen));
    }

    [Fact]
    public void Whoever_takes_a_blessing_of_the_statue_lays_it_before_a_gift_opens()
    {
        BlessingAltarController statue = _driver
            .FindAll<BlessingAltarController>()
            .First(static altar => altar.HasDirectionGuideTarget);
        Play.ActivePlayer.thisController.Use(statue.GuideGrid);
        // The blessing must be taken before the arrival starts, as it is what makes the board open
        // ahead of the gift.
        _driver.StepUntil(() => statue.HasConsumedBlessing, 10);
        _driver.Game.Add<IDailyGifts>(new Gifts(_seen));
        PreloadSessionCache.Instance.DailyGifts = [new()];
        Play.Arrival.CampStands();
        BlessBingoPopupController board = _driver.Find<PopupCanvasManager>().blessBingoPopupController;
        _driver.StepUntil(() => board.view.IsOpen, 3);
        // The board stays open for a whole second to show that the gift waits for its closing and
        // not for a delay.
        _driver.Run(1);
        Assert.Empty(_seen);
        board.Close();
        _driver.StepUntil(() => _seen.Count == 1, 3);
    }

    [Fact]
    public void Home_is_shown_with_the_list_of_modes_or_without_it()
    {
        Covers.EnsureFadeCover();
        Routine ready = Play.Run(Play.Arrival.Co_PrepareEventModePopupForCampReveal());
        _driver.StepUntil(() => ready.HasEnded, 1);
        // With nothing queued, the preparation opens the list of modes itself and ends within a
        // second, while the cover is still up.
        Assert.True(Popups.Get<EventModePopupUI>().IsOpen);
        // This step never ends, so the preparation has to give up waiting. The checks at 2.9 and
        // 3.1 seconds place that limit at about 3 seconds.
        Queue.Enqueue(Step.EventModePopupRestore, () => Forever());
        Routine late = Play.Run(Play.Arrival.Co_PrepareEventModePopupForCampReveal());
        _driver.Run(2.9f);
        Assert.False(late.HasEnded);
        _driver.Run(0.2f);
        Assert.True(late.HasEnded);
        // The endless step would otherwise keep the queue busy for the rest of the test.
        Queue.CancelForCampExit("test");

        static IEnumerator Forever()
        {
            while (true)
                yield return null;
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void The_way_on_opens_when_hazels_shop_is_closed(int karma)
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        Covers.EnsureFadeCover();
        save.Runtime.karmaLevelPoints = karma;
        Play.Waking.Come(hasFallen: false);
        Covers.Uncover(TransitionType.Fade);
        KarmaShopPortal portal = _driver.Find<KarmaShopPortal>();
        // Locked on purpose, so that an open portal at the end can only come from closing the
        // shop, with karma points left or without.
        portal.Lock();
        _driver.Find<PopupCanvasManager>().CloseKarmaShop();
        _driver.Run(2);
        Assert.True(portal.IsOpen);
    }

    [Fact]
    public void Blessings_of_bosses_are_announced_and_hold_nobody()
    {
        const int OfNoBoss = 1001;
        int[] ofBosses = [1171, 1177];
        CampPriorities won = KnowBlessings(ofBosses, OfNoBoss);
        won.Add([.. ofBosses, OfNoBoss]);
        // Adding the same ids again must not double them. The two checks below also show that the
        // third id is left out and the order is kept.
        won.Add(ofBosses);
        Assert.Equal(ofBosses, won.Waiting);
        Assert.Equal(ofBosses, won.Untold);
        Play.Arrival.CampStands();
        _driver.Run(0.3f);
        Assert.True(CanWalk);
        Assert.True(_driver.Find<PopupCanvasManager>().banners.blessingUnlockBanner.IsActive);
        _driver.Run(6.5f);
        // After 6.8 seconds in all, the announcement has emptied Untold but left both ids in
        // Waiting, so the two lists must not be cleared together.
        Assert.Equal((0, 2), (won.Untold.Count, won.Waiting.Count));
    }

    /// <summary>An open screen stops time. Without the save a power cut would bring a second banner.</summary>
    [Fact]
    public void A_blessing_of_which_the_server_hears_late_is_announced_then_and_saved_even_in_a_pause()
    {
        const int Late = 1178;
        CampPriorities won = KnowBlessings([Late]);
        Play.Arrival.CampStands();
        // The arrival is given a second with nothing to announce, so the banner below must come
        // from the later Add alone.
        _driver.Run(1);
        won.Add([Late]);
        _driver.Run(0.3f);
        Assert.True(_driver.Find<PopupCanvasManager>().banners.blessingUnlockBanner.IsActive);
        _driver.Game.Clock.Pause(this);
        // Starts at 1 so that the wait below ends only when a save has really been written with an
        // empty list, not merely when memory has changed.
        int untold = 1;
        _driver.Find<SaveLoadDataManager>().OnLocalSaved += kept =>
            untold = kept.activeRun.progress.pendingCampBossBlessingUnlockNotificationItemIds.Count;
        _driver.StepUntil(() => untold == 0, maxSeconds: 10);
        Assert.Empty(won.Untold);
    }

    /// <summary>The lesson still goes on when the hero stands in the camp.</summary>
    TutorialManager BeginLesson()
    {
        TutorialManager lessons = _driver.Find<TutorialManager>();
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        // The stage is Tutorial only while the sequence starts. It goes back to Camp because the
        // queue treats a change to Tutorial during a lesson as leaving.
        save.Progress.currentStage = StageType.Tutorial;
        lessons.IsTutorialActive = true;
        Assert.True(lessons.StartTutorialSequence(TutorialStepType.Bless, Play.ActivePlayer.Object));
        save.Progress.currentStage = StageType.Camp;
        return lessons;
    }

    /// <summary>The game has no blessings but these.</summary>
    CampPriorities KnowBlessings(int[] ofBosses, params int[] others)
    {
        // Replaces the whole item table, so call this before adding blessings. The unlock source,
        // not the number, makes one a boss's blessing.
        _driver.Find<DataManager>().ItemDB = new(
            [
                .. ofBosses.Select(static id => Won(id, BlessUnlockSource.BossKill)),
                .. others.Select(static id => Won(id, BlessUnlockSource.Standard)),
            ],
            commonItem: null
        );
        return _driver.Find<SaveLoadDataManager>().CampPriorities;
        static Bless Won(int id, BlessUnlockSource source) =>
            new()
            {
                itemID = id,
                unlockSource = source,
                buffEffect = new(),
                localizedName = null,
                itemCategory = ItemCategory.Blessing,
                itemIcon = null,
            };
    }

    /// <summary>
    /// As an iterator it records nothing when it is created, only when the queue first advances it.
    /// An entry therefore proves that the step ran.
    /// </summary>
    IEnumerator Say(string what, Step? again = null)
    {
        _seen.Add(what);
        yield return null;
        // Queues again one frame later, while its own step is still running. If that were
        // accepted, "again" would turn up in the list.
        if (again is { } step)
            Queue.Enqueue(step, () => Say("again"));
    }

    sealed class Notices(List<string> seen) : INoticeBoard
    {
        public float OverCampSeconds { get; init; }

        public IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed()
        {
            seen.Add("notices");
            yield return Wait.RealSeconds(0.5f);
        }

        public IEnumerator Co_ShowNoticesAndWaitUntilClosed()
        {
            // Without a duration nothing is recorded, so tests that don't set it see only
            // "notices".
            if (OverCampSeconds == 0)
                yield break;
            seen.Add("over the camp");
            yield return Wait.RealSeconds(OverCampSeconds);
        }

        public void Close() { }
    }

    sealed class Gifts(List<string> seen) : IDailyGifts
    {
        double _closesAt;

        /// <summary>
        /// Open is worked out from real time: opened at 12.0, it closes by itself at 12.5. Close
        /// sets the end to 0, which has long passed.
        /// </summary>
        public bool IsOpen => !Game.Current.Clock.IsRealOver(_closesAt);

        public void Open(DailyService.DailyGiftStatus season)
        {
            seen.Add(season.seasonId.Length > 0 ? season.seasonId : "gift");
            _closesAt = Game.Current.Clock.RealTime + 0.5;
        }

        public void Close() => _closesAt = 0;
    }
}
