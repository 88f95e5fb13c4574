using Engine;
using OutGame.Backend;
using Xunit;

public sealed class WakingTourTests
{
    /// <summary>
    /// The tour begins with the room, and so do the keys. At the fire another screen would open under the pointing
    /// hand.
    /// </summary>
    [Fact]
    public void Who_is_spoken_to_as_he_comes_home_does_not_walk_away()
    {
        using var server = new OwnServer();
        using GameDriver driver = StartBeforeTour(server);
        GameManager play = driver.Find<GameManager>();
        Assert.Equal(TutorialStepType.CampWakeUp, ComeHome(driver));
        Grid place = play.ActivePlayer.ThisGrid;
        foreach (Key key in (Key[])[Key.S, Key.A, Key.W])
        {
            driver.Press(key);
            driver.Run(0.4f);
        }
        Assert.Same(place, play.ActivePlayer.ThisGrid);
    }

    /// <summary>The wall of the border was still open as the tour began, and he goes out from there again.</summary>
    [Fact]
    public void Whoever_goes_on_to_fight_meanwhile_has_his_tour_when_he_is_home_again()
    {
        using var server = new OwnServer();
        using GameDriver driver = StartBeforeTour(server);
        GameManager play = driver.Find<GameManager>();
        Assert.True(play.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        driver.StepUntil(static () => Whereabouts.IsInRun, 15);
        driver.Run(1);
        TutorialManager lessons = driver.Find<TutorialManager>();
        Grid first = play.ActivePlayer.ThisGrid;
        Assert.Equal(TutorialStepType.None, lessons.CurrentStep);
        driver.StepUntil(
            () =>
            {
                // A foe may have come into his way.
                driver.Press(Key.W);
                return play.ActivePlayer.ThisGrid != first;
            },
            5
        );
        play.ReturnToCamp(restoreHubPreparation: true, suppressDailyGiftAutoOpen: true);
        driver.StepUntil(() => lessons.CurrentStep == TutorialStepType.CampWakeUp, 15);
    }

    /// <summary>
    /// One new thing is enough the first time. On the next homecoming the box comes, as he was told, though he has read
    /// of another reward.
    /// </summary>
    [Fact]
    public void Whoever_has_just_read_about_a_new_reward_is_not_led_to_the_box_as_well()
    {
        using var server = new OwnServer();
        using GameDriver driver = StartBeforeTour(server);
        ResultPanel result = driver.Find<TransitionCanvasManager>().resultPanel;
        foreach (
            (ItemIDType reward, TutorialStepType tour) in new[]
            {
                (ItemIDType.StarSeed, TutorialStepType.None),
                (ItemIDType.EventCoin, TutorialStepType.CampWakeUp),
            }
        )
        {
            driver.Find<SaveLoadDataManager>().Server.deathCount++;
            result.Show(new RunResult(IsVictory: false, [new(reward, 50)]), null);
            driver.Run(0.3f);
            result.Hide();
            driver.Run(0.3f);
            Assert.Equal(tour, ComeHome(driver));
        }
    }

    /// <summary>
    /// The button is lit together with the piece, so players press it before the lesson points there. A key has to be
    /// read first, and then it is the same press.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_first_press_on_the_lit_button_wears_the_piece(bool isByKey)
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.WaitForCamp();
        Assert.True(
            driver
                .Find<TutorialManager>()
                .StartTutorialSequence(
                    TutorialStepType.CampWakeUp,
                    driver.Find<GameManager>().ActivePlayer.Object,
                    forceStart: true
                )
        );
        EquipUI bag = Popups.Get<EquipUI>();
        new Newcomer(driver, new(1)).Until(
            () => driver.Game.Scenes.Find<ScreenPointer>()?.Found is { } lit && lit.Object == bag.selectionPanel.Object,
            60
        );
        driver.Run(isByKey ? 2 : 0.4f);
        if (isByKey)
            driver.Press(Key.Space);
        else
            driver.Click(bag.equipButton);
        driver.Run(1);
        Assert.Contains(driver.Find<SaveLoadDataManager>().Server.equipment, static piece => piece.isEquipped);
    }

