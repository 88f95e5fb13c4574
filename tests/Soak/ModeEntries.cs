/*
 * Plays one paid entry after another on a server, files and a wall clock that outlive the single
 * game. TryOne notes holdings and camp, enters, disturbs the line, lets Leave end the mode in a
 * drawn way, and then compares with what the server counts. Until drives all the waiting: it steps
 * the game, presses what stands in the way and moves the wall clock along. An entry that ends in
 * an exception is a finding, and the next one begins with a new game.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A bot enters special modes and leaves them in every way there is, over a line that loses things, and sometimes the
/// power goes. Each paid entry must end in its reward or in its keys, once, and whoever wasn't interrupted finds the
/// camp as he left it.
/// </summary>
sealed class ModeEntries(int entries, int seed)
{
    /// <summary>
    /// The limit of a single wait, measured by the clock of the game.
    /// </summary>
    const double LongestSeconds = 240;

    /// <summary>
    /// Leave chooses by these very words, so both places must change together. "fallen" has no case
    /// there and goes on to the plain death that follows the switch.
    /// </summary>
    static readonly IReadOnlyList<string> _ends =
    [
        "won",
        "fallen",
        "given up",
        "too slow",
        "too slow after the victory",
        "killed",
        "killed at the result",
        "another account",
    ];

    /// <summary>
    /// One source for the choices here, the seed of each game and the restart of the files. Until
    /// draws from it too, depending on what is on the screen, so a changed game soon changes the
    /// later entries of the same seed.
    /// </summary>
    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    readonly ForgetfulFiles _files = new();
    readonly SortedDictionary<string, int> _ended = new(StringComparer.Ordinal);
    OwnServer _server;
    GameDriver _driver;
    int _wrong,
        _lost,
        _paid,
        _rewarded,
        _refunded;

    [Trial(
        "--mode-entries",
        "enters special modes and leaves them in every way, and looks whether each entry was rewarded or given back"
    )]
    public static int Run(int entries = 5, int seed = 1) => new ModeEntries(entries, seed).Try();

    /// <summary>
    /// The content is changed before the server is made with it, and the server is set before Start
    /// wraps it.
    /// </summary>
    int Try()
    {
        Content content = SteadyContent.Read();
        // He has all keys from his first day on.
        content.Get<Economy>(Economy.ResourceName).dailyKeysFromStage.Clear();
        using OwnServer server = _server = new(_wall, content);
        _driver = Start();
        for (int i = 0; i < entries; i++)
            TryOne(i);
        _driver.Dispose();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    entries,
                    seed,
                    wrong = _wrong,
                    campsLost = _lost,
                    paid = _paid,
                    rewarded = _rewarded,
                    refunded = _refunded,
                    ends = _ended,
                }
            )
        );
        // Wrong entries and lost camps fail the trial; the other counts are there to show what was
        // tried.
        return _wrong + _lost == 0 ? 0 : 1;
    }

    /// <summary>
    /// The clock first goes to 03:00 of the next day, so at 17:00 it moves ten hours. All holdings
    /// are read from the server, and the last reading waits until the line is whole again and what
    /// was open has had a new start.
    /// </summary>
    void TryOne(int i)
    {
        // Stands outside the try, so that the messages after it can name the entry. It stays empty
        // if something fails before the mode is drawn.
        string what = "";
        try
        {
            // The next day has new keys. Far from midnight nobody mistakes them for those that come back.
            _wall.Now += _wall.GetUtcNow().Date.AddDays(1).AddHours(3) - _wall.GetUtcNow().UtcDateTime;
            if (_chance.Next(3) == 0)
                WonBlessing.Lay(_driver, _chance);
            GameModeType[] modes = [.. ModeTrial.Modes];
            // Half of the draws are kept for the two modes that Leave can win; the other half is
            // spread over all modes, these two among them.
            GameModeType mode =
                _chance.Next(2) == 0
                    ? (GameModeType)_chance.GetItems([(int)GameModeType.GoldenGhoul, (int)GameModeType.Stardust], 1)[0]
                    : modes[_chance.Next(modes.Length)];
            // The stake is 1 to 4, and the level is raised to 1 where none is unlocked.
            int stake = _chance.Next(1, 5),
                price = ModeTrial.PriceOf(mode, stake),
                level = Math.Max(1, EventModeData.GetUnlockedModeLevel(mode));
            DayOfWeek today = _wall.GetUtcNow().DayOfWeek; // Noon, as the game counts days.
            // When several boosts fit mode and day, the highest counts; with none it is 1, so the
            // reward stays as it is.
            int boost = _driver
                .Content.All<ModeBoost>()
                .Where(one => one.mode == mode && one.days.Contains(today))
                .Select(one => one.rewardMultiplier)
                .DefaultIfEmpty(1)
                .Max();
            (Dictionary<string, int> before, string camp) = (Own(_driver), Camp(_driver));
            string end = _ends[_chance.Next(_ends.Count)];
            what = $"{mode} level {level} ×{stake}, {end}";
            // Counted before the entry is tried, so an end also appears in the report when the way
            // there failed.
            _ended[end] = _ended.GetValueOrDefault(end) + 1;
            // Enter returns true or throws, so a paid mode counts once here, however many tries it
            // took.
            if (Enter(_driver, mode, level, stake) && price > 0)
                _paid++;
            // Comes after the entry is paid, so these disturbances fall on the way through the
            // mode and out of it.
            Disturb(_driver);
            _wall.Now += TimeSpan.FromMinutes(5);
            // Passed by reference, because some ends close the game and put a new one in its
            // place.
            bool wasKilled = Leave(ref _driver, end);
            // The line is made whole before anything is compared or asked, so the last entry's
            // disturbance reaches neither the count nor the next entry.
            _driver.Server.LostAnswers = _driver.Server.LostRequests = 0;
            _driver.Server.IsCut = _driver.Server.IsDouble = false;
            // Another start of the game settles all that the line has lost.
            if (!wasKilled && Camp(_driver) != camp)
            {
                _lost++;
                Console.Error.WriteLine($"entry {i}, {what}: {camp} became {Camp(_driver)}");
            }
            // A killed game has had one new start in Leave already and gets another here, now over
            // a whole line. The others get one only if an entry is still open.
            if (IsOpen || wasKilled)
                _driver = Restart(_driver);
            Dictionary<string, int> after = Own(_driver);
            string key = EventModeData.GetFirebaseKeyTypeForMode(mode);
            // With 30 as the sum for the level, a stake of 2 and a boost of 2, 120 is expected.
            // Modes without a price expect nothing and aren't compared.
            int reward =
                price == 0
                    ? 0
                    : StageManager.Instance.GetEventModeClearRewards(mode, level).Sum(entry => entry.amount)
                        * stake
                        * boost;
            string thing = mode == GameModeType.GoldenGhoul ? "StarSeed" : "Grindstone";
            if (price > 0)
            {
                // Say he had 10 keys and 50 of the thing, paid 2 and expects 120. Given back means
                // 10 and 50 again, rewarded means 8 and 170. Keys without the reward, or both at
                // once, fit neither.
                bool isRefunded = after[key] == before[key] && after[thing] == before[thing],
                    isRewarded = after[key] == before[key] - price && after[thing] == before[thing] + reward;
                if (isRefunded)
                    _refunded++;
                if (isRewarded)
                    _rewarded++;
                // Both can't be true, since the price is above zero and the keys would have to
                // differ. Equal therefore means that neither holds.
                if (isRefunded == isRewarded || IsOpen)
                {
                    _wrong++;
                    Console.Error.WriteLine(
                        $"entry {i}, {what}: {before[key]} keys became {after[key]} for {price}, "
                            + $"{before[thing]} {thing} became {after[thing]}, open={IsOpen}"
                    );
                }
            }
        }
        catch (Exception problem) when (problem is TimeoutException or InvalidOperationException)
        {
            // The game may hang anywhere now, so the next entry gets a new one.
            _wrong++;
            Console.Error.WriteLine($"entry {i}, {what}: {problem.Message}");
            _driver = Restart(_driver);
        }
        // Reached after success and failure alike. After a failure Restart has already counted the
        // errors of the old game, so these are those of the new one.
        CountErrors(_driver, $"entry {i}, {what}");
        _driver.Log.Warnings.Clear();
    }

    void CountErrors(GameDriver game, string where)
    {
        foreach (string error in game.Log.Errors)
            Console.Error.WriteLine($"{where}: {error}");
        _wrong += game.Log.Errors.Count;
        game.Log.Errors.Clear();
    }

    /// <summary>
    /// Signing in comes first, because the server needs the uid to open the modes. Refunds left
    /// over from before are tried next, so a new start is what settles an interrupted entry.
    /// </summary>
    GameDriver Start()
    {
        GameDriver game = GameDriver.Start(
            "1.Game",
            seed: _chance.Next(),
            files: _files,
            server: new LastingServer(_server),
            wallClock: _wall
        );
        game.SignIn();
        Task opened = _server.MarkDeveloper(AuthRuntimeContext.Uid);
        // Asks for success, so a failed call ends in the timeout. The refunds below need only be
        // finished, whatever came of them.
        Until(game, () => opened.IsCompletedSuccessfully, "opening all modes");
        Task settled = EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
        Until(game, () => settled.IsCompleted && IsHome(game), "the start");
        return game;
    }

    /// <summary>
    /// The log is read before the old game is closed, and the files are restarted between the two
    /// games, when neither uses them.
    /// </summary>
    GameDriver Restart(GameDriver old)
    {
        CountErrors(old, "before a new start");
        old.Dispose();
        _files.Restart(_chance);
        return Start();
    }

    /// <summary>
    /// Four of eight draws do something, so about half of the entries go undisturbed. A cut line
    /// may come back during a wait, and at the latest TryOne restores it.
    /// </summary>
    void Disturb(GameDriver game)
    {
        switch (_chance.Next(8))
        {
            case 0:
                game.Server.LostAnswers = _chance.Next(1, 3);
                break;
            case 1:
                game.Server.LostRequests = _chance.Next(1, 3);
                break;
            case 2:
                game.Server.IsDouble = true;
                break;
            case 3:
                game.Server.IsCut = true;
                break;
        }
    }

    /// <summary>
    /// One time in six the first answer is lost, which makes him ask again for an entry that may be
    /// paid already. The keys compared in TryOne show whether he paid twice.
    /// </summary>
    bool Enter(GameDriver game, GameModeType mode, int level, int stake)
    {
        if (_chance.Next(6) == 0)
            game.Server.LostAnswers = 1;
        // Who gets no answer tries it again.
        for (int tries = 0; ; tries++)
        {
            Task<bool> entered = ModeTrial.Enter(mode, level, stake);
            Until(game, () => entered.IsCompleted, "paying");
            if (entered is { IsCompletedSuccessfully: true, Result: true })
                break;
            // Tries count from 0, so the fourth failure gives up.
            if (tries == 3)
                throw new InvalidOperationException("it can't be entered");
        }
        Until(game, () => ModeIsPlayed(game), "the way in");
        return true;
    }

    // True when the game was closed.
    bool Leave(ref GameDriver game, string end)
    {
        GameManager run = game.Find<GameManager>();
        game.Run(_chance.Next(1, 4));
        // Only these two are won by GameClear here. In another mode "won" and "too slow after the
        // victory" match no case, and he falls instead.
        bool canWin =
            game.Find<SaveLoadDataManager>().CurrentGameMode is GameModeType.GoldenGhoul or GameModeType.Stardust;
        switch (end)
        {
            case "won" when canWin:
                run.GameClear();
                break;
            case "given up":
                run.GiveUpFromSettingsToKarmaShop();
                break;
            case "too slow":
                run.HandleGoldenGhoulTimeoutFailure();
                break;
            case "too slow after the victory" when canWin:
                run.GameClear();
                // Up to three seconds after the victory, so the timeout strikes at different
                // moments of its ending.
                game.Run((float)(_chance.NextDouble() * 3));
                run.HandleGoldenGhoulTimeoutFailure();
                break;
            case "killed" or "killed at the result":
                if (end != "killed")
                {
                    if (canWin && _chance.Next(2) == 0)
                        run.GameClear();
                    else
                        run.GiveUpFromSettingsToKarmaShop();
                    // The mode is already over, and the power goes somewhere in the next twelve
                    // seconds, while the result is on its way or already shown.
                    game.Run((float)(_chance.NextDouble() * 12));
                }
                game = Restart(game);
                return true;
            case "another account":
                string uid = AuthRuntimeContext.Uid;
                // Kept before the other one signs in, so that the first account can be put back
                // before the new start. In between the game runs for a moment under the foreign
                // account with the entry just given up.
                AuthResult? own = AuthRuntimeContext.Instance.CurrentAuth;
                run.GiveUpFromSettingsToKarmaShop();
                game.SignIn("somebody else");
                game.Run(2);
                AuthRuntimeContext.Instance.SetSession(own);
                game = Restart(game);
                return true;
        }
        // Catches whatever the switch hasn't ended: "fallen", the victories that can't be had, and
        // a timeout that left him in the run.
        if (run.CurrentState == GameManager.GameState.InRun && !run.onTransition)
            run.ActivePlayer?.ForceKill();
        // A lambda can't capture a ref parameter, so the wait below gets the game through a local.
        GameDriver played = game;
        Until(
            game,
            () =>
            {
                // In a raid the others fall as well.
                if (BorderBlockadePartyRuntime.IsActive && !BorderBlockadePartyRuntime.IsSwitching && !run.onTransition)
                    run.ActivePlayer?.ForceKill();
                return IsHome(played);
            },
            "the way home"
        );
        return false;
    }

    bool ModeIsPlayed(GameDriver game) =>
        game.Find<GameManager>() is { CurrentState: GameManager.GameState.InRun, onTransition: false } run
        && run.CurrentRoomPhase != GameManager.RoomPhase.None;

    /// <summary>
    /// More than the state: the lobby must be the room, he must stand on a grid, nothing may pause
    /// the game and no cover may hide it. Otherwise the next entry would begin while the last is
    /// still closing.
    /// </summary>
    bool IsHome(GameDriver game) =>
        game.Find<GameManager>()
            is {
                CurrentState: GameManager.GameState.Camp,
                CurrentRoom.roomData.roomType: RoomType.Lobby,
                ActivePlayer.ThisGrid: not null
            } run
        && !run.InGamePlayPauseCheck()
        && !game.Find<TransitionCanvasManager>().IsCovered;

    /// <summary>
    /// Steps the game until the condition holds. If it holds from the start, no step is taken and
    /// nothing is pressed.
    /// </summary>
    void Until(GameDriver game, Func<bool> happened, string where)
    {
        TransitionCanvasManager covers = game.Find<TransitionCanvasManager>();
        // A wait begun at 100 seconds throws once the clock is past 340. The message names state,
        // cover and popup, to show where it got stuck.
        for (double latest = game.Game.Clock.RealTime + LongestSeconds; !happened(); )
        {
            if (game.Game.Clock.RealTime > latest)
                throw new TimeoutException(
                    $"no end: {where}, {game.Find<GameManager>().CurrentState}, covered={covers.IsCovered}, "
                        + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                );
            // The result waits for a confirmation, and which button it is depends on how the mode
            // ended. A missing button is null and fails the pattern, so it is passed over.
            foreach (
                Button? confirm in new[]
                {
                    covers.resultPanel?.victoryConfirmButton,
                    covers.resultPanel?.defeatConfirmButton,
                    covers.resultPanel?.borderBlockadeConfirmButton,
                }
            )
                if (confirm is { Object.IsActive: true, isPressable: true })
                    confirm.Press();
            if (covers.Prompts.networkReconnectRetryButton is { Object.IsActive: true, isPressable: true } again)
                again.Press();
            // Drawn on each step while a popup is open, so it closes after 60 steps on average,
            // not at once. No number is drawn without a popup.
            if (UIManager.Instance is { IsTransitioning: false, CurrentOpenPopup: { } popup } && _chance.Next(60) == 0)
                popup.Close();
            // Nobody is without a line for ever.
            if (game.Server.IsCut && _chance.Next(2000) == 0)
                game.Server.IsCut = false;
            game.Step();
            // The wall clock goes on by one step with the game, so what is timed by it becomes due
            // during a wait as well.
            _wall.Now += TimeSpan.FromSeconds(Clock.StepSeconds);
        }
    }

    /// <summary>Something is still to be paid or given back.</summary>
    static bool IsOpen => EventAttemptPendingStore.Current is { useServerEntryRefundV2: true } or { IsOwed: true };

    /// <summary>As the server counts it.</summary>
    static Dictionary<string, int> Own(GameDriver driver)
    {
        // Keys come from a call of their own and are put beside the balances, under the names by
        // which TryOne looks them up.
        WalletKeyResponse keys = driver.Ask(BackendClients.Wallet.GetKeysAsync);
        var own = driver
            .Ask(BackendClients.Wallet.GetBalancesAsync)
            .entries.ToDictionary(entry => entry.currency, entry => (int)entry.amount);
        (own["goldenKey"], own["dimensionKey"], own["rootKey"]) = (keys.goldenKey, keys.dimensionKey, keys.rootKey);
        return own;
    }

    /// <summary>
    /// The item ids of the board, 0 for an empty slot, then one sign for each slot, x for cursed:
    /// "12 0 7 .x." for three slots. As one text, two camps can be compared and printed.
    /// </summary>
    static string Camp(GameDriver driver) =>
        string.Join(
            ' ',
            driver
                .Find<BingoManager>()
                .GetCurrentBoardState()
                .Cast<BlessInstance?>()
                .Select(one => one?.BaseData.itemID ?? 0)
        )
        + " "
        + string.Concat(driver.Find<BingoManager>().GetCursedSlots().Select(isCursed => isCursed ? "x" : "."));
}
