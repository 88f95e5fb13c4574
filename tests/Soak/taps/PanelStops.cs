/*
 * Interrupts a running stage with the developer panel and compares play before and after. Each
 * round of Try has three parts: Play brings the game to some random moment, Moment names it for
 * the statistics, and Stop opens the panel, presses around, closes it and returns what is wrong.
 * Now and then GoesOn clears the way, and Touches checks that the hero obeys. All parts work on
 * the same game and draw from the same dice, the bot included, so one more draw anywhere changes
 * everything that follows.
 */
using System.Numerics;
using Engine;

/// <summary>
/// Opens the developer panel at any moment of play, presses at random while it is open, and closes it again. Then play
/// must go on as before, no key may count as pressed, and now and then the hero must show that he still obeys.
/// </summary>
sealed class PanelStops : IDisposable
{
    /// <summary>
    /// Try goes on while there are no more than MostWrong findings, so it stops at the 21st.
    /// </summary>
    const int BetweenChecks = 250,
        MostWrong = 20;
    const float CalmSeconds = 0.1f;

    /// <summary>
    /// Stop and GoesOn release all of these at the end. A key that is pressed at random must
    /// therefore be in this list or among the pages.
    /// </summary>
    static readonly Key[] _keys = [Key.W, Key.A, Key.S, Key.D, Key.Enter, Key.Space, Key.Tab, Key.N];
    static readonly Key[] _pages =
    [
        .. CategoryEntry.All.Where(static entry => entry.Key != Key.None).Select(static entry => entry.Key),
    ];

    readonly Random _dice;
    readonly GameDriver _driver;
    readonly GameManager _game;
    readonly UIManager _popups;
    readonly Bot _bot;
    readonly Spread _openings = new(),
        _steps = new();
    readonly Findings _wrong = new();
    /// <summary>
    /// The names must be those that Moment returns, since counting up a name that is missing here
    /// would throw.
    /// </summary>
    readonly Dictionary<string, int> _moments = new()
    {
        ["fight"] = 0,
        ["popup"] = 0,
        ["popupMoves"] = 0,
        ["cover"] = 0,
        ["stopped"] = 0,
    };

    PanelStops(int seed)
    {
        _dice = new(seed);
        _driver = GameDriver.Start("stage", seed, isDeveloper: true);
        _game = _driver.Find<GameManager>();
        _popups = _driver.Find<UIManager>();
        _bot = new(_driver, _dice);
        // The first opening makes the pages of the panel.
        CheatManager panel = _driver.Find<CheatManager>();
        panel.SetActivePanel(CheatPanelKind.Open);
        panel.SetActivePanel(CheatPanelKind.None);
        // The rounds need a hero who can act, so the stage has to be running before the first one.
        _driver.StepUntil(() => _game.ActivePlayer is not null && !_game.InGamePlayPauseCheck(), maxSeconds: 20);
    }

    [Trial(
        "--panel",
        "opens and closes the developer panel at that many moments of play, and checks that all goes on as before"
    )]
    public static int Run(int times = 5, int seed = 1)
    {
        using var stops = new PanelStops(seed);
        stops.Try(times);
        // The number is read before the findings take over the errors, so it doesn't depend on
        // what that leaves in the log.
        int exceptions = stops._driver.Log.Errors.Count;
        stops._wrong.TakeErrors(stops._driver, "in the end");
        return stops._wrong.Tell(
            new
            {
                times,
                seed,
                moments = stops._moments,
                exceptions,
                openMilliseconds = new { median = stops._openings.At(0.5), most = stops._openings.Most },
                stepMilliseconds = stops._steps.Summary,
            }
        );
    }

    public void Dispose() => _driver.Dispose();

    void Try(int times)
    {
        for (int done = 1; done <= times && _wrong.Count <= MostWrong; done++)
        {
            Play();
            _moments[Moment()]++;
            if (Stop() is { } problem)
                _wrong.Add($"{done}: {problem}");
            // The longer check comes after every 250th round and after the last, so with 5 rounds
            // only once. It answers questions, closes popups and kills enemies, which would take
            // variety from the play if it came each time.
            if (done % BetweenChecks != 0 && done != times)
                continue;
            if (!GoesOn())
                _wrong.Add(
                    $"{done}: play never goes on, with {_popups.CurrentOpenPopup}, stopped {_game.onGameStop}, "
                        + $"on the way {_game.onTransition}"
                );
            else if (Touches.Refuses(_driver) is { } refusal)
                _wrong.Add($"{done}: {refusal}");
        }
    }

