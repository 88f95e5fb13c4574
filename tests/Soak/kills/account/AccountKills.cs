using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;

/// <summary>
/// A guest links a login, switches to another account, signs out or asks for his account to be deleted, while one of
/// the calls to the server goes wrong and the power may fail. Whatever happens, the device must end up with one
/// complete account: its key, its save and its purse.
/// </summary>
sealed class AccountKills(int rounds)
{
    const int Gems = 300,
        SpentGems = 3;
    const double LongestChangeSeconds = 60,
        LongestEntrySeconds = 120;

    static readonly IReadOnlyList<(Wish Wish, string[] Calls)> _ways =
    [
        (Wish.Link, ["identityBeginLogin", "identityLinkLogin", "authLinkProvider"]),
        (
            Wish.Restore,
            [
                "identityBeginLogin",
                "identityFindLogin",
                "authGetRestorableAccountSummary",
                "identitySignInLogin",
                "accountStatusGet",
                "gameAuthBootstrapUser",
                "authSwapToExistingUid",
                "opsGetTermsConfig",
                "opsGetMyProfile",
            ]
        ),
        (Wish.Delete, ["accountRequestDeletion"]),
        (Wish.Leave, ["gameAuthBootstrapUser"]),
    ];

    /// <summary>
    /// What may happen to a call. The worst come right after a good line, since a short trial doesn't get further.
    /// </summary>
    static readonly IReadOnlyList<LineState> _tricks =
    [
        LineState.Calm,
        LineState.Cut,
        LineState.Lost,
        LineState.Slow,
        LineState.Twice,
    ];

    readonly Random _chance = new(7);
    readonly WallClock _wall = new();
    readonly Findings _wrong = new();

    /// <summary>
    /// How many gems the server will count for each account, once it has heard of all that was spent.
    /// </summary>
    readonly Dictionary<string, int> _purses = [];
    OwnServer _server;
    PlayedPage _page;

    /// <summary>The account that the other players switch to.</summary>
    string _old;
    int _killed,
        _changed;

    static AuthManager Auth => AuthManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static string? Uid => AuthRuntimeContext.ExistingInstance?.FirebaseUid;

    /// <summary>Whether the player stands in the camp, and the server knows him.</summary>
    static bool IsIn =>
        GameManager.InstanceOrNone
            is { CurrentState: GameManager.GameState.Camp, onTransition: false, ActivePlayer.ThisGrid: not null }
        && Auth.IsServerSessionReady
        && Save.CanSave;

    [Trial(
        "--account-kills",
        "disturbs the connection and cuts the power while a player changes his account, and checks that he "
            + "ends up with a complete one"
    )]
    public static int Run(int rounds = 12) => new AccountKills(rounds).Try();

    int Try()
    {
        using OwnServer server = _server = new(_wall);
        _page = new PlayedPage(_server);
        _old = Join(NewDevice(), "Ann", hasPlayed: false);
        _purses[_old] = Gems;
        for (int round = 0; round < rounds; round++)
            TryOne(round);
        return _wrong.Tell(
            new
            {
                rounds,
                killed = _killed,
                changed = _changed,
            }
        );
    }

    void TryOne(int round)
    {
        Device device = NewDevice();
        (Wish wish, string[] calls) = _ways[round % _ways.Count];
        string call = calls[round / _ways.Count % calls.Length];
        LineState trick = _tricks[round / (_ways.Count * calls.Length) % _tricks.Count];
        string me = Join(device, wish is Wish.Delete or Wish.Leave ? $"guest{round}" : null, hasPlayed: true);
        // A player who is asked to sign in once more uses his own login.
        _page.As(wish == Wish.Restore ? "Ann" : $"guest{round}", isNew: wish == Wish.Link);
        var turn = new Turn(round, wish, call, trick, me);
        bool mayKill = _chance.Next(2) == 0;
        device.Play("dim", 1, driver =>
        {
            ChangeAccount(device, driver, turn, mayKill);
            turn.IsKilled = !device.HasPower;
            if (turn.IsKilled)
                return;
            device.Files.CallsLeft = int.MaxValue;
            Close(driver);
        });
        if (turn.IsKilled)
        {
            _killed++;
            device.Files.Restart(_chance);
        }
        for (int start = 0; start < 2; start++)
            StartAndLook(device, turn, start);
    }

