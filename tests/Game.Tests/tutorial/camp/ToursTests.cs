/*
 * Plays returns to the camp against a server that can refuse, delay or replace its answers, and
 * compares the marks of the lessons with what the player really got. BeginTours marks the earlier
 * lessons as done and so settles which tour is next; it has to run before the hero comes home.
 * Visit goes home and waits for a tour to start, Return only goes home. A Newcomer then follows
 * the tour to its end.
 */
using Engine;
using Xunit;

/// <summary>
/// What becomes of a tour of the camp when the server refuses, the player leaves, or another device was faster.
/// </summary>
public sealed class ToursTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public ToursTests()
    {
        _driver.SignIn();
        _driver.WaitForPlay();
    }

    GameManager Play => _driver.Find<GameManager>();
    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();
    TutorialManager Lessons => _driver.Find<TutorialManager>();
    /// <summary>
    /// Adds the counters of speech bubbles and system messages, which rise with each new line. Only
    /// the difference between two readings means anything.
    /// </summary>
    int Lines =>
        _driver.Find<WorldSpaceCanvasRoot>().SpeechBubbleGeneration
        + _driver.Find<PopupCanvasManager>().systemMessageUI.ShowGeneration;
    bool IsPointedAtBox =>
        _driver
            .Find<PopupCanvasManager>()
            .tutorialBlocker.guideList.Exists(static guide =>
                guide is { type: TutorialBlockerUI.TutorialGuideType.ShopEquipmentPickUp, IsActive: true }
            );

    public void Dispose() => _driver.Dispose();

    /// <summary>A lesson whose gift didn't come doesn't count as taught.</summary>
    [Fact]
    public void A_free_box_that_was_refused_opens_at_the_next_visit()
    {
        BeginTours(isAwake: false);
        Newcomer newcomer = VisitWhileRefused("gachaRoll");
        Assert.False(Save.Server.campWakeUpTutorialDone);
        // He isn't left standing there.
        Assert.Same(_driver.Find<Alter>().Object, Play.ActivePlayer.exitDirectionGuide.blessingPointer.Target);
        // Until then a hungry hero may eat, or he could never set out.
        PopupCanvasManager.Instance.OpenSatietyChargePopup();
        Assert.True(PopupCanvasManager.Instance.IsSatietyChargePopupOpen);
        int heard = Lines;
        Visit();
        newcomer.Until(() => !Lessons.IsRunningSequence, 100);
        // Who knows of the box is only called back to it, and then hears what comes after.
        Assert.Equal(1 + 1, Lines - heard);
        // One visit teaches one tour: the piece is worn and the first mark is set, while the
        // lesson on summons still waits.
        Assert.Equal(
            (true, false, 1),
            (
                Save.Server.campWakeUpTutorialDone,
                Save.Server.heroPickUpTutorialDone,
                _driver.Find<EquipmentManager>().EquippedItems.Count
            )
        );
        Assert.Empty(newcomer.Lost);
    }

    [Theory]
    [InlineData("gachaGrantHeroPickUpTutorialReward")]
    [InlineData("gameCharactersUnlock")]
    public void A_hero_who_was_refused_joins_at_the_next_visit(string refused)
    {
        // With the waking tour done, the lesson on summons is next. It needs both the gift and the
        // unlocking of the hero, so a refusal of either must leave it untaught.
        BeginTours(isAwake: true);
        Newcomer newcomer = VisitWhileRefused(refused);
        Assert.False(Save.Server.heroPickUpTutorialDone);
        Visit();
        newcomer.Until(() => !Lessons.IsRunningSequence, 100);
        Assert.Equal(
            (true, true),
            (Save.Server.heroPickUpTutorialDone, Save.GetCharacterProgress(PlayerType.Archer).isUnlocked)
        );
        Assert.Empty(newcomer.Lost);
    }

    /// <param name="missing">So many seeds are lacking for a first star.</param>
    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void Reni_calls_as_soon_as_the_hero_can_buy_something_of_her(int missing, bool calls)
    {
        BeginTours(isAwake: true);
        // With both earlier tours done, only the price stands between the player and the call.
        Save.Server.heroPickUpTutorialDone = true;
        Save.Server.starSeed = AstraManager.Instance.GetUpgradeCost(AstraStatType.Attack) - missing;
        // Nobody visits the camp here: these two calls settle what is pending, and no lesson has
        // to run.
        Play.Arrival.News.ComeHome();
        Lessons.Homecomings.Expect();
        Assert.Equal(calls, Lessons.PendingAstraContentUnlock);
    }

    [Fact]
    public void Whoever_leaves_while_the_free_box_opens_learns_later_to_wear_what_was_in_it()
    {
        BeginTours(isAwake: false);
        var newcomer = new Newcomer(_driver, new(1));
        Visit();
        newcomer.Until(() => IsPointedAtBox, 60);
        _driver.Server.Troubled = ["gachaRoll"];
        // IsRefusing stays off, so the box is granted, only a second late. The lesson is stopped
        // about 0.1 seconds after the press, and the 1.5 seconds that follow let the answer arrive
        // with no lesson there to receive it.
        _driver.Server.DelaySeconds = 1;
        newcomer.Until(() => !IsPointedAtBox, 5);
        _driver.Run(0.1f);
        Assert.False(Save.Server.campWakeUpTutorialDone);
        Lessons.StopTutorialSequence();
        _driver.Run(1.5f);
        Assert.Equal((1, false), (Save.Server.equipment.Count, Save.Server.campWakeUpTutorialDone));
        Visit();
        newcomer.Until(() => !Lessons.IsRunningSequence, 100);
        // Still one piece: the second visit opens no other box, but teaches him to wear the one he
        // has.
        Assert.Equal(
            (1, 1, true),
            (
                Save.Server.equipment.Count,
                _driver.Find<EquipmentManager>().EquippedItems.Count,
                Save.Server.campWakeUpTutorialDone
            )
        );
    }

    [Fact]
    public void A_line_that_another_message_has_replaced_comes_back()
    {
        BeginTours(isAwake: true);
        Visit();
        SystemMessageUI toast = PopupCanvasManager.Instance.systemMessageUI;
        _driver.StepUntil(() => toast.IsShowing, 5);
        // Kept now, because the next message overwrites the text.
        string? line = toast.messageText.Value;
        PopupCanvasManager.Instance.ShowSystemMessage("Hello", 1);
        // The other message lasts one second, so after two the lesson's line must be back.
        _driver.Run(2);
        Assert.Equal((true, line), (toast.IsShowing, toast.messageText.Value));
    }

    [Fact]
    public void Whose_hero_has_joined_on_another_device_isnt_taught_to_summon_him()
    {
        BeginTours(isAwake: true);
        Save.GetCharacterProgress(PlayerType.Archer).isUnlocked = true;
        // Visit would wait for a lesson to run, and here the one on summons must not.
        Return();
        _driver.Run(5);
        Assert.NotEqual(TutorialStepType.HeroPickUp, Lessons.CurrentStep);
        ExpectLearntWithoutGift();
    }

    [Fact]
    public void The_lesson_on_summons_ends_when_the_hero_joins_on_another_device_meanwhile()
    {
        BeginTours(isAwake: true);
        Visit();
        // Set once the tour is running, so the news reaches a lesson that has already begun. In
        // the `$$$` string only triple braces insert a value; the single ones belong to the JSON.
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["gameCharactersGetAuthority"] =
                $$$"""{"ok":true,"data":{"ok":true,"characterProgress":[{"type":{{{(int)PlayerType.Archer}}}"""
                + ""","isUnlocked":true}]}}""",
        };
        new Newcomer(_driver, new(1)).Until(() => Save.Server.heroPickUpTutorialDone, 30);
        ExpectLearntWithoutGift();
    }

    /// <summary>
    /// The mark must be set without the reward ever having been asked for. Calls holds what this
    /// test's own game has sent, as each test starts a new one.
    /// </summary>
    void ExpectLearntWithoutGift()
    {
        Assert.True(Save.Server.heroPickUpTutorialDone);
        Assert.DoesNotContain(_driver.Server.Calls, static call =>
            call.Function == "gachaGrantHeroPickUpTutorialReward"
        );
    }

    /// <summary>The hero has fallen for the first time, and Hazel has told him how to go on.</summary>
    void BeginTours(bool isAwake)
    {
        _driver.Game.Add(new FirstLessons.School());
        ServerAuthorityData known = Save.Server;
        known.tutorialDone = true;
        known.karmaTutorialDone = true;
        known.campTutorialDone = true;
        known.deathTutorialStarted = true;
        known.deathTutorialDone = true;
        Save.Local.campBonfireInteractCompleted = true;
        // Decides the next tour: false leads to CampWakeUp, true to HeroPickUp.
        known.campWakeUpTutorialDone = isAwake;
        known.heroPickUpTutorialDone = false;
        known.astraContentUnlockTutorialDone = false;
    }

    /// <summary>Comes home to the next tour, and follows it while the server refuses its gift.</summary>
    Newcomer VisitWhileRefused(string function)
    {
        var newcomer = new Newcomer(_driver, new(1));
        _driver.Server.Troubled = [function];
        // Turns the trouble into a refusal; without it the named function would still succeed.
        _driver.Server.IsRefusing = true;
        Visit();
        newcomer.Until(() => !Lessons.IsRunningSequence, 100);
        // If the tour never asked for the gift, the tests would pass without any refusal.
        Assert.Contains(_driver.Server.Calls, call => call.Function == function);
        // Lets the same function succeed at the next visit, although Troubled still names it.
        _driver.Server.IsRefusing = false;
        return newcomer;
    }

    void Visit()
    {
        Return();
        _driver.StepUntil(() => Lessons.IsRunningSequence, 20);
    }

    void Return()
    {
        UIManager.Instance.ForceCloseAll();
        // A test may come home to the same camp more than once, so the floors already dealt with
        // are forgotten first, and a lesson can begin there again.
        Lessons.ResetHandledFloors();
        Play.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
    }
}