    /// <summary>
    /// Several of these can be true at once, and the first one counts: a popup that is still moving
    /// is popupMoves, even if play already waits for it.
    /// </summary>
    string Moment() =>
        _game.onTransition ? "cover"
        : _popups.IsTransitioning ? "popupMoves"
        : _game.onPopupOpen ? "popup"
        : _game.onGameStop ? "stopped"
        : "fight";

    /// <summary>Plays for up to a second, in which anything may happen that happens in runs.</summary>
    void Play()
    {
        // The first case that fits is taken. A draw from 0 to 8 whose condition fails ends in the
        // case below 12, which closes the open popup: a 3 during a transition does that instead of
        // pressing G. Draws from 12 on do nothing, so 8 times in 20 play simply goes on.
        switch (_dice.Next(20))
        {
            case 0 when _popups.CurrentOpenPopup is null:
                Popups.Open<SettingsPopupUI>();
                break;
            case 1 when _popups.CurrentOpenPopup is null:
                Popups.Get<TutorialPopupUI>().Open("A lesson", null);
                break;
            case 2
                when !_game.onTransition
                    && !_driver
                        .Find<StageManager>()
                        .IsLastFloor(_driver.Find<SaveLoadDataManager>().CurrentFloorInStage + 1):
                _driver.Press(Key.N);
                break;
            case 3 when !_game.onTransition:
                _driver.Press(Key.G);
                break;
            case 4 when !_game.onTransition:
                _driver.Press(Key.H);
                break;
            case 5:
                _driver.Press(Key.C);
                break;
            case 6 when _game.CurrentRoomPhase == GameManager.RoomPhase.Active:
                _driver.Press(Key.K);
                break;
            case 7 or 8 when !_game.onTransition && _popups.CurrentOpenPopup is null && _dice.Next(8) == 0:
                _driver.Press(Key.Up);
                break;
            case < 12:
                _popups.CurrentOpenPopup?.Close();
                break;
        }
        for (int steps = _dice.Next(120); steps > 0; steps--)
        {
            // This is given again at each step, because the active player can be missing for a
            // while or be another one after a new run.
            _game.ActivePlayer?.HealthSystem.ApplyImmortal(float.MaxValue);
            // The bot must also act while play waits if a question is open, or nobody would answer
            // it.
            if (_bot.IsAsked || !_game.InGamePlayPauseCheck())
                _bot.Step();
            _driver.Step();
        }
    }

    /// <summary>Answers questions and closes popups until the hero could act.</summary>
    bool GoesOn()
    {
        // The hero counts as free after 60 steps in a row in which nothing holds him up. Each
        // interruption starts the count at 0 again, and after the steps of 60 seconds the search
        // is given up.
        const int MostSteps = 60 * Clock.StepsPerSecond,
            CalmSteps = 60;
        int calm = 0;
        for (int step = 0; step < MostSteps && calm < CalmSteps; step++)
        {
            _game.ActivePlayer?.HealthSystem.ApplyImmortal(float.MaxValue);
            if (_bot.IsAsked)
                _bot.Step();
            else if (_popups.CurrentOpenPopup is ResurrectPopupUI question)
                BeginAnew(question);
            else if (_popups is { CurrentOpenPopup: { } popup, IsTransitioning: false })
                popup.Close();
            else if (_game.CurrentRoom?.HasLivingEnemies == true)
                _game.CurrentRoom.KillAllEnemies();
            calm = _game.InGamePlayPauseCheck() || _game.IsBossCinematicActive || _bot.IsAsked ? 0 : calm + 1;
            _driver.Step();
        }
        foreach (Key key in _keys)
            _driver.KeyUp(key);
        _driver.Run(0.5f);
        // The loop ends either with enough calm or with no steps left, and only the first is a
        // success.
        return calm == CalmSteps;
    }

    /// <summary>Starts a new run, since some curses kill even an invulnerable hero.</summary>
    void BeginAnew(ResurrectPopupUI question)
    {
        const float ResultSeconds = 6;
        // The waits let the result and then the next scene arrive before the next key is pressed.
        // These twelve seconds don't use up the limit in GoesOn, which counts only the steps of
        // its own loop.
        question.GiveUpButton.Press();
        _driver.Run(ResultSeconds);
        _driver.Press(Key.Enter);
        _driver.Run(ResultSeconds);
        _driver.Press(Key.Up);
    }

