/*
 * Delays the server's answer to a link or a sign-in until the caller has given up, and checks what
 * that answer may still change. AskTooLate sends the request, expects the timeout and then waits
 * until the late answer has been dealt with, so what follows it sees the final state. A late link
 * counts, and so does a sign-in that the player had confirmed; any other is undone. Start signs a
 * guest in first, whereas Begin leaves nobody signed in.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>The answer comes when nobody waits for it any more.</summary>
public sealed class LateSignInsTests : IDisposable
{
    /// <summary>
    /// The caller must give up before this time is over, and the answer must be dealt with within
    /// five seconds after that, or AskTooLate fails.
    /// </summary>
    const double LateSeconds = 14;

    readonly OwnServer _server = new();
    readonly PlayedPage _page;

    public LateSignInsTests() => _page = new(_server);

    static AuthManager Auth => AuthManager.Instance;

    public void Dispose() => _server.Dispose();

    [Fact]
    public void A_late_link_counts()
    {
        using GameDriver driver = Start();
        string? uid = IdentityService.LiveUid;
        _page.As("Ann", isNew: true);
        // The popup is opened before the link, so its text shows at the end whether it followed
        // the late change.
        Text shown = Popups.Open<SettingsPopupUI>().account.linkedAccountIdText;
        string guest = shown.Value;
        AskTooLate(driver, "identityLinkLogin", () => Auth.Service.LinkAsync(AuthProviderType.Google));
        driver.StepUntil(
            () => driver.Server.Calls.Any(static call => call is { Function: "authLinkProvider", Status: 200 }),
            5
        );
        Assert.Equal(uid, IdentityService.LiveUid);
        Assert.Equal(AuthProviderType.Google, AuthRuntimeContext.Instance.CurrentAuth.Provider);
        Assert.Equal(AuthProviderType.Google, Auth.PlayerData.CachedAuth.Provider);
        // A link keeps the uid, so the game goes on without beginning anew.
        Assert.Null(driver.Game.Application.RestartScene);
        Assert.NotEqual(guest, shown.Value);
    }

    /// <summary>He gets his own account back, and the empty new one is deleted.</summary>
    [Fact]
    public void A_late_sign_in_puts_nobody_into_an_account_that_he_did_not_confirm()
    {
        using GameDriver driver = Start();
        string? uid = IdentityService.LiveUid;
        _page.As("Ann", isNew: true);
        AskTooLate(driver, "identitySignInLogin", () => Auth.Service.SignInAsync(AuthProviderType.Google, null));
        // The late answer had signed in another account. Going back to the guest's own is a change
        // of account, and so the game has to restart.
        driver.StepUntil(() => driver.Game.Application.RestartScene is not null, 5);
        Assert.Equal(uid, IdentityService.LiveUid);
        Assert.Contains(driver.Server.Calls, static call => call is { Function: "identityForgetNew", Status: 200 });
        _page.As("Ann");
        // The same login is used once more, this time not as new. It finds no data, which shows
        // that the account made by the late sign-in is gone.
        Assert.Throws<AuthExistingAccountNoDataException>(() =>
            driver.Ask(_ => Auth.Service.SignInWithExistingCredentialAsync(AuthProviderType.Google, false, null, null))
        );
    }

    /// <summary>
    /// The player has read that it failed, so he must not be let in without a press. He can still begin as a guest.
    /// </summary>
    [Fact]
    public void A_late_sign_in_at_a_first_start_leaves_nobody_signed_in()
    {
        using GameDriver driver = Begin();
        _page.As("Ann", isNew: true);
        AskTooLate(driver, "identitySignInLogin", () => Auth.Service.SignInAsync(AuthProviderType.Google, null));
        // Nobody was signed in before, so there is no account to go back to, and the late one is
        // just dropped.
        Assert.Null(IdentityService.LiveUid);
        driver.SignIn();
        Assert.Equal(AuthProviderType.Guest, AuthRuntimeContext.Instance.CurrentAuth.Provider);
        Assert.True(Auth.IsServerSessionReady);
    }

    [Fact]
    public void Whoever_tries_again_while_a_late_sign_in_is_forgotten_is_not_let_in_by_it()
    {
        using GameDriver driver = Begin();
        _page.As("Ann", isNew: true);
        // The call that forgets the new account is delayed as well, which keeps the commit
        // pending. AskTooLate can't be used here, since it waits until nothing is pending.
        driver.Server.Troubled = ["identitySignInLogin", "identityForgetNew"];
        driver.Server.DelaySeconds = LateSeconds;
        Task<AuthResult> asked = Auth.Service.SignInAsync(AuthProviderType.Google, null);
        _page.Finish(driver);
        driver.StepUntil(() => asked.IsCompleted, 20);
        driver.Run(3);
        Assert.True(AuthService.HasPendingCredentialCommit);
        // Success would mean that the late sign-in had let him in. He is offered the entry as a
        // guest instead.
        Assert.Equal(AutoSignInResult.DeferredGuestEntry, driver.Ask(static _ => Auth.TryAutoSignInAsync()));
    }

    [Fact]
    public void Whoever_was_confirmed_begins_anew_in_his_account()
    {
        string? old;
        using (GameDriver driver = Start())
        {
            // This is the account to which Ann's login leads from now on. The second game must end
            // up in it.
            old = IdentityService.LiveUid;
            driver.AgreeToTerms();
            _page.As("Ann", isNew: true);
            driver.Ask(_ => Auth.Service.LinkAsync(AuthProviderType.Google));
        }
        using (GameDriver driver = Start())
        {
            string? uid = IdentityService.LiveUid;
            _page.As("Ann");
            AskTooLate(driver, "identitySignInLogin", () =>
                Auth.Service.SignInWithExistingCredentialAsync(AuthProviderType.Google, true, uid, null)
            );
            driver.StepUntil(() => driver.Game.Application.RestartScene is not null, 5);
            // Unlike the sign-in that nobody confirmed, this one is kept although its answer came
            // too late.
            Assert.Equal(old, IdentityService.LiveUid);
        }
    }

    void AskTooLate(GameDriver driver, string function, Func<Task<AuthResult>> ask)
    {
        // The delay has to be set before the request goes out. It holds only for the named
        // function, so other calls are answered as usual.
        driver.Server.Troubled = [function];
        driver.Server.DelaySeconds = LateSeconds;
        Task<AuthResult> asked = ask();
        _page.Finish(driver);
        driver.StepUntil(() => asked.IsCompleted, 20);
        // The task has already ended; Ask only brings its exception out.
        Assert.Throws<AuthCommitTimeoutException>(() => driver.Ask(_ => asked));
        Assert.Equal("firebase_commit_timeout", GoogleCredentialManagerSignIn.LastErrorCode);
        // The timeout ends the waiting, not the request. Without this step a test would look at
        // the state before the late answer was handled.
        driver.StepUntil(static () => !AuthService.HasPendingCredentialCommit, 5);
    }

    /// <summary>
    /// Each game gets a wrapper of its own round the one server, so accounts made in one game are
    /// there in the next. The server itself ends with the test, in Dispose.
    /// </summary>
    GameDriver Begin() => GameDriver.Start("dim", server: new LastingServer(_server), page: _page);

    GameDriver Start()
    {
        GameDriver driver = Begin();
        driver.SignIn();
        return driver;
    }
}
