/*
 * Plays special modes through a real client and server, and compares what the server counts before
 * and after. Try builds the server and device, starts the game and runs TryOne once per entry.
 * TryOne notes keys, currencies and the camp board, enters, disturbs the line, leaves in the
 * chosen way, calms the line and lets Judge compare. Waiting goes through Until, whose Step also
 * presses buttons and closes popups on the way. Start replaces _driver, so a reference taken from
 * the old game is useless after Restart.
 */
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A bot enters special modes and leaves them in every possible way over a bad line, and sometimes the power fails.
/// Each paid entry must end with its reward or with its keys refunded, once. If the bot wasn't interrupted, its board
/// in the camp must be as before.
/// </summary>
sealed class ModeEntries(int entries, int seed)
{
    const float LongestSeconds = 240;

    /// <summary>
    /// The device and the blessings draw from this generator too, so one more draw anywhere changes
    /// all that follows under the same seed.
    /// </summary>
    readonly Random _chance = new(seed);
    /// <summary>
    /// Server and device share this clock, and RewardOf reads the weekday from it.
    /// </summary>
    readonly WallClock _wall = new();
    readonly Tally _done = new(),
        _ended = new();
    readonly Findings _wrong = new();
    OwnServer _server;
    Device _device;
    GameDriver _driver;

    [Trial(
        "--mode-entries",
        "enters special modes and leaves them in every possible way, and checks that each entry was rewarded "
            + "or refunded"
    )]
    public static int Run(int entries = 5, int seed = 1) => new ModeEntries(entries, seed).Try();

    int Try()
    {
        // The content is changed before the server is built with it.
        Content content = SteadyContent.Read();
        // Players normally get keys only after some stages.
        content.Get<Economy>(Economy.ResourceName).dailyKeysFromStage.Clear();
        using OwnServer server = _server = new(_wall, content);
        _device = new Device(_chance, _wall, _server);
        Start();
        for (int i = 0; i < entries; i++)
            TryOne(i);
        _device.End();
        return _wrong.Tell(
            new
            {
                entries,
                seed,
                done = _done,
                ends = _ended,
            }
        );
    }

    void TryOne(int number)
    {
        // The next day has new keys.
        _device.WaitForNoon();
        Entry entry = Choose();
        string what = $"entry {number}, {entry}";
        _ended.Add($"{entry.End}");
        try
        {
            // Blessings are laid before Camp is read, so they belong to the board that must come
            // back.
            if (_chance.Next(3) == 0)
                WonBlessing.Lay(_driver, _chance);
            // Both notes are taken before Enter, so the price shows up as a difference in keys.
            Dictionary<string, int> before = Own();
            string camp = Camp();
            Enter(entry);
            if (entry.Price > 0)
                _done.Add("paid");
            // The line is disturbed only after the way in; Enter itself loses one answer at most.
            BadLine.Disturb(_driver.Server, _chance, mayCut: true);
            _wall.Begin += TimeSpan.FromMinutes(5);
            bool wasKilled = Leave(entry);
            // Own asks the server over this line, so it must work again before the entry is
            // judged.
            BadLine.Calm(_driver.Server);
            if (!wasKilled)
                _wrong.Expect(Camp() == camp, $"{what}: {camp} became {Camp()}");
            // When the game starts, it settles everything that was lost on the line.
            if (IsOpen || wasKilled)
                Restart();
            Judge(entry, what, before, Own());
        }
        catch (Exception problem) when (problem is TimeoutException or InvalidOperationException)
        {
            // The restart gives the next entry a fresh game. An exception from this restart isn't
            // caught here and ends the trial.
            _wrong.Add($"{what}: {problem.Message}");
            Restart();
        }
        _wrong.TakeErrors(_driver, what);
    }

    /// <summary>Chooses a mode, mostly one that can be won, at the highest level that is open.</summary>
    Entry Choose()
    {
        // Half of the draws take only the two modes that can be won, the other half takes from all
        // modes.
        GameModeType[] modes =
            _chance.Next(2) == 0 ? [GameModeType.GoldenGhoul, GameModeType.Stardust] : [.. ModeTrial.Modes];
        GameModeType mode = modes[_chance.Next(modes.Length)];
        End[] ends =
        [
            .. Enum.GetValues<End>().Where(end => CanBeWon(mode) || end is not (End.Won or End.TooSlowAfterVictory)),
        ];
        // The level is at least 1, even if none is unlocked. The stake is 1 to 4, since the upper
        // bound is excluded.
        int level = Math.Max(1, EventModeData.GetUnlockedModeLevel(mode)),
            stake = _chance.Next(1, 5);
        return new(mode, level, stake, ModeTrial.PriceOf(mode, stake), ends[_chance.Next(ends.Length)]);
    }

    static bool CanBeWon(GameModeType mode) => mode is GameModeType.GoldenGhoul or GameModeType.Stardust;

