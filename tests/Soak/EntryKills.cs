/*
 * Lives two lives of one device per kill: in the first the player notes his keys, confirms the
 * entry into a special mode and is cut off within three seconds; in the second he comes home and
 * his keys are counted again. ComeHome starts both lives and lets abandoned payments be refunded
 * before anything is counted. Findings collects what differs, and the exit code is 0 only when it
 * stays empty.
 */
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Somebody taps his way into special modes over a bad line, and the power goes between the tap and the first room. At
/// the next start each payment must have come back, once.
/// </summary>
sealed class EntryKills(int kills, int seed)
{
    /// <summary>
    /// The upper end of a random time after the tap, so that the cut may fall before, during or
    /// after the payment.
    /// </summary>
    const float LongestSecondsToRoom = 3;

    static readonly IReadOnlyList<GameModeType> _modes = [GameModeType.GoldenGhoul, GameModeType.Stardust];

    /// <summary>
    /// All choices draw from this one sequence, so an added or moved call changes those that
    /// follow.
    /// </summary>
    readonly Random _chance = new(seed);
    /// <summary>
    /// Server and device share this clock, so both reach the next day together.
    /// </summary>
    readonly WallClock _wall = new();
    readonly Findings _wrong = new();
    /// <summary>
    /// Set in Try before the first life, since ComeHome needs it.
    /// </summary>
    OwnServer _server;
    /// <summary>
    /// Only reported, to show how many cuts came after a payment or inside a run; they don't affect
    /// the result.
    /// </summary>
    int _paid,
        _inRun;

    [Trial(
        "--entry-kills",
        "taps its way into special modes, cuts the power before the first room, and counts the keys"
    )]
    public static int Run(int kills = 5, int seed = 1) => new EntryKills(kills, seed).Try();

    int Try()
    {
        Content content = SteadyContent.Read();
        // Players usually get keys only after some stages.
        content.Get<Economy>(Economy.ResourceName).dailyKeysFromStage.Clear();
        using OwnServer server = _server = new(_wall, content);
        var device = new Device(_chance, _wall, _server);
        for (int kill = 0; kill < kills; kill++)
        {
            // The next day has new keys.
            device.WaitForNoon();
            GameModeType mode = _modes[_chance.Next(_modes.Count)];
            // Lives outside both lambdas: the first life writes it and the second compares with
            // it.
            string before = "";
            device.Live("1.Game", _chance.Next(), driver =>
            {
                ComeHome(driver);
                before = Keys(driver);
                Enter(driver, mode);
            });
            device.Live("1.Game", _chance.Next(), driver =>
            {
                ComeHome(driver);
                string after = Keys(driver);
                // Fewer keys mean a payment that was lost, more mean one that came back twice. A
                // cut before the payment must leave them equal as well, and no attempt may stay
                // pending.
                _wrong.Expect(
                    after == before && EventAttemptPendingStore.Current is null,
                    $"kill {kill}, {mode}: {before} became {after}, "
                        + $"open={EventAttemptPendingStore.Current?.attemptId}"
                );
                _wrong.TakeErrors(driver, $"kill {kill}");
            });
        }
        Trials.Tell(
            new
            {
                kills,
                seed,
                paid = _paid,
                inRun = _inRun,
                wrong = _wrong.Count,
            }
        );
        return _wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>Enters a mode, and plays until the power goes. Now and then he closes the popup meanwhile.</summary>
    void Enter(GameDriver driver, GameModeType mode)
    {
        DoubleEntryConfirmPopupUI way = Open(driver, mode, stake: _chance.Next(3));
        // Only now, with the popup open, does the line turn bad, so the trouble meets the entry
        // and not the way there.
        BadLine.Disturb(driver.Server, _chance);
        driver.Click(way.confirmButton);
        bool closesMeanwhile = _chance.Next(4) == 0;
        double latest = driver.Game.Clock.RealTime + _chance.NextDouble() * LongestSecondsToRoom;
        while (driver.Game.Clock.RealTime < latest)
        {
            driver.Step();
            // Closes the popup once at most, after the first step that finds it open.
            if (!closesMeanwhile || !way.IsOpen)
                continue;
            way.Close();
            closesMeanwhile = false;
        }
        if (EventAttemptPendingStore.Current is { serverCharged: true })
            _paid++;
        if (driver.Find<GameManager>().CurrentState == GameManager.GameState.InRun)
            _inRun++;
    }

    void ComeHome(GameDriver driver)
    {
        const int AllStages = 20,
            Astra = 2 * AstraLevels.ForGift;
        driver.SignIn();
        // Both tasks need the game to step on, so they are started together and awaited by
        // stepping. Keys read before the refunds are settled would look lost.
        Task opened = _server.MarkDeveloper(AuthRuntimeContext.Uid),
            settled = EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
        driver.StepUntil(() => opened.IsCompleted && settled.IsCompleted && Whereabouts.IsInCamp, 60);
        driver.Ask(_ => driver.Find<UserCurrencyManager>().RefreshKeysFromCloudAsync(showLoading: false));
        // Written after the keys are refreshed, and again in each life, into the game's own copy
        // of the server's data.
        ServerAuthorityData known = driver.Find<SaveLoadDataManager>().Server;
        known.highestNormalStageCleared = AllStages;
        known.astraAttackLevel = Astra;
        driver.Find<ShopManager>().ApplyMembershipCache(long.MaxValue, null, long.MaxValue, null);
    }

    static string Keys(GameDriver driver)
    {
        // Asks the server rather than the game's own copy, so the comparison rests on what was
        // really charged and refunded.
        WalletKeyResponse keys = driver.Ask(BackendClients.Wallet.GetKeysAsync);
        return $"{keys.goldenKey} {keys.dimensionKey} {keys.rootKey}";
    }

    static DoubleEntryConfirmPopupUI Open(GameDriver driver, GameModeType mode, int stake)
    {
        PopupCanvasManager hub = driver.Find<PopupCanvasManager>();
        hub.CloseTutorialContentsOpenPopup();
        DoubleEntryConfirmPopupUI way = Popups.Get<DoubleEntryConfirmPopupUI>();
        way.Open(mode);
        driver.Run(0.6f);
        // Each tap raises the stake; with 0 it stays as the popup opened.
        for (; stake > 0; stake--)
            driver.Click(way.stake.more);
        return way;
    }
}
