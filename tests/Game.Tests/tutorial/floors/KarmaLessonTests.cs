/*
 * Plays the lesson about karma cards with real key presses. In the tests that owe a card, the path
 * is the same: Owe notes a level, Resume sets the choice going, the Karma lesson comes first, and
 * only after it does IsAsking turn true and the card screen open. Choosing a card there leads on
 * to the AfterKarma lesson, which tells its price. The other tests check which keys a message lets
 * through while the hero walks or fights. Most tests use the inherited game, but the one about
 * quitting starts its own games over shared files.
 */
using Engine;
using Xunit;

public sealed class KarmaLessonTests : OnFirstFloor
{
    /// <summary>The gauge was filled by the last blows of a fight, and more of them follow.</summary>
    [Fact]
    public void Blows_that_go_on_do_not_take_the_message_about_cards_away()
    {
        // The message has to outlast fifteen blows that follow each other every 0.3 seconds, about
        // 4.5 seconds in all.
        BeginLesson(TutorialStepType.Karma);
        SystemMessageUI message = Driver.Find<PopupCanvasManager>().systemMessageUI;
        for (int blows = 0; blows < 15; blows++)
            Strike();
        Assert.True(message.IsShowing);
        // With the 0.3 seconds at the end of the last Strike this makes a pause of about 0.9
        // seconds, and after that the same key counts as an answer and closes the message.
        Driver.Run(0.6f);
        Strike();
        Assert.False(message.IsShowing);

        void Strike()
        {
            Driver.Press(Key.W);
            Driver.Run(0.3f);
        }
    }

    /// <summary>One foe has fallen, and the next one is struck as the message comes.</summary>
    [Fact]
    public void A_blow_never_goes_on_in_the_middle_of_a_fight_but_the_shown_key_does()
    {
        // With this foe awake the room is in a fight, and that is what sets this test apart from
        // the one above.
        Play.CurrentRoom.SpawnedEnemies[0].aiMachine.OnEnableAI();
        BeginLesson(TutorialStepType.Karma);
        for (int blow = 0; blow < 3; blow++)
        {
            // The pause of 1.6 seconds is longer than the 0.9 that were enough above, so here it
            // must be the fight, not a lack of quiet, that keeps W from going on.
            Driver.Run(1.6f);
            Driver.Press(Key.W);
        }
        TutorialBlockerUI blocker = Driver.Find<TutorialBlockerUI>();
        Assert.NotEqual(TutorialBlockerUI.BlockerMode.Guide, blocker.GetCurrentMode());
        // Space is the shown key, and it leads on to the Guide mode in spite of the fight.
        Driver.Press(Key.Space);
        Driver.Run(0.5f);
        Assert.Equal(TutorialBlockerUI.BlockerMode.Guide, blocker.GetCurrentMode());
    }

    /// <summary>The next key goes on, and must not skip all lessons.</summary>
    [Fact]
    public void Who_still_walks_when_a_message_comes_does_not_land_on_its_small_button()
    {
        BeginLesson(TutorialStepType.Karma, 0.5f);
        Assert.True(Lessons.IsRunningSequence);
        foreach (Key key in (Key[])[Key.W, Key.D])
        {
            // The two steps come only 0.1 seconds apart, as from somebody who is still walking.
            // Were the cursor on the skip button after them, the next key would press it.
            Driver.Press(key);
            Driver.Run(0.1f);
        }
        Assert.NotSame(Driver.Find<TutorialSkipFloatingUI>().skipButton, KeyCursor.Instance.At);
    }

    /// <summary>The cards are owed. The lesson doesn't count as taught, and comes again with the next cards.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Cards_come_whatever_ends_the_lesson_about_them(bool isReplaced)
    {
        KarmaManager karma = Driver.Find<KarmaManager>();
        Ways.KnowCards();
        // Two rounds are needed: the lesson is cut short in the first, so it has to come again for
        // the card of level 2.
        for (int level = 1; level <= 2; level++)
        {
            karma.Choices.Owe(level);
            karma.Choices.Resume();
            Driver.StepUntil(() => Lessons.CurrentStep == TutorialStepType.Karma && Driver.Game.Clock.Scale == 0, 3);
            Driver.Run(0.5f);
            // Half a second into the lesson the clock still stands and no card is asked for, so
            // the cards do wait behind the lesson.
            Assert.Equal((0f, false), (Driver.Game.Clock.Scale, karma.Choices.IsAsking));
            if (isReplaced)
                BeginLesson(TutorialStepType.Bless);
            else
                Lessons.StopTutorialSequence();
            // Nothing calls Resume again. The end of the lesson alone has to bring the choice.
            Driver.StepUntil(() => karma.Choices.IsAsking, 3);
            KarmaSelectUI cards = Popups.Get<KarmaSelectUI>();
            // The choice is already open while the Bless lesson still has its words to say, so
            // these are read before the buttons can be waited for.
            if (isReplaced)
                NewPlayer.Read(Driver, TutorialStepType.Bless);
            // Both the screen and its footer start locked, and a click before they open would be
            // lost.
            Driver.StepUntil(() => cards is { canvasGroup.isLocked: false, footer.isLocked: false }, 3);
            Driver.Click(cards.selectButton);
            Driver.StepUntil(() => !karma.Choices.IsAsking, 3);
            // The price is told after the first card only, so waiting for it in the second round
            // would fail.
            if (level == 1)
                NewPlayer.Hear(Driver, TutorialStepType.AfterKarma);
            Driver.Run(0.5f);
            // The clock and the HUD are back, each level has brought one card, and
            // karmaTutorialDone is still false because the lesson was never heard to its end.
            Assert.Equal(
                (1f, 1f, level, false),
                (
                    Driver.Game.Clock.Scale,
                    HudAlpha,
                    karma.Cards.Gains.Count,
                    Driver.Find<SaveLoadDataManager>().Server.karmaTutorialDone
                )
            );
        }
    }