    /// <summary>Opens the panel, presses around, and closes it. Returns what is wrong afterwards, or null.</summary>
    string? Stop()
    {
        // All that is compared later must be read before the key goes down, since opening the
        // panel changes time scale and pause.
        Clock clock = _driver.Game.Clock;
        double time = clock.Time;
        float scale = clock.Scale;
        bool waits = _game.onPopupOpen;
        PopupUI? popup = _popups.CurrentOpenPopup;
        bool moves = _popups.IsTransitioning;
        _driver.KeyDown(_pages[_dice.Next(_pages.Length)]);
        _openings.Add(StepWork.Measure(_driver).Milliseconds);
        if (!CheatManager.IsAnyPanelOpen)
            return "the panel did not open";
        double opened = clock.Time;
        int fingers = PressAround();
        // The time is compared exactly, since it must stand still while the panel is open, however
        // many steps PressAround has made.
        if (clock.Time != opened || clock.Scale != 0 || !_game.onPopupOpen)
            return $"play went on behind the panel for {clock.Time - opened} s";
        Close();
        if (CheatManager.IsAnyPanelOpen)
            return "the panel did not close";
        // The pause is compared only if the same popup is there and none was or is moving.
        // Otherwise play may rightly wait now and not have waited before, or the other way round.
        bool stays = popup == _popups.CurrentOpenPopup && !moves && !_popups.IsTransitioning;
        // Time must stand still or run as before. Only slow motion may have ended meanwhile.
        bool isAsBefore = _game.onPopupOpen == waits && (_game.onTransition || clock.Scale == 0 == (scale == 0));
        // A scale of 0.3 before and 1 now passes; 1 before and 0 now is reported, unless a
        // transition is under way.
        if (stays && !isAsBefore)
            return $"play waited {waits} at {scale} before, and waits {_game.onPopupOpen} at {clock.Scale} now, "
                + $"with {popup}";
        bool now = _game.onPopupOpen;
        // This works out the pause from the open popups. If the flag changes by it, the panel has
        // left behind a pause that no popup explains, or has lifted one that is needed.
        _popups.RefreshPopupPause();
        if (now != _game.onPopupOpen)
            return $"play waits {now}, and the popups say {_game.onPopupOpen}";
        Grid? cell = _game.ActivePlayer?.ThisGrid;
        _driver.Run(CalmSeconds);
        // This is asked while keys and fingers from the time of the panel may still be down. They
        // are released only afterwards, because what was pressed there must not act on the hero
        // even when it is held.
        string? left = StillPressed();
        foreach (Key key in _keys.Concat(_pages))
            _driver.KeyUp(key);
        // The fingers are numbered from 1 in the order they came, so counting down lifts each one
        // once.
        for (; fingers > 0; fingers--)
            _driver.Lift(fingers, new(4, 400));
        return left is null ? null : $"{left}, from {cell}, {time}";
    }

    /// <summary>Presses keys and touches the screen. Some fingers stay down.</summary>
    /// <returns>How many fingers stay down.</returns>
    int PressAround()
    {
        int fingers = 0;
        // Up to three presses, each followed by up to 11 measured steps. Half of them hold down a
        // key, a quarter press the key of a page, and a quarter put down one more finger.
        for (int presses = _dice.Next(4); presses > 0; presses--)
        {
            if (_dice.Next(2) == 0)
                _driver.KeyDown(_keys[_dice.Next(_keys.Length)]);
            else if (_dice.Next(2) == 0)
                _driver.Press(_pages[_dice.Next(_pages.Length)]);
            // Fingers touch only the edge, since the buttons have trials of their own.
            else
                _driver.Touch(++fingers, new Vector2(4, _dice.Next(200, 1800)));
            for (int more = _dice.Next(12); more > 0; more--)
                _steps.Add(StepWork.Measure(_driver).Milliseconds);
        }
        return fingers;
    }

    void Close()
    {
        // Half the time the panel is closed by a call, otherwise with Escape. A second Escape is
        // allowed, since the first may close something within the panel.
        if (_dice.Next(2) == 0)
            _driver.Find<CheatManager>().SetActivePanel(CheatPanelKind.None);
        else
            for (int tries = 0; tries < 2 && CheatManager.IsAnyPanelOpen; tries++)
                _driver.Press(Key.Escape);
    }

    /// <summary>
    /// Names the first sign that input from the time of the panel still works, or null if there is
    /// none.
    /// </summary>
    string? StillPressed() =>
        _driver.Input.KeyListener is not null ? "the panel still hears the keys"
        : _game.ActivePlayer?.thisController.isCharging == true ? "the hero charges"
        : _driver.Find<VirtualController>().Held is { } held ? $"{held} is held"
        : _game.ActivePlayer is { CurrentState: CharacterState.Attacking } ? "the hero strikes"
        : null;
}
