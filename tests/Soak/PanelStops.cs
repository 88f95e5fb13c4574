/*
 * Lets a bot and random presses play a stage and interrupts them again and again with the
 * developer panel. Play brings the game to some moment, then Stop opens the panel, presses at
 * random, closes it and compares the state with the one before. After every 250 openings GoesOn
 * clears the way until the hero could act, and Touches.Refuses is asked whether he obeys. Run,
 * Play, Stop and the bot draw from one seeded Random, so an extra draw anywhere changes all later
 * moments of the same seed.
 */
using System.Numerics;
using System.Text.Json;
using Engine;

/// <summary>
/// Opens the developer panel at any moment of play, presses at random while it is open, and closes it again. Then play
/// must go on as it was, with no press left over, and now and then the hero must show that he still obeys.
/// </summary>
static class PanelStops
{
    /// <summary>
    /// With the default of 5 openings this check never comes. 500 openings have it twice.
    /// </summary>
    const int BetweenChecks = 250;
    const float CalmSeconds = 0.1f;

    /// <summary>
    /// Pressed while the panel is open. Stop and GoesOn release the whole list, so a key added here
    /// is let go as well.
    /// </summary>
    static readonly Key[] _keys = [Key.W, Key.A, Key.S, Key.D, Key.Enter, Key.Space, Key.Tab, Key.N];

