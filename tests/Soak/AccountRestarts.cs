/*
 * Plays the game repeatedly in one process, changes the account at the end of each round and
 * counts how many games survive garbage collection. Try keeps one server and page for all rounds,
 * and Play runs a single game over them with the same disk and passage. The trial passes if at
 * most one game is still alive; the memory figures are only reported.
 */
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Boot;

/// <summary>
/// Each change of the account begins the game anew in the same program, and of the game before nothing may be left.
/// </summary>
sealed class AccountRestarts(int restarts)
{
    readonly ForgetfulFiles _disk = new();
    readonly AccountPassage _passage = new();
    OwnServer _server;
    PlayedPage _page;
    AnalyticsJournal? _journal;

    [Trial(
        "--account-restarts",
        "begins the game anew after a change of the account, again and again, and counts what is left of the games "
            + "before"
    )]
    public static int Run(int restarts = 12) => new AccountRestarts(restarts).Try();

    int Try()
    {
        // So many games later all that is kept for good has been made.
        const int Settled = 10;
        using OwnServer server = _server = new();
        _page = new PlayedPage(_server);
        var games = new List<WeakReference>();
        long? early = null;
        for (int restart = 0; restart < restarts; restart++)
        {
            games.Add(Play(restart == 0 ? StartScene.Boot : StartScene.Title));
            // This is the eleventh game, as counting starts at 0. With ten restarts or fewer,
            // early stays null.
            if (restart == Settled)
                early = Memory();
        }
        long late = Memory();
        int left = games.Count(static game => game.IsAlive);
        Trials.Tell(
            new
            {
                restarts,
                left,
                earlyMegabytes = early / 1e6,
                lateMegabytes = late / 1e6,
            }
        );
        // The last game may still stand on the stack of this method.
        return left <= 1 ? 0 : 1;
    }

    /// <summary>
    /// Hands out only a weak reference, so the list in Try can't keep a game alive itself.
    /// </summary>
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
        // The first game starts with no journal; each later one is handed the journal of the game
        // before.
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
        AccountRestartCoordinator.SetTargetUid(AuthRuntimeContext.Uid);
        AuthManager.Instance.RestartToTitleAfterAccountChange(null);
        Task closed = driver.Game.Application.Quit();
        driver.StepUntil(() => closed.IsCompleted, 10);
        driver.Log.Errors.Clear();
        return new(driver.Game);
    }

    static long Memory()
    {
        // Objects with finalizers are freed only by a collection after their finalizer has run, so
        // one pass wouldn't be enough.
        for (int i = 0; i < 3; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        return GC.GetTotalMemory(forceFullCollection: true);
    }
}