    /// <summary>Checks that a paid entry was either rewarded or refunded.</summary>
    void Judge(Entry entry, string what, Dictionary<string, int> before, Dictionary<string, int> after)
    {
        if (entry.Price == 0)
            return;
        string key = EventModeData.GetFirebaseKeyTypeForMode(entry.Mode),
            thing = entry.Mode == GameModeType.GoldenGhoul ? "StarSeed" : "Grindstone";
        // Keys count as lost and things as gained, so both are positive after a rewarded entry.
        int keys = before[key] - after[key],
            things = after[thing] - before[thing];
        // With a price of 2 and a reward of 30, (0, 0) is refunded and (2, 30) is rewarded; (2, 0)
        // and (0, 30) are neither.
        bool isRefunded = (keys, things) == (0, 0),
            isRewarded = (keys, things) == (entry.Price, RewardOf(entry));
        if (isRefunded)
            _done.Add("refunded");
        if (isRewarded)
            _done.Add("rewarded");
        // Both can't be true, since the price isn't 0 here, so the inequality means that one of
        // them is. An entry that is still open fails as well.
        _wrong.Expect(
            isRefunded != isRewarded && !IsOpen,
            $"{what}: {keys} of {entry.Price} keys are gone for {things} {thing}, open={IsOpen}"
        );
    }

    int RewardOf(Entry entry)
    {
        DayOfWeek today = _wall.GetUtcNow().DayOfWeek;
        // If several boosts apply today, the highest counts and they aren't multiplied; without
        // one it is 1.
        int boost = _driver
            .Content.All<ModeBoost>()
            .Where(one => one.mode == entry.Mode && one.days.Contains(today))
            .Select(one => one.rewardMultiplier)
            .DefaultIfEmpty(1)
            .Max();
        // Rewards of 10 and 5 at stake 3 with boost 2 make (10 + 5) × 3 × 2 = 90.
        return StageManager.Instance.GetEventModeClearRewards(entry.Mode, entry.Level).Sum(one => one.amount)
            * entry.Stake
            * boost;
    }

    void Start()
    {
        _driver = _device.Begin("1.Game", _chance.Next());
        _driver.SignIn();
        // This needs the Uid, so it comes after signing in.
        Task opened = _server.MarkDeveloper(AuthRuntimeContext.Uid);
        // A failed task doesn't fulfil this, so it ends as a timeout.
        Until(() => opened.IsCompletedSuccessfully, "opening all modes");
        Task settled = EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
        // Here a failed task passes too; a refund that is still missing shows up in Judge.
        Until(() => settled.IsCompleted && IsHome(), "the start");
    }

    void Restart()
    {
        // The errors are taken before the game is broken off, because TryOne asks only the driver
        // that is current at its end.
        _wrong.TakeErrors(_driver, "before a new start");
        _device.BreakOff();
        Start();
    }

    /// <summary>
    /// Tries up to four times: the failure with tries at 3 throws, and TryOne notes it and
    /// restarts.
    /// </summary>
    void Enter(Entry entry)
    {
        if (_chance.Next(6) == 0)
            _driver.Server.LostAnswers = 1;
        // The answer may have been lost, so he tries a few times.
        for (int tries = 0; !TryEnter(entry); tries++)
            if (tries == 3)
                throw new InvalidOperationException("it can't be entered");
        Until(static () => Whereabouts.IsInRun, "the way in");
    }

    bool TryEnter(Entry entry)
    {
        Task<bool> entered = ModeTrial.Enter(entry.Mode, entry.Level, entry.Stake);
        Until(() => entered.IsCompleted, "paying");
        // A failed task counts as not entered, so Enter tries again.
        return entered is { IsCompletedSuccessfully: true, Result: true };
    }

    /// <returns>Whether the game was closed.</returns>
    bool Leave(Entry entry)
    {
        GameManager run = _driver.Find<GameManager>();
        _driver.Run(_chance.Next(1, 4));
        // Fallen has no case: it goes straight to GoHome, which lets the hero fall.
        switch (entry.End)
        {
            case End.Won:
                run.GameClear();
                break;
            case End.GivenUp:
                run.GiveUpFromSettingsToKarmaShop();
                break;
            case End.TooSlow:
                // Choose doesn't limit this end to Golden Ghoul, so it is called in other modes
                // too.
                run.HandleGoldenGhoulTimeoutFailure();
                break;
            case End.TooSlowAfterVictory:
                run.GameClear();
                // The timeout comes up to 3 seconds after the victory, and must not cost or add a
                // reward.
                _driver.Run(_chance.NextSingle() * 3);
                run.HandleGoldenGhoulTimeoutFailure();
                break;
            case End.Killed:
                Restart();
                return true;
            case End.KilledAtResult:
                if (CanBeWon(entry.Mode) && _chance.Next(2) == 0)
                    run.GameClear();
                else
                    run.GiveUpFromSettingsToKarmaShop();
                // The game is closed 0 to 12 seconds after the end, so the moment differs from
                // entry to entry.
                _driver.Run(_chance.NextSingle() * 12);
                Restart();
                return true;
            case End.AnotherAccount:
                // His own session is kept before the other account signs in, and set again before
                // the restart, since Judge compares the belongings of one account.
                AuthResult? own = AuthRuntimeContext.Instance.CurrentAuth;
                run.GiveUpFromSettingsToKarmaShop();
                _driver.SignIn("somebody else");
                _driver.Run(2);
                AuthRuntimeContext.Instance.SetSession(own);
                Restart();
                return true;
        }
        GoHome(run);
        return false;
    }