    void StartAndLook(Device device, Turn turn, int start)
    {
        string? scene = StartScene.Choose(device.Files);
        while (scene is not null)
            device.Play(scene, 1, driver =>
            {
                Enter(device, driver, scene);
                // An answer on the title screen may restart the game.
                scene = driver.Game.Application.RestartScene;
                if (scene is null)
                    LookAround(device, driver, turn, start);
                Close(driver);
            });
    }

    void ChangeAccount(Device device, GameDriver driver, Turn turn, bool mayKill)
    {
        Save.InitializeFromLocal();
        driver.SignIn();
        driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        // These gems are spent only on the device: the server hasn't heard of them when he changes the account.
        for (int gem = 0; gem < SpentGems; gem++)
            UserCurrencyManager.Instance.TryModifyCurrencyLocalFirst("StarGem", -1, "soak", $"{turn.Uid}:{gem}");
        _purses[turn.Uid] = Gems - SpentGems;
        driver.Server.Troubled = [turn.Call];
        driver.Server.LostRequests = turn.Trick == LineState.Cut ? 1000 : 0;
        driver.Server.LostAnswers = turn.Trick == LineState.Lost ? 1 : 0;
        driver.Server.DelaySeconds = turn.Trick == LineState.Slow ? 20 : 0;
        driver.Server.IsDouble = turn.Trick == LineState.Twice;
        Task change = Change(turn.Wish, turn.Uid);
        if (mayKill)
            device.CutAt(_chance.Next(1, 40));
        double latest = driver.Game.Clock.RealTime + LongestChangeSeconds;
        while (
            (!change.IsCompleted || AuthService.HasPendingCredentialCommit)
            && device.HasPower
            && driver.Game.Application.RestartScene is null
            && driver.Game.Clock.RealTime < latest
        )
            Step(device, driver);
    }

    void Enter(Device device, GameDriver driver, string scene)
    {
        if (scene == GameSceneBootstrapper.Scene)
            BackgroundSignIn.SignInAsync().Watch("signing in");
        double latest = driver.Game.Clock.RealTime + LongestEntrySeconds;
        while (!IsIn && driver.Game.Application.RestartScene is null && driver.Game.Clock.RealTime < latest)
            Step(device, driver);
    }

    /// <summary>Checks which account is signed in now, with which save and which purse.</summary>
    void LookAround(Device device, GameDriver driver, Turn turn, int start)
    {
        string[] meant = turn.Wish switch
        {
            Wish.Link => [turn.Uid],
            Wish.Restore => [turn.Uid, _old],
            _ => [turn.Uid, Uid ?? ""],
        };
        bool isMine = Uid == turn.Uid,
            isWhole =
                IsIn
                && meant.Contains(Uid)
                && Save.LocalOwnerUid == Uid
                && Save.Local.campBonfireInteractCompleted == isMine
                && (turn.Before ?? Uid) == Uid
                // After a power cut the queue of the old account may still be there, as its save is.
                && (turn.IsKilled || DurableOutboundQueue.SnapshotForUid(isMine ? _old : turn.Uid).Count == 0);
        _wrong.Expect(
            isWhole,
            $"{turn}, start {start}: {Uid} plays in "
                + $"{driver.Game.Scenes.ActiveName}; {turn.Uid} was here, the save is of "
                + $"\"{Save.LocalOwnerUid}\" "
                + $"and {(Save.Local.campBonfireInteractCompleted ? "played" : "empty")}"
        );
        if (isWhole && start == 1)
            ComparePurses(device, driver, turn);
        turn.Before = Uid;
        if (start == 1 && !isMine)
            _changed++;
    }

