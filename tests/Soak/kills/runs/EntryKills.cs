using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player enters special modes over a bad line, and the power fails between his tap and the first room. At the next
/// start each payment must have been refunded, once.
/// </summary>
sealed class EntryKills(int kills, int seed)
{
    const float LongestSecondsToRoom = 3;

    static readonly IReadOnlyList<GameModeType> _modes = [GameModeType.GoldenGhoul, GameModeType.Stardust];

    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    readonly Findings _wrong = new();
    OwnServer _server;

    /// <summary>How often the power failed after the payment and before the first room.</summary>
    int _paid;

    [Trial("--entry-kills", "enters special modes, cuts the power before the first room, and counts the keys")]
    public static int Run(int kills = 5, int seed = 1) => new EntryKills(kills, seed).Try();

    int Try()
    {
        Content content = SteadyContent.Read();
        // Players normally get keys only after some stages.
        content.Get<Economy>(Economy.ResourceName).dailyKeysFromStage.Clear();
        using OwnServer server = _server = new(_wall, content);
        var device = new Device(_chance, _wall, _server);
        for (int kill = 0; kill < kills; kill++)
        {
            // The next day has new keys.
            device.WaitForNoon();
            GameModeType mode = _modes[_chance.Next(_modes.Count)];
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
                _wrong.Expect(
                    after == before && EventAttemptPendingStore.Current is null,
                    $"kill {kill}, {mode}: {before} became {after}, "
                        + $"open={EventAttemptPendingStore.Current?.attemptId}"
                );
                _wrong.TakeErrors(driver, $"kill {kill}");
            });
        }
        _wrong.Expect(_paid >= kills / 5, $"only {_paid} of {kills} kills came right after a payment");
        return _wrong.Tell(
            new
            {
                kills,
                seed,
                paid = _paid,
            }
        );
    }

    /// <summary>
    /// Enters a mode and plays until the power fails. Now and then the player closes the popup meanwhile.
    /// </summary>
    void Enter(GameDriver driver, GameModeType mode)
    {
        DoubleEntryConfirmPopupUI way = Open(driver, mode, stake: _chance.Next(3));
        BadLine.Disturb(driver.Server, _chance);
        driver.Click(way.confirmButton);
        bool closesMeanwhile = _chance.Next(4) == 0;
        double latest = driver.Game.Clock.RealTime + _chance.NextDouble() * LongestSecondsToRoom;
        while (driver.Game.Clock.RealTime < latest)
        {
            driver.Step();
            if (!closesMeanwhile || !way.IsOpen)
                continue;
            way.Close();
            closesMeanwhile = false;
        }
        if (EventAttemptPendingStore.Current is { serverCharged: true } && !Whereabouts.IsInRun)
            _paid++;
    }

    void ComeHome(GameDriver driver)
    {
        const int AllStages = 20,
            Astra = 2 * AstraLevels.ForGift;
        driver.SignIn();
        Task opened = _server.MarkDeveloper(AuthRuntimeContext.Uid),
            settled = EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
        driver.StepUntil(() => opened.IsCompleted && settled.IsCompleted && Whereabouts.IsInCamp, 60);
        driver.Ask(_ => driver.Find<UserCurrencyManager>().RefreshKeysFromCloudAsync(showLoading: false));
        ServerAuthorityData known = driver.Find<SaveLoadDataManager>().Server;
        known.highestNormalStageCleared = AllStages;
        known.astraAttackLevel = Astra;
        driver.Find<ShopManager>().ApplyMembershipCache(long.MaxValue, null, long.MaxValue, null);
    }

    static string Keys(GameDriver driver)
    {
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
        for (; stake > 0; stake--)
            driver.Click(way.stake.more);
        return way;
    }
}