    void GoHome(GameManager run)
    {
        // Ends that leave him in the run also get home this way; if the run is already over,
        // nothing happens here.
        if (run is { CurrentState: GameManager.GameState.InRun, onTransition: false })
            run.ActivePlayer?.ForceKill();
        Until(
            () =>
            {
                // In a raid the others fall as well.
                if (BorderBlockadePartyRuntime.IsActive && !BorderBlockadePartyRuntime.IsSwitching && !run.onTransition)
                    run.ActivePlayer?.ForceKill();
                return IsHome();
            },
            "the way home"
        );
    }

    /// <summary>
    /// Being home isn't enough: the hero must stand on a grid in the lobby with play not paused.
    /// </summary>
    static bool IsHome() =>
        Whereabouts.IsHome
        && GameManager.Instance
            is { CurrentRoom.roomData.roomType: RoomType.Lobby, ActivePlayer.ThisGrid: not null } camp
        && !camp.InGamePlayPauseCheck();

    /// <summary>
    /// A timeout is caught in TryOne, but during the first Start it ends the trial.
    /// </summary>
    void Until(Func<bool> happened, string what) => _driver.StepUntil(happened, LongestSeconds, Step, what);

    /// <summary>Makes one step, and closes whatever waits for an answer.</summary>
    void Step()
    {
        Results.WayOn(_driver)?.Press();
        if (
            _driver.Find<TransitionCanvasManager>().Prompts.networkReconnectRetryButton is
            { Object.IsActive: true, isPressable: true } again
        )
            again.Press();
        // A popup stays open for about 60 steps on average, so the game also runs on behind it.
        if (UIManager.Instance is { IsTransitioning: false, CurrentOpenPopup: { } popup } && _chance.Next(60) == 0)
            popup.Close();
        // The connection comes back after a while.
        if (_driver.Server.IsCut && _chance.Next(2000) == 0)
            _driver.Server.IsCut = false;
        _device.Step();
    }

    /// <summary>Whether an entry still has to be paid or refunded.</summary>
    static bool IsOpen => EventAttemptPendingStore.Current is { useServerEntryRefundV2: true } or { IsOwed: true };

    /// <summary>How many keys and what currencies the server counts.</summary>
    Dictionary<string, int> Own()
    {
        WalletKeyResponse keys = _driver.Ask(BackendClients.Wallet.GetKeysAsync);
        var own = _driver
            .Ask(BackendClients.Wallet.GetBalancesAsync)
            .entries.ToDictionary(entry => entry.currency, entry => (int)entry.amount);
        // Judge looks keys up by the names from GetFirebaseKeyTypeForMode, so these must match
        // them.
        own["goldenKey"] = keys.goldenKey;
        own["dimensionKey"] = keys.dimensionKey;
        own["rootKey"] = keys.rootKey;
        return own;
    }

    /// <summary>The board of blessings that he has prepared in the camp.</summary>
    string Camp()
    {
        // An empty slot counts as 0 and a cursed one as x: three slots may give "12 0 7 .x.".
        BingoManager board = _driver.Find<BingoManager>();
        return string.Join(
                ' ',
                board.GetCurrentBoardState().Cast<BlessInstance?>().Select(one => one?.BaseData.itemID ?? 0)
            )
            + " "
            + string.Concat(board.GetCursedSlots().Select(isCursed => isCursed ? "x" : "."));
    }

    /// <param name="Price">How many keys it cost when he went: some entries are cheaper once a day.</param>
    sealed record Entry(GameModeType Mode, int Level, int Stake, int Price, End End)
    {
        public override string ToString() => $"{Mode} level {Level} ×{Stake}, {End}";
    }

    /// <summary>How he leaves the mode.</summary>
    enum End
    {
        Won,
        Fallen,
        GivenUp,
        TooSlow,
        /// <summary>
        /// Choose offers this and Won only for modes that can be won.
        /// </summary>
        TooSlowAfterVictory,
        Killed,
        KilledAtResult,
        AnotherAccount,
    }
}