    void ComparePurses(Device device, GameDriver driver, Turn turn)
    {
        double latest = driver.Game.Clock.RealTime + LongestChangeSeconds;
        while (!ServerView.KnowsAll && driver.Game.Clock.RealTime < latest)
            Step(device, driver);
        driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        int told = device.Balance("StarGem");
        int expected = _purses.GetValueOrDefault(Uid, Gems);
        // What hadn't reached the disk before the power cut was neither spent nor reported.
        int most = turn.IsKilled ? Gems : expected;
        _wrong.Expect(
            Save.Server.starGem == told && told >= expected && told <= most,
            $"{turn}: {Uid} reads "
                + $"{Save.Server.starGem} gems, the server counts {told}, and it should be {expected}"
        );
    }

    string Join(Device device, string? login, bool hasPlayed)
    {
        string uid = "";
        // The server limits how fast logins are made.
        _wall.Begin += TimeSpan.FromHours(1);
        device.Play("dim", 1, driver =>
        {
            Save.InitializeFromLocal();
            driver.SignIn();
            uid = Uid;
            driver.AgreeToTerms();
            Save.Local.campBonfireInteractCompleted = hasPlayed;
            if (login is not null)
            {
                _page.As(login, isNew: true);
                if (driver.Ask(_ => Auth.LinkAsync(AuthProviderType.Google)).Outcome != LinkOutcome.Success)
                    throw new InvalidOperationException($"{login} could not be linked.");
                AccountRestartCoordinator.Complete("trial");
            }
            Save.SaveGame();
            driver.FinishSaving();
        });
        return uid;
    }

    Device NewDevice() => new(_chance, _wall, _server) { Page = _page };

    static void Step(Device device, GameDriver driver)
    {
        driver.Game.Scenes.Find<TitleTermsPopupController>()?.agreeAllAndStartButton.Press();
        // After signing out he goes on as a guest. If the device still knows his account, he comes back to that.
        if (driver.Game.Scenes.Find<GuestQuestion>() is { } question)
            (StartScene.AsksWho && !Auth.CanReauthenticateKnownAccount ? question.second : question.first).Press();
        device.Step();
    }

    /// <summary>Does what the account pages do for that wish.</summary>
    static async Task Change(Wish wish, string me)
    {
        switch (wish)
        {
            case Wish.Link:
                if ((await Auth.LinkAsync(AuthProviderType.Google)).Outcome == LinkOutcome.Success)
                    Auth.RestartToTitleAfterAccountChange(null);
                break;
            case Wish.Restore:
                RestoreExistingAccountOutcome outcome = await Auth.RestoreExistingAccountAsync(
                    AuthProviderType.Google,
                    me
                );
                if (outcome == RestoreExistingAccountOutcome.Success)
                    Auth.RestartToTitleAfterAccountChange(me);
                if (outcome == RestoreExistingAccountOutcome.PendingDeletion)
                    Auth.RestartToTitleKeepingSession("trial");
                break;
            case Wish.Delete:
                await Auth.RequestDeletionAsync();
                break;
            default:
                await Auth.SignOutAndReloadAsync();
                break;
        }
    }

    static void Close(GameDriver driver)
    {
        Task closed = driver.Game.Application.Quit();
        driver.StepUntil(() => closed.IsCompleted, 10);
    }

    /// <summary>One change of an account, and what goes wrong meanwhile.</summary>
    sealed record Turn(int Round, Wish Wish, string Call, LineState Trick, string Uid)
    {
        public bool IsKilled { get; set; }

        /// <summary>The account that was signed in at the last start.</summary>
        public string? Before { get; set; }

        public override string ToString() => $"round {Round}: {Wish}, {Trick} {Call}, killed {IsKilled}";
    }

    /// <summary>What the player wants to do with his account.</summary>
    enum Wish
    {
        Link,
        Restore,
        Delete,
        Leave,
    }
}