    /// <summary>The save says that he knows karma, but the second half of that was still to come.</summary>
    [Fact]
    public void Who_quits_before_his_first_card_learns_later_what_it_costs()
    {
        // Each game here reads what the one before has saved, so each must be disposed before the
        // next begins.
        var files = new ForgetfulFiles();
        using (GameDriver first = Begin(files))
        {
            Owe(first);
            NewPlayer.Listen(first, TutorialStepType.Karma);
            // He has heard the Karma lesson and sees the cards, but takes none. That leaves
            // AfterKarma open in the save.
            first.StepUntil(() => first.Find<KarmaManager>().Choices.IsAsking, 10);
            first.FinishSaving();
        }
        // On visit 0 AfterKarma is still undone, so he takes a card and hears it. Visit 1 only
        // checks that this was kept.
        for (int visit = 0; visit < 2; visit++)
        {
            using GameDriver next = Begin(files);
            Assert.True(next.Find<SaveLoadDataManager>().Server.karmaTutorialDone);
            Assert.Equal(visit > 0, next.Find<TutorialManager>().IsStepCompleted(TutorialStepType.AfterKarma));
            if (visit > 0)
                continue;
            Owe(next);
            next.StepUntil(() => next.Find<KarmaManager>().Choices.IsAsking, 10);
            KarmaSelectUI cards = Popups.Get<KarmaSelectUI>();
            next.StepUntil(() => cards is { canvasGroup.isLocked: false, footer.isLocked: false }, 3);
            next.Click(cards.selectButton);
            NewPlayer.Hear(next, TutorialStepType.AfterKarma);
            next.FinishSaving();
        }

        static GameDriver Begin(IFiles files)
        {
            GameDriver driver = GameDriver.Start("1.Game", files: files, teaches: true);
            Newcomer.SkipStory(driver);
            NewPlayer.Read(driver, TutorialStepType.WakeUp);
            Ways.KnowCards();
            return driver;
        }

        static void Owe(GameDriver driver)
        {
            KarmaChoices choices = driver.Find<KarmaManager>().Choices;
            choices.Owe(1);
            choices.Resume();
        }
    }

    /// <summary>Two players share the device, and one has quit before his first card.</summary>
    [Fact]
    public void Each_account_knows_for_itself_whether_it_has_heard_what_a_card_costs()
    {
        KarmaManager karma = Driver.Find<KarmaManager>();
        Ways.KnowCards();
        Driver.SignIn("ann");
        karma.Choices.Owe(1);
        karma.Choices.Resume();
        NewPlayer.Listen(Driver, TutorialStepType.Karma);
        Driver.StepUntil(() => karma.Choices.IsAsking, 10);
        // Ann stopped at the cards and still has the price to learn, while nothing is open for
        // Bob, so the step counts as done for him.
        Assert.False(KnowsPrice("ann"));
        Assert.True(KnowsPrice("bob"));
        // Versions before this one have kept it for the whole device.
        Game.Of<KeyValueStore>().SetInt("karma_price_ahead", 1);
        Assert.False(KnowsPrice("bob"));

        // Signs in as the given account and reads a fresh LessonState, so the answer comes from
        // what is stored and not from the running lessons. The account stays signed in afterwards.
        bool KnowsPrice(string uid)
        {
            Driver.SignIn(uid);
            var lessons = new LessonState();
            lessons.Read([]);
            return lessons.IsDone(TutorialStepType.AfterKarma);
        }
    }

    /// <summary>The hero goes on to whatever he has seen, which may open a screen.</summary>
    [Fact]
    public void The_lesson_about_cards_waits_for_an_open_screen()
    {
        KarmaManager karma = Driver.Find<KarmaManager>();
        karma.Choices.Owe(1);
        karma.Choices.Resume();
        // The hero takes four steps in about 1.2 seconds, and then the settings open while the
        // lesson is still owed.
        for (int step = 0; step < 4; step++)
        {
            Driver.Run(0.3f);
            Driver.Press(Key.W);
        }
        PopupUI screen = Driver.OpenPopup<SettingsPopupUI>();
        Driver.Run(5);
        Assert.Equal((TutorialStepType.None, false), (Lessons.CurrentStep, karma.Choices.IsAsking));
        screen.Close();
        // Closing the screen is enough, and the lesson comes within three seconds without another
        // Resume.
        Driver.StepUntil(() => Lessons.CurrentStep == TutorialStepType.Karma, 3);
    }
}
