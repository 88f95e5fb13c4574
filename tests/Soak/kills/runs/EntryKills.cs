using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player enters special modes over a bad line, and the power fails between his tap and the first room. At the next
/// start each payment must have been refunded, once.
/// </summary>
sealed class EntryKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const float LongestSecondsToRoom = 3;

    static readonly IReadOnlyList<GameModeType> _modes = [GameModeType.GoldenGhoul, GameModeType.Stardust];

    /// <summary>How often the power failed after the payment and before the first room.</summary>
    int _paid;

    /// <summary>The mode that he entered last, and the keys that he had before.</summary>
    GameModeType _mode;
    string _before = "";

    [Trial("--entry-kills", "enters special modes, cuts the power before the first room, and counts the keys")]
    public static int Run(int kills = 5, int seed = 1) => new EntryKills(kills, seed).Try();

    protected override string Scene => "1.Game";
    protected override object Figures => new { paid = _paid };
    protected override bool IsCompared => Life > 0;

    // Players normally get keys only after some stages.
    protected override void Prepare(Content content) =>
        content.Get<Economy>(Economy.ResourceName).dailyKeysFromStage.Clear();

    protected override void Begin(GameDriver driver)
    {
        const int AllStages = 20,
            Astra = 2 * AstraLevels.ForGift;
        driver.SignIn();
        Task opened = Server.MarkDeveloper(AuthRuntimeContext.Uid),
            settled = EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
        driver.StepUntil(() => opened.IsCompleted && settled.IsCompleted && Whereabouts.IsInCamp, 60);
        ServerAuthorityData known = driver.Find<SaveLoadDataManager>().Server;
        known.highestNormalStageCleared = AllStages;
        known.astraAttackLevel = Astra;
        driver.Find<ShopManager>().ApplyMembershipCache(long.MaxValue, null, long.MaxValue, null);
    }

    protected override void Play(GameDriver driver)
    {
        // The next day has new keys.
        Device.WaitForNoon();
        driver.Ask(_ => driver.Find<UserCurrencyManager>().RefreshKeysFromCloudAsync(showLoading: false));
        _before = Keys(driver);
        _mode = _modes[Chance.Next(_modes.Count)];
        Enter(driver);
        Device.Cut();
    }

    protected override void Compare(GameDriver driver)
    {
        string after = Keys(driver);
        Wrong.Expect(
            after == _before && EventAttemptPendingStore.Current is null,
            $"life {Life}, {_mode}: {_before} became {after}, open={EventAttemptPendingStore.Current?.attemptId}"
        );
        Wrong.TakeErrors(driver, $"life {Life}");
        if (IsLast)
            Wrong.Expect(_paid >= Kills / 5, $"only {_paid} of {Kills} kills came right after a payment");
    }

    /// <summary>
    /// Enters a mode and plays until the power fails. Now and then the player closes the popup meanwhile.
    /// </summary>
    void Enter(GameDriver driver)
    {
        DoubleEntryConfirmPopupUI way = Open(driver, _mode, stake: Chance.Next(3));
        BadLine.Disturb(driver.Server, Chance);
        driver.Click(way.confirmButton);
        bool closesMeanwhile = Chance.Next(4) == 0;
        double latest = driver.Game.Clock.RealTime + Chance.NextDouble() * LongestSecondsToRoom;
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
