/*
 * Plays through the ways in which a guest can ask for an account with a Google login, and checks
 * who is signed in afterwards. The constructor makes two accounts on the server, one with a played
 * game and one without. A test then starts a game as a new guest, lets Choose decide how the login
 * page behaves, and lets Ask send the request and return the name of the exception, or an empty
 * text. The server and the page are shared by all games of a test, so logins linked in one are
 * known in the next.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>
/// A guest asks for an account by its login, on the real server and its real pages. However it ends, he plays in
/// exactly one account.
/// </summary>
public sealed class LoginAnswersTests : IDisposable
{
    readonly OwnServer _server = new();
    readonly PlayedPage _page;
    readonly string _played,
        _idle;

    /// <summary>
    /// The order matters: the page needs the server, and Make needs both.
    /// </summary>
    public LoginAnswersTests()
    {
        _page = new(_server);
        _played = Make("Played", hasPlayed: true);
        _idle = Make("Idle", hasPlayed: false);
    }

    static IAuthService Service => AuthManager.Instance.Service;

    public void Dispose() => _server.Dispose();

    /// <param name="problem">The name of what is thrown.</param>
    [Theory]
    [InlineData(WantedAccount.HisOwn, Login.Free, "", Player.Himself)]
    [InlineData(WantedAccount.HisOwn, Login.Played, nameof(LinkConflictException), Player.Himself)]
    [InlineData(WantedAccount.HisOwn, Login.None, nameof(AuthCanceledException), Player.Himself)]
    [InlineData(WantedAccount.HisOwn, Login.Late, nameof(AuthNativeCallbackTimeoutException), Player.Himself)]
    [InlineData(WantedAccount.Old, Login.Played, "", Player.Owner)]
    [InlineData(WantedAccount.Old, Login.Idle, nameof(AuthExistingAccountNoDataException), Player.Himself)]
    [InlineData(WantedAccount.Old, Login.Free, nameof(AuthExistingAccountNoDataException), Player.Himself)]
    [InlineData(WantedAccount.Old, Login.None, nameof(AuthCanceledException), Player.Himself)]
    [InlineData(WantedAccount.Old, Login.Late, nameof(AuthNativeCallbackTimeoutException), Player.Himself)]
    [InlineData(WantedAccount.Remembered, Login.Played, "", Player.Owner)]
    [InlineData(WantedAccount.Remembered, Login.Idle, nameof(AuthExistingAccountPreflightException), Player.Himself)]
    [InlineData(WantedAccount.Remembered, Login.Free, nameof(AuthExistingAccountNoDataException), Player.Himself)]
    [InlineData(WantedAccount.Remembered, Login.None, nameof(AuthCanceledException), Player.Himself)]
    [InlineData(WantedAccount.Doomed, Login.Played, "", Player.Owner)]
    [InlineData(WantedAccount.Doomed, Login.Idle, nameof(AuthExistingAccountPreflightException), Player.Himself)]
    [InlineData(WantedAccount.Another, Login.Idle, "", Player.Owner)]
    [InlineData(WantedAccount.Another, Login.Free, nameof(AuthExistingAccountNoDataException), Player.Himself)]
    [InlineData(WantedAccount.Another, Login.Late, nameof(AuthNativeCallbackTimeoutException), Player.Himself)]
    [InlineData(WantedAccount.Any, Login.Played, "", Player.Owner)]
    [InlineData(WantedAccount.Any, Login.Free, "", Player.SomebodyNew)]
    [InlineData(WantedAccount.Any, Login.None, nameof(AuthCanceledException), Player.Himself)]
    public void Each_login_leads_to_the_account_that_was_meant_or_changes_nothing(
        WantedAccount wanted,
        Login login,
        string problem,
        Player plays
    )
    {
        using GameDriver driver = Start();
        driver.SignIn();
        string? me = IdentityService.LiveUid;
        Choose(login);
        Assert.Equal(problem, Ask(driver, wanted));
        // A new account has no uid known beforehand, so it is recognised by being none of the
        // three known ones.
        if (plays == Player.SomebodyNew)
            Assert.DoesNotContain(IdentityService.LiveUid, new[] { me, _played, _idle });
        else
        {
            // The owner follows from the login: Idle leads to _idle, any other to _played. It
            // counts only for rows that expect Owner; for Himself the uid from before the request
            // is compared.
            string owner = login == Login.Idle ? _idle : _played;
            Assert.Equal(plays == Player.Himself ? me : owner, IdentityService.LiveUid);
        }
    }

    /// <summary>
    /// The exception tells how far the request came. A lost look-up ends as a preflight failure, a
    /// lost link or sign-in as a commit timeout, since there the game cannot know whether the
    /// server has acted.
    /// </summary>
    [Theory]
    [InlineData(WantedAccount.HisOwn, "identityBeginLogin", nameof(BackendCallException))]
    [InlineData(WantedAccount.HisOwn, "identityLinkLogin", nameof(AuthCommitTimeoutException))]
    [InlineData(WantedAccount.Old, "identityFindLogin", nameof(AuthExistingAccountPreflightException))]
    [InlineData(WantedAccount.Old, "authGetRestorableAccountSummary", nameof(AuthExistingAccountPreflightException))]
    [InlineData(WantedAccount.Old, "identitySignInLogin", nameof(AuthCommitTimeoutException))]
    [InlineData(WantedAccount.Remembered, "identityFindLogin", nameof(AuthExistingAccountPreflightException))]
    public void When_a_request_is_lost_the_player_keeps_his_account(
        WantedAccount wanted,
        string function,
        string problem
    )
    {
        using GameDriver driver = Start();
        driver.SignIn();
        string? me = IdentityService.LiveUid;
        // With this login the request would succeed, so the loss is the only cause of the failure.
        Choose(LoginFor(wanted));
        driver.Server.Troubled = [function];
        driver.Server.LostRequests = 9;
        // Tuple members are evaluated from left to right, so the uid is read after Ask has
        // finished.
        Assert.Equal((problem, me), (Ask(driver, wanted), IdentityService.LiveUid));
    }

    [Fact]
    public void A_link_that_arrives_twice_counts_once()
    {
        using GameDriver driver = Start();
        driver.SignIn();
        string? me = IdentityService.LiveUid;
        Choose(Login.Free);
        driver.Server.Troubled = ["identityLinkLogin"];
        // The first arrival takes the free login. The second finds it taken, but by the same
        // account, and must not be reported as a conflict.
        driver.Server.IsDouble = true;
        Assert.Equal(("", me), (Ask(driver, WantedAccount.HisOwn), IdentityService.LiveUid));
    }

    [Theory]
    [InlineData(WantedAccount.HisOwn)]
    [InlineData(WantedAccount.Old)]
    public void Whoever_signs_out_while_the_login_page_is_open_is_not_signed_in_by_it(WantedAccount wanted)
    {
        using GameDriver driver = Start();
        driver.SignIn();
        Choose(LoginFor(wanted));
        // The handler runs at each step. It waits until the page is open, and after the sign-out
        // LiveUid is null, so it does not sign out again.
        driver.Game.StepBegins += () =>
        {
            // He has signed in there, and the game hears of that later in this step.
            if (IdentityService.LiveUid is not null && driver.Game.Scenes.Find<LoginWait>() is not null)
                AuthManager.Instance.SignOut();
        };
        Assert.Equal(nameof(InvalidOperationException), Ask(driver, wanted));
        Assert.Null(IdentityService.LiveUid);
    }

    /// <summary>A login with which that account can be had.</summary>
    static Login LoginFor(WantedAccount wanted) => wanted == WantedAccount.HisOwn ? Login.Free : Login.Played;

    void Choose(Login login)
    {
        // The name of the enum member is the login shown on the page. Played and Idle thus meet
        // the accounts that the constructor linked under the same names.
        _page.As($"{login}", isNew: login == Login.Free);
        if (login == Login.None)
            _page.Visit = static page => page.Press("cancel", "", "");
        // The visit ends without pressing anything, so no answer comes and the game runs into its
        // own timeout.
        if (login == Login.Late)
            _page.Visit = static _ => Task.CompletedTask;
    }

    /// <returns>The name of what went wrong; empty if nothing did.</returns>
    string Ask(GameDriver driver, WantedAccount wanted)
    {
        // Has to be longer than the game itself waits for the page, because a Late login ends only
        // by that timeout.
        const float LongestSeconds = 92;
        // The uid has two roles: for Old it is the player who asks, for Remembered and Doomed the
        // account he expects. A Remembered request with the Idle login fails for that reason, as
        // the login leads to _idle and not to _played.
        string? uid = wanted switch
        {
            WantedAccount.Old => IdentityService.LiveUid,
            WantedAccount.Remembered or WantedAccount.Doomed => _played,
            _ => null,
        };
        Task<AuthResult> asked = Service.Ask(wanted, AuthProviderType.Google, uid);
        driver.StepUntil(() => asked.IsCompleted, LongestSeconds);
        // The task is normally complete by now, and Ask is used to bring out its exception, which
        // Record.Exception catches.
        Exception? problem = Record.Exception(() =>
        {
            driver.Ask(_ => asked);
        });
        // The page is closed, so that the next one can open.
        Assert.Null(driver.Game.Scenes.Find<LoginWait>());
        AuthProviderType shown = AuthService.InferProviderForUi(Game.Of<IdentityService>().CurrentUser);
        // Success must leave a player shown with his login, and any failure one shown as a guest.
        // This also holds after a sign-out, where there is no user and Guest is what is inferred.
        Assert.Equal(problem is not null, shown == AuthProviderType.Guest);
        return problem?.GetType().Name ?? "";
    }

    /// <summary>The account of somebody else, with that login.</summary>
    string Make(string login, bool hasPlayed)
    {
        using GameDriver driver = Start();
        driver.SignIn();
        // Agreeing to the terms is what makes an account count as played here; without it the
        // server finds no game to restore.
        if (hasPlayed)
            driver.AgreeToTerms();
        _page.As(login, isNew: true);
        // The guest account itself gets the login, so the uid returned below is the one that the
        // login leads to from now on.
        driver.Ask(_ => Service.LinkAsync(AuthProviderType.Google));
        return IdentityService.LiveUid;
    }

    GameDriver Start() => GameDriver.Start("dim", server: new LastingServer(_server), page: _page);

    /// <summary>
    /// Member names are also used as login names on the page, so Played and Idle have to match the
    /// texts given to Make.
    /// </summary>
    public enum Login
    {
        Played,

        /// <summary>Of an account that holds no game.</summary>
        Idle,

        /// <summary>Of no account.</summary>
        Free,

        /// <summary>He closes the page.</summary>
        None,

        /// <summary>He leaves the page open.</summary>
        Late,
    }

    /// <summary>Whose account is played afterwards.</summary>
    public enum Player
    {
        Himself,

        /// <summary>Whose login it was.</summary>
        Owner,
        SomebodyNew,
    }
}
