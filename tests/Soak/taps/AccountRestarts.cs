/*
 * Plays game after game in one process against one server, and ends each with a restart for an
 * account change and a quit. Try calls Play once per game; the files, page, account passage and
 * analytics journal pass from game to game through the fields, while each driver is disposed. Play
 * hands back only a weak reference, so that Try can collect garbage, count the games still alive
 * and compare the memory with an earlier measurement.
 */
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Boot;

/// <summary>
/// Each change of the account restarts the game within the same program. Nothing of the game before may stay in memory.
/// </summary>
sealed class AccountRestarts(int restarts)
{
    /// <summary>After so many games everything that is made once and then kept for good has been made.</summary>
    const int Settled = 10;
    const double MostMegabytesMore = 1;

    readonly ForgetfulFiles _disk = new();
    readonly AccountPassage _passage = new();
    readonly Findings _wrong = new();
    OwnServer _server;
    PlayedPage _page;
    AnalyticsJournal? _journal;

    [Trial(
        "--account-restarts",
        "restarts the game after changes of the account, again and again, and checks that nothing is left of "
            + "the games before"
    )]
    public static int Run(int restarts = 12) => new AccountRestarts(restarts).Try();

    int Try()
    {
        using OwnServer server = _server = new();
        _page = new PlayedPage(_server);
        var games = new List<WeakReference>();
        // Stays null with 10 restarts or fewer; then the late value is compared with itself and
        // the memory check passes.
        double? early = null;
        for (int restart = 0; restart < restarts; restart++)
        {
            games.Add(Play(restart == 0 ? StartScene.Boot : StartScene.Title));
            if (restart == Settled)
                early = Megabytes();
        }
        // This must come before the count below, because its collections are what clears the weak
        // references to dead games.
        double late = Megabytes();
        int left = games.Count(static game => game.IsAlive);
        // The last game may still stand on the stack of this method.
        _wrong.Expect(left <= 1, $"{left} games are still in memory");
        _wrong.Expect(
            late - (early ?? late) <= MostMegabytesMore,
            $"{early:0.0} MB became {late:0.0} in {restarts - Settled} games"
        );
        return _wrong.Tell(
            new
            {
                restarts,
                left,
                earlyMegabytes = early,
                lateMegabytes = late,
            }
        );
    }

    WeakReference Play(string scene)
    {
        using GameDriver driver = GameDriver.Start(
            scene,
            files: _disk,
            server: new LastingServer(_server),
            page: _page,
            accounts: _passage,
            journal: _journal
        );
        // Kept for the next game, as a real restart would find it in memory; only the first game
        // starts with null.
        _journal = AnalyticsJournal.Instance;
        driver.StepUntil(
            () =>
            {
                driver.Game.Scenes.Find<TitleTermsPopupController>()?.agreeAllAndStartButton.Press();
                return Whereabouts.IsInCamp && AuthManager.InstanceOrNone is { IsServerSessionReady: true };
            },
            120
        );
        AccountRestartCoordinator.BeginTransition(
            AccountRestartFlow.RestoreExistingAccount,
            AuthRuntimeContext.Uid,
            requiresCloudSnapshot: true
        );
        // The target is the account already signed in, so the whole restart runs while the next
        // game finds the same account.
        AccountRestartCoordinator.SetTargetUid(AuthRuntimeContext.Uid);
        AuthManager.Instance.RestartToTitleAfterAccountChange(null);
        Task closed = driver.Game.Application.Quit();
        driver.StepUntil(() => closed.IsCompleted, 10);
        _wrong.TakeErrors(driver, scene);
        return new(driver.Game);
    }

    static double Megabytes()
    {
        // Finalizers may release further objects, which only a later collection can free, hence
        // several rounds.
        for (int i = 0; i < 3; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        return GC.GetTotalMemory(forceFullCollection: true) / 1e6;
    }
}