    [Trial(
        "--panel",
        "opens and closes the developer panel at that many moments of play, and looks whether all goes on as it was"
    )]
    public static int Run(int times = 5, int seed = 1)
    {
        var wrong = new List<string>();
        var dice = new Random(seed);
        Spread openings = new(),
            steps = new();
        // Counts in what state of the game each opening fell, so the reader sees which moments a
        // run has covered.
        Dictionary<string, int> moments = new()
        {
            ["fight"] = 0,
            ["popup"] = 0,
            ["popupMoves"] = 0,
            ["cover"] = 0,
            ["stopped"] = 0,
        };
        int exceptions;
        using (GameDriver driver = GameDriver.Start("stage", seed, isDeveloper: true))
        {
            GameManager game = driver.Find<GameManager>();
            UIManager popups = driver.Find<UIManager>();
            CheatManager panel = driver.Find<CheatManager>();
            // The first time makes its pages.
            panel.SetActivePanel(CheatPanelKind.Open);
            panel.SetActivePanel(CheatPanelKind.None);
            // A page without a key can't be opened by one, and Stop opens the panel only with
            // these keys.
            Key[] pages = [.. CategoryEntry.All.Where(entry => entry.Key != Key.None).Select(entry => entry.Key)];
            var bot = new Bot(driver, dice);
            driver.StepUntil(() => game.ActivePlayer is not null && !game.InGamePlayPauseCheck(), maxSeconds: 20);
            // Once more than 20 problems are noted the run ends early.
            for (int done = 1; done <= times && wrong.Count <= 20; done++)
            {
                Play(driver, game, popups, bot, dice);
                // Several of these can hold at once and the first one counts: a popup open during
                // a transition is a "cover". Each opening raises exactly one number.
                moments[
                    game.onTransition ? "cover"
                    : popups.IsTransitioning ? "popupMoves"
                    : game.onPopupOpen ? "popup"
                    : game.onGameStop ? "stopped"
                    : "fight"
                ]++;
                if (Stop(driver, game, popups, pages, dice, openings, steps) is { } problem)
                    wrong.Add($"{done}: {problem}");
                if (done % BetweenChecks != 0)
                    continue;
                // The hero is tried only if play goes on, since otherwise he couldn't obey anyway.
                if (!GoesOn(driver, game, popups, bot))
                    wrong.Add(
                        $"{done}: play never goes on, with {popups.CurrentOpenPopup}, stopped {game.onGameStop}, "
                            + $"on the way {game.onTransition}"
                    );
                else if (Touches.Refuses(driver, game) is { } refusal)
                    wrong.Add($"{done}: {refusal}");
            }
            // Each logged error is also a problem, so the total of wrong includes the exceptions.
            exceptions = driver.Log.Errors.Count;
            wrong.AddRange(driver.Log.Errors);
            driver.Log.Errors.Clear();
        }
        foreach (string problem in wrong)
            Console.Error.WriteLine(problem);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    times,
                    seed,
                    moments,
                    wrong = wrong.Count,
                    exceptions,
                    openMilliseconds = new { median = openings.At(0.5), most = openings.Most },
                    stepMilliseconds = new
                    {
                        median = steps.At(0.5),
                        of99In100 = steps.At(0.99),
                        most = steps.Most,
                    },
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>Up to a second of whatever happens in a run.</summary>
    static void Play(GameDriver driver, GameManager game, UIManager popups, Bot bot, Random dice)
    {
        // A case whose condition fails isn't the end: the search goes on to "< 12". A 0 drawn
        // while a popup is open therefore closes that popup. 12 to 19 do nothing, which leaves two
        // draws in five without interference.
        switch (dice.Next(20))
        {
            case 0 when popups.CurrentOpenPopup is null:
                Popups.Open<SettingsPopupUI>();
                break;
            case 1 when popups.CurrentOpenPopup is null:
                Popups.Get<TutorialPopupUI>().Open("A lesson", null);
                break;
            // Asks about the floor after the current one: on floor 3, N is pressed only if floor 4
            // isn't the last.
            case 2
                when !game.onTransition
                    && !driver
                        .Find<StageManager>()
                        .IsLastFloor(driver.Find<SaveLoadDataManager>().CurrentFloorInStage + 1):
                driver.Press(Key.N);
                break;
            case 3 when !game.onTransition:
                driver.Press(Key.G);
                break;
            case 4 when !game.onTransition:
                driver.Press(Key.H);
                break;
            case 5:
                driver.Press(Key.C);
                break;
            case 6 when game.CurrentRoomPhase == GameManager.RoomPhase.Active:
                driver.Press(Key.K);
                break;
            // The second draw happens only if the conditions before it hold. Then two values of
            // twenty with a chance of one in eight make one draw in eighty.
            case 7 or 8 when !game.onTransition && popups.CurrentOpenPopup is null && dice.Next(8) == 0:
                driver.Press(Key.Up);
                break;
            case < 12:
                popups.CurrentOpenPopup?.Close();
                break;
        }
        // From 0 to 119 steps.
        for (int steps = dice.Next(120); steps > 0; steps--)
        {
            // Asked for anew at each step, because there may be no active hero at the moment.
            game.ActivePlayer?.HealthSystem.ApplyImmortal(float.MaxValue);
            // A question to the bot is answered even while play is paused. Otherwise the bot rests
            // during a pause.
            if (bot.IsAsked || !game.InGamePlayPauseCheck())
                bot.Step();
            driver.Step();
        }
    }

    /// <summary>Answers what is asked and closes the rest, until the hero could act.</summary>
    static bool GoesOn(GameDriver driver, GameManager game, UIManager popups, Bot bot)
    {
        // Play counts as going on after 60 calm steps in a row, and has 60 seconds of game time to
        // get there.
        const int MostSteps = 60 * Clock.StepsPerSecond,
            CalmSteps = 60;
        int calm = 0;
        for (int step = 0; step < MostSteps && calm < CalmSteps; step++)
        {
            game.ActivePlayer?.HealthSystem.ApplyImmortal(float.MaxValue);
            // The order matters. The resurrect popup is a popup too and must be caught before the
            // branch that simply closes one. A popup still on its way isn't closed until it has
            // arrived, and enemies are killed only when none of the earlier cases applies.
            if (bot.IsAsked)
                bot.Step();
            else if (popups.CurrentOpenPopup is ResurrectPopupUI question)
                BeginAnew(driver, question);
            else if (popups is { CurrentOpenPopup: { } popup, IsTransitioning: false })
                popup.Close();
            else if (game.CurrentRoom?.HasLivingEnemies == true)
                game.CurrentRoom.KillAllEnemies();
            // A single step with a pause, a boss cinematic or a question sets the count back to 0.
            calm = game.InGamePlayPauseCheck() || game.IsBossCinematicActive || bot.IsAsked ? 0 : calm + 1;
            driver.Step();
        }
        // Nothing may stay held for what follows, whoever pressed it.
        foreach (Key key in _keys)
            driver.KeyUp(key);
        driver.Run(0.5f);
        // The loop stops as soon as 60 is reached, so any other value means that the time ran out.
        return calm == CalmSteps;
    }

    /// <summary>Some curses fell even a hero who can't be hurt.</summary>
    static void BeginAnew(GameDriver driver, ResurrectPopupUI question)
    {
        const float ResultSeconds = 6;
        question.GiveUpButton.Press();
        driver.Run(ResultSeconds);
        driver.Press(Key.Enter);
        driver.Run(ResultSeconds);
        driver.Press(Key.Up);
    }

    /// <summary>What is wrong afterwards, if anything is.</summary>
    static string? Stop(
        GameDriver driver,
        GameManager game,
        UIManager popups,
        Key[] pages,
        Random dice,
        Spread openings,
        Spread steps
    )
    {
        // All that is compared later must be noted before the key goes down.
        Clock clock = driver.Game.Clock;
        (double time, float scale, bool waits) = (clock.Time, clock.Scale, game.onPopupOpen);
        (PopupUI? popup, bool moves) = (popups.CurrentOpenPopup, popups.IsTransitioning);
        double start = WorkTime.Milliseconds;
        // The key is held and not just tapped, so the panel opens under a key that is still down.
        driver.KeyDown(pages[dice.Next(pages.Length)]);
        driver.Step();
        openings.Add(WorkTime.Milliseconds - start);
        if (!CheatManager.IsAnyPanelOpen)
            return "the panel did not open";
        (double opened, int finger) = (clock.Time, 0);
        // Up to three presses, each followed by 0 to 11 steps. Half of them are game keys that
        // stay down, a quarter page keys, a quarter touches. Each touch gets its own finger
        // number, and the fingers stay on the screen until the end.
        for (int presses = dice.Next(4); presses > 0; presses--)
        {
            if (dice.Next(2) == 0)
                driver.KeyDown(_keys[dice.Next(_keys.Length)]);
            else if (dice.Next(2) == 0)
                driver.Press(pages[dice.Next(pages.Length)]);
            // Beside the buttons: what they do is for others to test.
            else
                driver.Touch(++finger, new Vector2(4, dice.Next(200, 1800)));
            for (int more = dice.Next(12); more > 0; more--)
            {
                start = WorkTime.Milliseconds;
                driver.Step();
                steps.Add(WorkTime.Milliseconds - start);
            }
        }
        // The time is compared exactly, because even one step of play behind the panel would move
        // it.
        if (clock.Time != opened || clock.Scale != 0 || !game.onPopupOpen)
            return $"play went on behind the panel for {clock.Time - opened} s";
        // Closes the panel by call or by key, at even odds, with a second Escape if the first
        // leaves it open.
        if (dice.Next(2) == 0)
            driver.Find<CheatManager>().SetActivePanel(CheatPanelKind.None);
        else
            for (int tries = 0; tries < 2 && CheatManager.IsAnyPanelOpen; tries++)
                driver.Press(Key.Escape);
        if (CheatManager.IsAnyPanelOpen)
            return "the panel did not close";
        // Pause and clock can be compared only if the same popup stands there and none was moving
        // before or after. Of the scale only standing still counts: 0.5 before and 1 now is fine,
        // 0.5 before and 0 now is a problem unless a transition runs.
        bool stays = popup == popups.CurrentOpenPopup && !moves && !popups.IsTransitioning;
        // Slow motion may have ended meanwhile.
        if (stays && (game.onPopupOpen != waits || clock.Scale == 0 != (scale == 0) && !game.onTransition))
            return $"play waited {waits} at {scale} before, and waits {game.onPopupOpen} at {clock.Scale} now, "
                + $"with {popup}";
        // Noted before the popups work out the pause again. If that changes the flag, it had not
        // matched the popups.
        bool now = game.onPopupOpen;
        popups.RefreshPopupPause();
        if (now != game.onPopupOpen)
            return $"play waits {now}, and the popups say {game.onPopupOpen}";
        // The cell is noted before the hero can move on. In the calm time after it the game keys
        // from the open panel can still be down, so a press that leaked through would show.
        Grid? cell = game.ActivePlayer?.ThisGrid;
        driver.Run(CalmSeconds);
        // The first sign found is the one reported.
        string? left =
            driver.Input.KeyListener is not null ? "the panel still hears the keys"
            : game.ActivePlayer?.thisController?.isCharging == true ? "the hero charges"
            : driver.Find<VirtualController>().Held is { } held ? $"{held} is held"
            : game.ActivePlayer is { CurrentState: CharacterState.Attacking } ? "the hero strikes"
            : null;
        // Let go only after the verdict, as letting go earlier could hide a press left over.
        foreach (Key key in _keys)
            driver.KeyUp(key);
        foreach (Key key in pages)
            driver.KeyUp(key);
        // Counts down from the last finger to 1, and does nothing if there was no touch.
        for (; finger > 0; finger--)
            driver.Lift(finger, new(4, 400));
        return left is null ? null : $"{left}, from {cell}, {time}";
    }
}
