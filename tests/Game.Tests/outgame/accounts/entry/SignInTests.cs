/*
 * Checks the ways into the game: a new guest, the automatic sign-in at a later start, sign-out and
 * return, and what happens when the server is slow, cut off or refuses. Most tests first call
 * Join, which leaves an account on the shared disk, and then start a game that finds it there.
 * They go in through AuthManager, or straight through Auth.Finalization.Run for the last steps
 * alone, and then compare the outcome with the raised events and the shared AuthRuntimeContext.
 * Task-returning calls make progress while the driver steps the game.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class SignInTests : SigningIn
{
    [Fact]
    public void A_new_player_gets_an_account_that_owns_what_he_has_played()
    {
        using GameDriver driver = Start();
        // A guest session that is made quietly must not raise OnSignInSucceeded, unlike the
        // automatic sign-in of a known guest.
        bool isAnnounced = false;
        Auth.OnSignInSucceeded += (_, _) => isAnnounced = true;
        Assert.True(Auth.IsDeferredGuestEntryEligibleFast());
        // With no account on the disk the automatic sign-in creates none. It reports
        // DeferredGuestEntry and leaves the session unready until TryEnsureGuestSessionAsync is
        // called.
        Assert.Equal(AutoSignInResult.DeferredGuestEntry, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.False(Auth.IsServerSessionReady);
        // Two who ask for it wait for the same attempt.
        Assert.Same(Auth.TryEnsureGuestSessionAsync(), Auth.TryEnsureGuestSessionAsync());
        Assert.True(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        Assert.True(Auth.IsServerSessionReady);
        Assert.True(AuthRuntimeContext.Instance.CurrentAuth.IsFirebaseUserNew);
        Assert.False(Auth.IsDeferredGuestEntryEligibleFast());
        Assert.Equal(Uid, Save(driver).LocalOwnerUid);
        Assert.False(isAnnounced);
    }

    [Fact]
    public void From_the_second_start_on_a_guest_signs_in_by_himself_and_is_not_new()
    {
        string? uid = Join();
        // The second pass shows that an automatic sign-in leaves the disk in a state from which
        // the next start works just as well.
        for (int start = 0; start < 2; start++)
        {
            using GameDriver driver = Start();
            var told = new List<(bool IsNew, string Uid, bool IsAutomatic)>();
            Auth.OnSignInSucceeded += (payload, isAutomatic) =>
                told.Add((payload.IsNew, payload.Record.firebase_uid, isAutomatic));
            // Both calls return one and the same task. The later call in Ask must not cause a
            // second announcement either, as told may hold just one entry.
            Assert.Same(Auth.TryAutoSignInAsync(), Auth.TryAutoSignInAsync());
            Assert.Equal(uid, Uid);
            Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
            Assert.Equal((IsNew: false, uid, IsAutomatic: true), Assert.Single(told));
        }
    }

    [Fact]
    public void A_screen_that_fails_keeps_nobody_out_and_no_other_screen_from_hearing()
    {
        Join();
        using GameDriver driver = Start();
        bool isTold = false;
        // The failing handler is added first on purpose: the second one hears of the sign-in only
        // if the exception is caught for each handler separately.
        Auth.OnSignInSucceeded += (_, _) => throw new InvalidOperationException("a broken screen");
        Auth.OnSignInSucceeded += (_, _) => isTold = true;
        Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.True(isTold && Auth.IsServerSessionReady);
        // The exception is not swallowed silently; it ends up as one entry in the error log.
        Assert.Contains("a broken screen", Assert.Single(driver.Log.Errors));
        driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_sign_in_that_takes_too_long_goes_on_and_nobody_else_begins_one()
    {
        using GameDriver driver = Start();
        // Eight seconds are longer than the attempt waits: it must give up within the 6.1 seconds
        // stepped below and return false, while its request is still under way.
        driver.Server.DelaySeconds = 8;
        Task<bool> first = Auth.TryEnsureGuestSessionAsync();
        driver.StepUntil(() => first.IsCompleted, 6.1f);
        Assert.False(driver.Ask(_ => first));
        // The unfinished commit blocks others. A direct sign-in throws, and
        // TryEnsureGuestSessionAsync returns false, so no second account can come into being
        // beside the first.
        Assert.True(AuthService.HasPendingCredentialCommit);
        Assert.Null(AuthService.PeekCompletedCredentialCommit());
        Assert.Throws<AuthCommitPendingException>(() =>
            driver.Ask(_ => Auth.Service.SignInAsync(AuthProviderType.Guest, null))
        );
        Assert.False(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        driver.Server.DelaySeconds = 0;
        // The late answer still comes, about 8 seconds after the start, and ends the pending
        // commit. Until then a new attempt would be refused.
        driver.StepUntil(() => !AuthService.HasPendingCredentialCommit, 3);
        // The next try finds him, and what he has played meanwhile is his.
        Assert.True(driver.Ask(_ => Auth.TryEnsureGuestSessionAsync()));
        Assert.Equal(Uid, Save(driver).LocalOwnerUid);
        // Split gives one piece more than there are matches, and Skip drops the piece before the
        // first. One remaining piece means one "secret" in the file, so one account; two accounts
        // would leave two.
        Assert.Single(Text("identity.json").Split("secret").Skip(1));
    }

    [Fact]
    public void A_line_that_hangs_keeps_nobody_out_for_longer_than_its_limit()
    {
        using GameDriver driver = Start();
        // An answer due after 1000 seconds cannot arrive within the 14 + 20 seconds run here. The
        // entry can therefore finish only by giving up the hanging request and asking again once
        // the delay is gone.
        driver.Server.DelaySeconds = 1000;
        Task entry = BackgroundSignIn.SignInAsync();
        driver.Run(14);
        driver.Server.DelaySeconds = 0;
        driver.StepUntil(() => entry.IsCompleted, 20);
        Assert.True(Auth.IsServerSessionReady);
    }

    [Fact]
    public void Whoever_signs_out_stays_signed_out_after_a_restart_and_can_come_back()
    {
        string? uid = Join(),
            other;
        using (GameDriver driver = Start())
        {
            driver.SignIn();
            Auth.SignOut();
            // Signing out empties the uid and makes the device eligible for a deferred guest
            // again, as if it were new.
            Assert.Equal((null, true), (Uid, Auth.IsDeferredGuestEntryEligibleFast()));
        }
        using (GameDriver driver = Start())
        {
            // The generation is noted before anyone signs in, to tell a first entry after a
            // restart from a change of accounts within a running game.
            int account = AccountScopedCacheCoordinator.CurrentGeneration;
            driver.SignIn();
            other = Uid;
            Assert.NotEqual(uid, other);
            // The save of the first player waits for him.
            Assert.Equal(other, Save(driver).LocalOwnerUid);
            // The uid differs from that of the last start, yet the generation stays, because
            // nobody was signed in before in this game.
            Assert.Equal(account, AccountScopedCacheCoordinator.CurrentGeneration);
            Assert.Equal(other, Auth.PlayerData.CachedFirebaseUid);
            // This changes the user of the IdentityService alone. AuthManager and the runtime
            // context follow with the automatic sign-in on the next line.
            Assert.Equal(uid, driver.Ask(ct => Game.Of<IdentityService>().SignInAgainAsync(uid, ct)).UserId);
            Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
            // In this game the account changes only now.
            Assert.Equal(uid, Uid);
            // The records move along: the one who leaves becomes the previous uid, and the
            // generation rises by exactly one.
            Assert.Equal(other, Auth.PlayerData.CachedPreviousFirebaseUid);
            Assert.Equal(account + 1, AccountScopedCacheCoordinator.CurrentGeneration);
        }
    }

    [Fact]
    public void Nobody_gets_in_as_somebody_else_than_the_one_who_is_signed_in()
    {
        Join();
        using GameDriver driver = Start();
        List<string> told = ListenToFailures();
        // This result names a user who is not the one the device has signed in, so Run must refuse
        // it before any uid reaches the runtime context.
        var another = new AuthResult { FirebaseUser = new("another", static _ => Task.FromResult<string?>(null)) };
        Assert.Equal(
            AutoSignInResult.Failed,
            driver.Ask(_ => Auth.Finalization.Run(new(another, IsAuto: true))).Outcome
        );
        Assert.Null(Uid);
        Assert.Equal(["broken auth state (current user mismatch)"], told);
    }

    [Fact]
    public void Whoever_signs_out_while_the_server_is_asked_does_not_get_in()
    {
        Join();
        using GameDriver driver = Start();
        List<string> told = ListenToFailures();
        AuthResult player = driver.Ask(_ => Auth.Service.TryRestoreCurrentFirebaseUserAsync());
        // With the line cut the first request fails and Run prepares a retry. The sign-out falls
        // between the start of Run and that retry, where the current user is checked again;
        // signing out earlier would test another path.
        driver.Server.IsCut = true;
        Task<AccountEnd<AutoSignInResult>> entry = Auth.Finalization.Run(new(player, IsAuto: true));
        Game.Of<IdentityService>().SignOut();
        Assert.Equal(AutoSignInResult.Failed, driver.Ask(_ => entry).Outcome);
        Assert.Equal(["broken auth state (current user unverified before retry)"], told);
    }

    [Fact]
    public void An_automatic_sign_in_can_be_skipped_once()
    {
        Join();
        using GameDriver driver = Start();
        // The first attempt uses up the flag, so the second one goes through without any reset.
        AuthManager.SetSkipAutoSignInOnceFlag();
        Assert.Equal(AutoSignInResult.Skipped, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
    }

    [Fact]
    public void Only_somebody_who_is_signed_out_has_to_prove_again_who_he_is()
    {
        const string Mark = "auth_manual_reauth_required";
        Join();
        using GameDriver driver = Start();
        // A stored 2 does not count as set, but 1 does.
        Game.Of<KeyValueStore>().SetInt(Mark, 2);
        Assert.False(AuthManager.IsManualReauthRequired());
        Game.Of<KeyValueStore>().SetInt(Mark, 1);
        // While somebody is signed in the mark does not stop him, and his success clears it. That
        // is why it has to be set anew before the sign-out below.
        Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.False(AuthManager.IsManualReauthRequired());
        Game.Of<KeyValueStore>().SetInt(Mark, 1);
        Game.Of<IdentityService>().SignOut();
        Assert.Equal(AutoSignInResult.ManualReauthRequired, driver.Ask(_ => Auth.TryAutoSignInAsync()));
    }

    [Fact]
    public void One_change_of_the_account_is_made_at_a_time()
    {
        using GameDriver driver = Start();
        // A begin that is refused takes nothing, so a single end is enough to let the next one
        // begin.
        Assert.True(AuthManager.TryBeginAccountChange());
        Assert.False(AuthManager.TryBeginAccountChange());
        AuthManager.EndAccountChange();
        Assert.True(AuthManager.TryBeginAccountChange());
    }

    [Fact]
    public void Whether_an_account_is_banned_is_asked_at_each_start_and_after_each_break()
    {
        string? uid = Join();
        using GameDriver driver = Start();
        // The ban is set before the sign-in. The player still gets in and learns his status, but
        // the server refuses a request such as the one for his balances.
        Set(AccountStatusValues.Banned);
        Assert.Equal(AutoSignInResult.Success, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        Assert.Equal(AccountStatusValues.Banned, AuthRuntimeContext.Instance.AccountStatus);
        Assert.True(AuthRuntimeContext.Instance.BannedAt is { Length: > 0 });
        Assert.Throws<BackendApiException>(() => driver.Ask(BackendClients.Wallet.GetBalancesAsync));
        Set(AccountStatusValues.Normal);
        // The server already says normal, but the question cannot reach it. A check without an
        // answer keeps the last known status; only the one after the line is back lifts the ban.
        driver.Server.IsCut = true;
        AskAgain();
        Assert.Equal(AccountStatusValues.Banned, AuthRuntimeContext.Instance.AccountStatus);
        driver.Server.IsCut = false;
        AskAgain();
        Assert.Equal(AccountStatusValues.Normal, AuthRuntimeContext.Instance.AccountStatus);
        Assert.Equal("", AuthRuntimeContext.Instance.BannedAt);

        void Set(string status) => driver.Ask(_ => Host.SetStatus(uid, status));
        void AskAgain() => driver.Ask(_ => Auth.ReverifyAccountStatusOnResumeAsync());
    }

    /// <summary>
    /// Status 0 means that nothing is scripted beyond the proof. ALREADY_EXISTS and BUSY let the
    /// player in; the other rows end as a failure that may be retried, not as a final one.
    /// </summary>
    [Theory]
    [InlineData(409, "ALREADY_EXISTS", AutoSignInResult.Success)]
    [InlineData(429, "BUSY", AutoSignInResult.Success)]
    [InlineData(401, "UNAUTHENTICATED", AutoSignInResult.RetryableFailure)]
    [InlineData(400, "PERMISSION_DENIED", AutoSignInResult.RetryableFailure)]
    [InlineData(500, "INTERNAL", AutoSignInResult.RetryableFailure)]
    [InlineData(0, "", AutoSignInResult.RetryableFailure)]
    public void A_refusal_keeps_a_player_out_unless_the_server_is_busy_or_knows_him_already(
        int status,
        string code,
        AutoSignInResult expected
    )
    {
        Join();
        var server = new ScriptedServer();
        using GameDriver driver = GameDriver.Start("dim", files: Disk, server: server);
        string? failure = null;
        Auth.OnSignInFailed += (told, _) => failure = told;
        // The proof comes first in the queue because the sign-in fetches its token before it calls
        // anything else.
        server.Answer(Proof());
        if (status > 0)
            for (int answer = 0; answer < 6; answer++)
                // After a second refusal of his proof he fetches another one.
                if (status == 401 && answer == 2)
                    server.Answer(Proof(), status);
                else
                    server.Answer($$"""{"ok":false,"error":{"code":"{{code}}","message":"No."} }""", status);
        Assert.Equal(expected, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        // The told failure is the same text for all refusals, whatever code the server gave, and
        // stays null on success.
        Assert.Equal(expected == AutoSignInResult.Success ? null : "NETWORK_REQUIRED_BEFORE_TERMS", failure);

        // Reads the current user at the moment of the call, so it needs a started game. The text
        // is in two parts: a raw string cannot end in a quote right before its delimiter, hence
        // the space, and the plain second part can hold the closing braces as they are.
        string Proof() =>
            $$"""{"ok":true,"data":{"uid":"{{Game.Of<IdentityService>().CurrentUser.UserId}}" """
            + ""","idToken":"t","expiresInSeconds":3600}}""";
    }

    [Fact]
    public void Nobody_gets_in_without_the_save_that_the_server_should_bring()
    {
        Join();
        using GameDriver driver = Start();
        var cloud = new Cloud();
        driver.Game.Add<ICloudSave>(cloud);
        List<string> told = ListenToFailures();
        // The default pull result claims no applied snapshot, which is too little once the save of
        // the server is required.
        Assert.Equal(AutoSignInResult.Failed, Enter(driver, needsSave: true));
        // A forced pull that was not applied keeps the player out even if the caller does not ask
        // for the save.
        cloud.Last = new() { forceCloudPull = true };
        Assert.Equal(AutoSignInResult.Failed, Enter(driver));
        // Two entries have failed by now, but the list holds one text, so one of the two failures
        // is returned without being announced.
        Assert.Equal(["restore cloud snapshot not applied"], told);
        // The cloud hands out this same object, so changing it in place is enough for the next
        // entry.
        cloud.Last.appliedFullSnapshot = true;
        Assert.Equal(AutoSignInResult.Success, Enter(driver, needsSave: true));
    }

    [Fact]
    public void A_last_condition_that_is_not_met_keeps_a_player_out()
    {
        Join();
        using GameDriver driver = Start();
        driver.Game.Add<ICloudSave>(new Cloud());
        // The entry without a condition succeeds, which shows that the condition alone causes the
        // two failures after it. A condition that throws counts like one that returns false, and
        // either takes back the readiness won here.
        Assert.Equal(AutoSignInResult.Success, Enter(driver));
        Assert.Equal(AutoSignInResult.Failed, Enter(driver, condition: static () => Task.FromResult(false)));
        Assert.Equal(
            AutoSignInResult.Failed,
            Enter(driver, condition: static () => throw new InvalidOperationException("No."))
        );
        Assert.False(Auth.IsServerSessionReady);
    }

    [Fact]
    public void Whoever_closes_the_login_page_is_not_told_of_a_failure()
    {
        Join();
        using GameDriver driver = Start();
        // The cancellation comes out of the cloud pull, in the middle of Run. It must reach the
        // caller as this exception, neither turned into a Failed outcome nor announced as a
        // failure.
        driver.Game.Add<ICloudSave>(new Cloud { Throws = new AuthCanceledException("Closed.") });
        List<string> told = ListenToFailures();
        Assert.Throws<AuthCanceledException>(() => Enter(driver));
        Assert.Empty(told);
        Assert.False(Auth.IsServerSessionReady);
    }

    [Fact]
    public void After_each_failure_the_buttons_can_be_pressed_again()
    {
        Join();
        using GameDriver driver = Start();
        var mayPress = new List<bool>();
        Auth.OnInteractableChanged += mayPress.Add;
        var line = new TornLine { IsTorn = true };
        FirebaseHttpClient.SetInstanceForTests(line);
        // The cancelling cloud matters for the second attempt alone: in the first the torn line
        // ends the sign-in with a retryable failure.
        driver.Game.Add<ICloudSave>(new Cloud { Throws = new AuthCanceledException("Closed.") });
        Assert.Equal(AutoSignInResult.RetryableFailure, driver.Ask(_ => Auth.TryAutoSignInAsync()));
        line.IsTorn = false;
        Assert.Throws<AuthCanceledException>(() => driver.Ask(_ => Auth.TryAutoSignInAsync()));
        // One pair per attempt: buttons off when it begins, on when it ends, whether it returns a
        // failure or throws.
        Assert.Equal([false, true, false, true], mayPress);
    }

    [Fact]
    public void The_title_leads_into_the_camp()
    {
        using GameDriver driver = Start();
        Auth.GoToGameSceneWithTransition();
        driver.StepUntil(() => Whereabouts.IsInCamp, 10);
    }

    /// <summary>
    /// The returned list is live: failures raised after this call are added to it, so it has to be
    /// requested before the step under test.
    /// </summary>
    static List<string> ListenToFailures()
    {
        var told = new List<string>();
        Auth.OnSignInFailed += (failure, _) => told.Add(failure);
        return told;
    }

    /// <summary>The last steps of a sign-in, with the account that this device knows.</summary>
    static AutoSignInResult Enter(GameDriver driver, bool needsSave = false, Func<Task<bool>>? condition = null) =>
        driver
            .Ask(async _ =>
                await Auth.Finalization.Run(
                    new(await Auth.Service.TryRestoreCurrentFirebaseUserAsync(), IsAuto: false)
                    {
                        NeedsSaveOfServer = needsSave,
                        BeforeSuccess = condition,
                    }
                )
            )
            .Outcome;

    /// <summary>
    /// A client for the backend whose sending can be broken and mended during a test through
    /// IsTorn.
    /// </summary>
    sealed class TornLine()
        : FirebaseHttpClient(new FirebaseAuthIdTokenProvider(), new OutGameAppCheckTokenProvider(), 15)
    {
        public bool IsTorn { get; set; }

        /// <summary>
        /// The method is not async, so a torn line throws in the call itself and not through the
        /// returned task.
        /// </summary>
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

    /// <summary>
    /// A cloud save without a server: the pull ends at once, and the test decides through Last what
    /// it is said to have brought.
    /// </summary>
    sealed class Cloud : ICloudSave
    {
        public PullAtBootResult Last { get; set; } = new();
        public Exception? Throws { get; set; }

        /// <summary>
        /// A problem is delivered as a failed task, so it surfaces where the pull is awaited.
        /// </summary>
        public Task PullAtBootAsync(string currentFirebaseUid, bool isNewAccount, bool preferCloudEvenIfNoRun) =>
            Throws is { } problem ? Task.FromException(problem) : Task.CompletedTask;

        public PullAtBootResult BuildLastPullResult() => Last;
    }
}