    [Fact]
    public void Whoever_has_opened_the_box_on_another_device_wears_what_it_held()
    {
        using var server = new OwnServer();
        using GameDriver driver = StartBeforeTour(server);
        var elsewhere = new GachaRollRequest
        {
            count = 1,
            category = "general",
            isFree = true,
            idempotencyKey = "elsewhere",
        };
        Assert.True(driver.Ask(ct => BackendClients.Gacha.RollAsync(elsewhere, ct)).ok);
        ServerAuthorityData known = driver.Find<SaveLoadDataManager>().Server;
        Assert.Empty(known.equipment);
        new Newcomer(driver, new(1)).Until(() => !driver.Find<TutorialManager>().IsRunningSequence, 60);
        Assert.True(known.campWakeUpTutorialDone);
        Assert.Contains(known.equipment, static piece => piece.isEquipped);
    }

    /// <summary>No goal was ever shown in this game, which has only just begun.</summary>
    [Fact]
    public void Who_has_closed_the_game_before_his_tour_is_led_on_after_it()
    {
        using var server = new OwnServer();
        using GameDriver driver = StartBeforeTour(server);
        new Newcomer(driver, new(1)).Until(() => !driver.Find<TutorialManager>().IsRunningSequence, 60);
        Assert.Equal(
            (driver.Find<Alter>().Object, "Tutorial_Guide_GoddessStatue"),
            (
                driver.Find<GameManager>().ActivePlayer.exitDirectionGuide.blessingPointer.Target,
                driver.Find<PopupCanvasManager>().tutorialMilestoneUI.GetCurrentStageClearQuestKey()
            )
        );
    }

    /// <summary>
    /// She isn't in the lobby before she waits for him, and the next run would have led him past her again.
    /// </summary>
    [Fact]
    public void Reni_waits_in_the_lobby_also_for_whoever_starts_the_game_there()
    {
        using var server = new OwnServer();
        using GameDriver driver = StartBeforeTour(server, TutorialStepType.AstraContentUnlock);
        Assert.True(driver.Find<Npc_Reni>().IsActive);
    }

    /// <summary>The hero has fallen, and the tour waits for him.</summary>
    static GameDriver StartBeforeTour(OwnServer server, TutorialStepType tour = TutorialStepType.CampWakeUp)
    {
        var files = new ForgetfulFiles();
        using (GameDriver before = Start(teaches: false))
        {
            before.WaitForCamp();
            ServerAuthorityData known = before.Find<SaveLoadDataManager>().Server;
            known.tutorialDone = true;
            known.campTutorialDone = true;
            known.deathTutorialDone = true;
            known.karmaTutorialDone = true;
            known.campWakeUpTutorialDone = known.heroPickUpTutorialDone = tour == TutorialStepType.AstraContentUnlock;
            known.astraContentUnlockTutorialDone = false;
            known.starSeed = AstraManager.GetUpgradeCostForStatLevel(1);
            before.FinishSaving();
        }
        GameDriver driver = Start(teaches: true);
        TutorialManager lessons = driver.Find<TutorialManager>();
        driver.StepUntil(() => lessons.CurrentStep == tour && !driver.Find<GameManager>().onTransition, 15);
        return driver;

        GameDriver Start(bool teaches)
        {
            GameDriver started = GameDriver.Start(
                "1.Game",
                files: files,
                server: new LastingServer(server),
                teaches: teaches
            );
            started.SignIn();
            return started;
        }
    }

    /// <returns>The lesson that begins in the camp.</returns>
    static TutorialStepType ComeHome(GameDriver driver)
    {
        TutorialManager lessons = driver.Find<TutorialManager>();
        GameManager play = driver.Find<GameManager>();
        lessons.StopTutorialSequence();
        lessons.Rooms.Forget();
        play.Arrival.News.ComeHome();
        driver.Find<EventManager>().OnRoomStart?.Invoke(play.CurrentRoom.roomData);
        return lessons.CurrentStep;
    }
}
