using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>On the real server, which outlives the games.</summary>
public sealed class SignInTests : IDisposable
{
    readonly ForgetfulFiles _disk = new();
    readonly WallClock _wall = new(WallClock.SomeDay);
    readonly OwnServer _server;

    public SignInTests() => _server = new(_wall);

    static AuthManager Auth => AuthManager.Instance;
    static string? Uid => AuthRuntimeContext.Instance.FirebaseUid;

    public void Dispose() => _server.Dispose();

    [Fact]
    public void Who_plays_for_the_first_time_is_new_once_and_owns_what_he_has_played()
    {
        var told = new List<string>();
        string? uid;
        using (GameDriver driver = Start())
        {
            Auth.OnSignInSucceeded += (_, _) => told.Add("in");
            Assert.True(Auth.IsDeferredGuestEntryEligibleFast());
            Assert.Equal(AutoSignInResult.DeferredGuestEntry, driver.Ask(_ => Auth.TryAutoSignInAsync()));
            Assert.False(Auth.IsServerSessionReady);
            // Whoever waits for him waits for the same attempt.
            Assert.Same(Auth.TryEnsureGuestSessionAsync(), Auth.TryEnsureGuestSessionAsync());
            Assert.True(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
            uid = Uid;
            Assert.Equal(
                (true, true, false, uid),
                (
                    Auth.IsServerSessionReady,
                    AuthRuntimeContext.Instance.CurrentAuth.IsFirebaseUserNew,
                    Auth.IsDeferredGuestEntryEligibleFast(),
                    Save(driver).LocalOwnerUid
                )
            );
            Assert.Empty(told);
            driver.FinishSaving();
        }
        for (int start = 0; start < 2; start++)
            using (GameDriver driver = Start())
            {
                Auth.OnSignInSucceeded += (payload, isAuto) =>
                    told.Add($"{payload.IsNew} {payload.Record.firebase_uid == uid} {isAuto}");
                Assert.Same(Auth.TryAutoSignInAsync(), Auth.TryAutoSignInAsync());
                Assert.Equal(uid, Uid);
                Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
            }
        Assert.Equal(["False True True", "False True True"], told);
    }

    /// <summary>Without an owner, a later sign-in would put the server's save in its place.</summary>
    [Fact]
    public void A_save_of_earlier_versions_outlives_a_week_without_a_line()
    {
        string? uid = Join();
        // As it was: no owner, nobody remembered, no time.
        _disk.Delete("settings.json");
        string keys = Text("identity.json");
        Put(
            "identity.json",
            $$"""{"keys":[{"server":"{{BackendEndpoints.BuiltIn}}","secret":"{{keys.Split("\"secret\":\"")[1][..64]}}","uid":"{{uid}}"}]}"""
        );
        Put("gameSave.json", Text("gameSave.json").Replace(uid, ""));
        for (int start = 1; start <= 4; start++)
        {
            using GameDriver driver = Start("1.Game", _wall);
            bool isLast = start == 4;
            driver.Server.IsCut = !isLast;
            GuestEntry.Recognise();
            Assert.Equal(uid, Uid);
            Task entry = GuestEntry.SignInAsync();
            driver.StepUntil(() => Save(driver).LocalOwnerUid == uid && Save(driver).CanSave, 10);
            Assert.False(AuthRuntimeContext.Instance.CurrentAuth.IsFirebaseUserNew);
            if (isLast)
            {
                driver.StepUntil(() => entry.IsCompleted && DurableOutboundQueue.SnapshotForUid(uid).Count == 0, 120);
                Assert.Equal(
                    (uid, 3),
                    (Uid, driver.Server.Calls.Count(call => call.Function == "gameWalletMutateCurrency"))
                );
                break;
            }
            DurableOutboundQueue.Enqueue(
                new()
                {
                    uid = uid,
                    type = QueueItemType.WalletMutateCurrency,
                    idempotencyKey = $"{start}",
                    payloadJson = """{"currency":"StarGem","delta":1,"reason":"found"}""",
                }
            );
            _wall.Now += TimeSpan.FromDays(2.5);
            driver.FinishSaving();
        }
    }

    [Fact]
    public void A_sign_in_that_takes_too_long_goes_on_and_nobody_else_begins_one()
    {
        using GameDriver driver = Start();
        driver.Server.DelaySeconds = 8;
        Task<bool> first = Auth.TryEnsureGuestSessionAsync();
        driver.StepUntil(() => first.IsCompleted, 6.1f);
        Assert.Equal(
            (false, true, null),
            (
                driver.Ask(_ => first),
                AuthService.HasPendingCredentialCommit,
                AuthService.PeekCompletedCredentialCommit()
            )
        );
        Assert.Throws<AuthCommitPendingException>(() =>
            driver.Ask(_ => Auth.Service.SignInAsync(AuthProviderType.Guest, null))
        );
        Assert.False(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        driver.Server.DelaySeconds = 0;
        driver.StepUntil(() => !AuthService.HasPendingCredentialCommit, 3);
        // The next try finds him, and what he has played meanwhile is his.
        Assert.True(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        Assert.Equal(Uid, Save(driver).LocalOwnerUid);
        Assert.Single(Text("identity.json").Split("secret").Skip(1));
    }

    [Fact]
    public void A_line_that_hangs_keeps_nobody_out_for_longer_than_its_limit()
    {
        using GameDriver driver = Start();
        driver.Server.DelaySeconds = 1000;
        Task entry = GuestEntry.SignInAsync();
        driver.Run(14);
        driver.Server.DelaySeconds = 0;
        driver.StepUntil(() => entry.IsCompleted, 20);
        Assert.True(Auth.IsServerSessionReady);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_begins_on_a_full_disk_keeps_his_account_once_there_is_room(bool isClosed)
    {
        string? uid;
        using (GameDriver driver = Start())
        {
            _disk.Writes = static () => throw new IOException("The disk is full.");
            Assert.True(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
            uid = Uid;
            driver.Run(1);
            _disk.Writes = null;
            if (isClosed)
            {
                Task ends = driver.Game.Application.Quit();
                driver.StepUntil(() => ends.IsCompleted, 5);
            }
            else
                driver.StepUntil(() => _disk.Has("identity.json") && _disk.Has("gameSave.json"), 6);
            driver.Log.Errors.Clear();
        }
        Assert.Contains($"\"{uid}\"", Text("gameSave.json"));
        using GameDriver next = Start();
        Assert.Equal((true, uid), (uid is not null, IdentityService.LiveUid));
    }

    [Fact]
    public void While_his_key_cant_be_read_nobody_takes_his_place()
    {
        string? uid = Join();
        _disk.Delete("identity.json.previous");
        _disk.Unreadable = "identity.json";
        using GameDriver driver = Start();
        Assert.False(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        Assert.Null(Uid);
        _disk.Unreadable = null;
        driver.SignIn();
        Assert.Equal(uid, Uid);
        driver.Log.Errors.Clear();
    }

    [Theory]
    [InlineData("half a fi")]
    [InlineData("{}")]
    [InlineData(null)]
    public void A_guest_whose_login_is_lost_gets_his_own_back_or_none(string? left)
    {
        bool isKept = left is not null;
        string? uid = Join();
        if (left is not null)
            Put("identity.json", left);
        else
            foreach (string file in _disk.Names().Where(name => name.StartsWith("identity")).ToArray())
                _disk.Delete(file);
        using GameDriver driver = Start();
        Assert.Equal(isKept ? uid : null, IdentityService.LiveUid);
        Assert.Equal(
            isKept ? AutoSignInResult.Success : AutoSignInResult.Failed,
            driver.Ask(_ => Auth.TryAutoSignInAsync())
        );
        Assert.Equal(isKept ? uid : null, Uid);
        Assert.Equal(isKept, driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        Assert.Equal(isKept, _disk.Has("identity.json.previous"));
    }

    [Fact]
    public void Who_signs_out_is_gone_after_a_restart_too_and_his_key_stays()
    {
        string? uid = Join(),
            other;
        using (GameDriver driver = Start())
        {
            driver.SignIn();
            Auth.SignOut();
            Assert.Equal((null, true), (Uid, Auth.IsDeferredGuestEntryEligibleFast()));
        }
        using (GameDriver driver = Start())
        {
            int account = AccountScopedCacheCoordinator.CurrentGeneration;
            driver.SignIn();
            other = Uid;
            Assert.NotEqual(uid, other);
            // That of the first one waits for him.
            Assert.Equal(
                (other, account),
                (Save(driver).LocalOwnerUid, AccountScopedCacheCoordinator.CurrentGeneration)
            );
            Assert.Equal(
                (other, uid),
                (
                    Auth.PlayerData.CachedFirebaseUid,
                    driver.Ask(ct => Game.Of<IdentityService>().SignInAgainAsync(uid, ct)).UserId
                )
            );
            Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
            // Only now somebody else plays than before.
            Assert.Equal(
                (uid, other, account + 1),
                (Uid, Auth.PlayerData.CachedPreviousFirebaseUid, AccountScopedCacheCoordinator.CurrentGeneration)
            );
        }
    }

    [Fact]
    public void Nobody_gets_in_whom_the_identity_service_does_not_know_any_more()
    {
        Join();
        using GameDriver driver = Start();
        var told = new List<string>();
        Auth.OnSignInFailed += (failure, _) => told.Add(failure);
        AuthResult he = driver.Ask(_ => Auth.Service.TryRestoreCurrentFirebaseUserAsync());
        Assert.Equal(
            AutoSignInResult.Failed,
            Enter(new() { FirebaseUser = new("another", static _ => Task.FromResult<string?>(null)) })
        );
        Assert.Null(Uid);
        // He signs out while the server is asked, and the line is dead.
        driver.Server.IsCut = true;
        Task<AutoSignInResult> entry = Auth.Finalization.Run(he, isAuto: true);
        Game.Of<IdentityService>().SignOut();
        Assert.Equal(AutoSignInResult.Failed, driver.Ask(_ => entry));
        Assert.Equal(
            ["broken auth state (current user mismatch)", "broken auth state (current user unverified before retry)"],
            told
        );

        AutoSignInResult Enter(AuthResult who) => driver.Ask(_ => Auth.Finalization.Run(who, isAuto: true));
    }

    [Fact]
    public void Each_server_has_its_own_guest()
    {
        string? uid = Join();
        using GameDriver driver = Start();
        BackendEndpoints.SetRuntimeOverride("http://localhost");
        Assert.True(Auth.IsDeferredGuestEntryEligibleFast());
        driver.SignIn();
        Assert.NotEqual(uid, Uid);
        BackendEndpoints.SetRuntimeOverride(null);
        driver.SignIn();
        Assert.Equal(uid, Uid);
    }

    [Fact]
    public void Marks_of_an_earlier_start_decide_who_signs_in()
    {
        Join();
        using GameDriver driver = Start();
        AuthManager.SetSkipAutoSignInOnceFlag();
        Assert.Equal(AutoSignInResult.Skipped, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Game.Of<KeyValueStore>().SetInt("auth_manual_reauth_required", 2);
        Assert.False(AuthManager.IsManualReauthRequired());
        Game.Of<KeyValueStore>().SetInt("auth_manual_reauth_required", 1);
        // The same player as ever needn't prove it again.
        Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.False(AuthManager.IsManualReauthRequired());
        Game.Of<KeyValueStore>().SetInt("auth_manual_reauth_required", 1);
        Game.Of<IdentityService>().SignOut();
        Assert.Equal(AutoSignInResult.ManualReauthRequired, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.True(AuthManager.TryBeginAccountChange());
        Assert.False(AuthManager.TryBeginAccountChange());
        AuthManager.EndAccountChange();
        Assert.True(AuthManager.TryBeginAccountChange());
    }

    [Fact]
    public void Whether_he_may_play_is_asked_at_each_start_and_after_each_break()
    {
        string? uid = Join();
        using GameDriver driver = Start();
        Set(AccountStatusValues.Banned);
        Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.Equal(
            (AccountStatusValues.Banned, true),
            (AuthRuntimeContext.Instance.AccountStatus, AuthRuntimeContext.Instance.BannedAt is { Length: > 0 })
        );
        Assert.Throws<BackendApiException>(() => driver.Ask(BackendClients.Wallet.GetBalancesAsync));
        Set(AccountStatusValues.Normal);
        driver.Server.IsCut = true;
        AskAgain();
        Assert.Equal(AccountStatusValues.Banned, AuthRuntimeContext.Instance.AccountStatus);
        driver.Server.IsCut = false;
        AskAgain();
        Assert.Equal(
            (AccountStatusValues.Normal, ""),
            (AuthRuntimeContext.Instance.AccountStatus, AuthRuntimeContext.Instance.BannedAt)
        );

        void Set(string status) => driver.Ask(_ => _server.SetStatus(uid, status));
        void AskAgain() => driver.Ask(_ => Auth.ReverifyAccountStatusOnResumeAsync());
    }

    [Theory]
    [InlineData(409, "ALREADY_EXISTS", AutoSignInResult.Success)]
    [InlineData(429, "BUSY", AutoSignInResult.Success)]
    [InlineData(401, "UNAUTHENTICATED", AutoSignInResult.RetryableFailure)]
    [InlineData(400, "PERMISSION_DENIED", AutoSignInResult.RetryableFailure)]
    [InlineData(500, "INTERNAL", AutoSignInResult.RetryableFailure)]
    [InlineData(0, "", AutoSignInResult.RetryableFailure)]
    public void A_refusal_keeps_out_only_whom_the_server_does_not_believe(
        int status,
        string code,
        AutoSignInResult expected
    )
    {
        Join();
        var server = new ScriptedServer();
        using GameDriver driver = GameDriver.Start("dim", files: _disk, server: server);
        string? failure = null;
        Auth.OnSignInFailed += (told, _) => failure = told;
        server.Answer(Proof());
        for (int i = 0; i < 6 && status > 0; i++)
            server.Answer(
                status == 401 && i == 2 ? Proof() : $$"""{"ok":false,"error":{"code":"{{code}}","message":"No."} }""",
                status
            );
        Assert.Equal(expected, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.Equal(expected == AutoSignInResult.Success ? null : "NETWORK_REQUIRED_BEFORE_TERMS", failure);

        string Proof() =>
            $$"""{"ok":true,"data":{"uid":"{{Game.Of<IdentityService>().CurrentUser.UserId}}","idToken":"t","expiresInSeconds":3600} }""";
    }

    [Fact]
    public void A_save_from_the_server_and_a_last_condition_may_keep_him_out()
    {
        Join();
        using GameDriver driver = Start();
        var cloud = new Cloud();
        driver.Game.Add<ICloudSave>(cloud);
        var told = new List<string>();
        Auth.OnSignInFailed += (failure, _) => told.Add(failure);
        Assert.Equal(AutoSignInResult.Failed, Enter(needsSave: true));
        cloud.Last = new() { forceCloudPull = true };
        Assert.Equal(AutoSignInResult.Failed, Enter());
        Assert.Equal(["restore cloud snapshot not applied"], told);
        cloud.Last.appliedFullSnapshot = true;
        Assert.Equal(AutoSignInResult.Success, Enter(needsSave: true));
        Assert.Equal(AutoSignInResult.Failed, Enter(condition: static () => Task.FromResult(false)));
        Assert.Equal(
            AutoSignInResult.Failed,
            Enter(condition: static () => throw new InvalidOperationException("No."))
        );
        // Whoever closes his page says no more than that.
        Assert.Throws<AuthCanceledException>(() =>
            Enter(condition: null, cloudThrows: new AuthCanceledException("Closed."))
        );
        Assert.False(Auth.IsServerSessionReady);

        AutoSignInResult Enter(
            bool needsSave = false,
            Func<Task<bool>>? condition = null,
            Exception? cloudThrows = null
        )
        {
            cloud.Throws = cloudThrows;
            return driver.Ask(async _ =>
                await Auth.Finalization.Run(
                    (await Auth.Service.TryRestoreCurrentFirebaseUserAsync()),
                    isAuto: false,
                    needsSaveOfServer: needsSave,
                    beforeSuccess: condition
                )
            );
        }
    }

    [Fact]
    public void A_proof_that_comes_late_counts_for_nobody_else()
    {
        Join();
        using GameDriver driver = Start();
        driver.SignIn();
        AuthResult he = AuthRuntimeContext.Instance.CurrentAuth;
        Assert.True(WarmUp(forceRefresh: true));
        string proof = he.FirebaseIdToken;
        Assert.NotEqual("", proof);
        driver.Run(2);
        driver.Server.DelaySeconds = 3;
        Assert.False(WarmUp(forceRefresh: true));
        Assert.True(WarmUp(forceRefresh: false));
        Auth.SignOut();
        driver.Run(4);
        Assert.False(WarmUp(forceRefresh: true));
        Assert.Equal(
            (proof, null, null),
            (he.FirebaseIdToken, Uid, driver.Ask(_ => Auth.Service.TryGetCurrentIdTokenAsync(5)))
        );

        bool WarmUp(bool forceRefresh) =>
            driver.Ask(_ => Auth.Service.WarmUpCurrentIdTokenAsync(forceRefresh, 1, "test"));
    }

    [Fact]
    public void Nobody_acts_with_the_proof_of_who_played_before_him()
    {
        using GameDriver driver = Start();
        driver.SignIn();
        IdentityUser before = AuthRuntimeContext.Instance.CurrentAuth.FirebaseUser;
        Auth.SignOut();
        driver.SignIn();
        Assert.StartsWith(before.UserId, driver.Ask(_ => before.TokenAsync(forceRefresh: true)));
        Assert.StartsWith(Uid, driver.Ask(_ => Auth.Service.TryGetCurrentIdTokenAsync(5)));
    }

    [Fact]
    public void A_proof_that_ends_at_once_is_not_fetched_without_end()
    {
        Join();
        var server = new ScriptedServer();
        using GameDriver driver = GameDriver.Start("dim", files: _disk, server: server);
        string? uid = driver.Ask(_ => Auth.Service.TryRestoreCurrentFirebaseUserAsync())?.FirebaseUser?.UserId;
        for (int i = 0; i < 9; i++)
            server.Answer($$"""{"ok":true,"data":{"uid":"{{uid}}","idToken":"t","expiresInSeconds":0} }""");
        Assert.True(driver.Ask(_ => Auth.Service.WarmUpCurrentIdTokenAsync(forceRefresh: true, 5, "test")));
        driver.Run(1);
        Assert.Single(server.Requests);
    }

    [Fact]
    public void Whatever_goes_wrong_he_can_try_again()
    {
        Join();
        using GameDriver driver = Start();
        var mayPress = new List<bool>();
        Auth.OnInteractableChanged += mayPress.Add;
        var line = new TornLine { IsTorn = true };
        FirebaseHttpClient.SetInstanceForTests(line);
        driver.Game.Add<ICloudSave>(new Cloud { Throws = new AuthCanceledException("Closed.") });
        Assert.Equal(AutoSignInResult.RetryableFailure, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        line.IsTorn = false;
        Assert.Throws<AuthCanceledException>(() => driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.Equal([false, true, false, true], mayPress);
    }

    [Fact]
    public void From_the_title_he_comes_into_his_camp()
    {
        using GameDriver driver = Start();
        Auth.GoToGameSceneWithTransition();
        GameManager game = driver.Find<GameManager>();
        driver.StepUntil(
            () =>
                game
                    is {
                        CurrentState: GameManager.GameState.Camp,
                        onTransition: false,
                        ActivePlayer.ThisGrid: not null
                    },
            10
        );
    }

    static SaveLoadDataManager Save(GameDriver driver) => driver.Find<SaveLoadDataManager>();

    GameDriver Start(string scene = "dim", WallClock? wall = null)
    {
        GameDriver driver = GameDriver.Start(scene, files: _disk, server: new LastingServer(_server), wallClock: wall);
        wall?.Game = driver.Game;
        return driver;
    }

    /// <summary>Somebody has played here.</summary>
    string? Join()
    {
        using GameDriver driver = Start();
        driver.SignIn();
        driver.FinishSaving();
        return Uid;
    }

    string Text(string file) => Encoding.UTF8.GetString(_disk.Read(file));

    void Put(string file, string text) => _disk.Write(file, Encoding.UTF8.GetBytes(text));

    sealed class TornLine()
        : FirebaseHttpClient(new FirebaseAuthIdTokenProvider(), new OutGameAppCheckTokenProvider(), 15)
    {
        public bool IsTorn { get; set; }

        protected override Task<(long Status, string Text)> SendOnceAsync(
            string url,
            string httpMethod,
            string? jsonBody,
            string idToken,
            string? appCheckToken,
            CancellationToken ct
        ) =>
            IsTorn
                ? throw new InvalidOperationException("Torn.")
                : base.SendOnceAsync(url, httpMethod, jsonBody, idToken, appCheckToken, ct);
    }

    sealed class Cloud : ICloudSave
    {
        public PullAtBootResult? Last { get; set; }
        public Exception? Throws { get; set; }

        public Task PullAtBootAsync(string currentFirebaseUid, bool isNewAccount, bool preferCloudEvenIfNoRun) =>
            Throws is { } problem ? Task.FromException(problem) : Task.CompletedTask;

        public PullAtBootResult? BuildLastPullResult() => Last;
    }
}
