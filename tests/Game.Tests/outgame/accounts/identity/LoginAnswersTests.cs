using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>
/// A guest asks for an account by its login, on the real server and its real pages. However it ends, he is one whole
/// player.
/// </summary>
public sealed class LoginAnswersTests : IDisposable
{
    readonly OwnServer _server = new();
    readonly PlayedPage _page;

    public LoginAnswersTests() => _page = new(_server);

    static IAuthService Service => AuthManager.Instance.Service;

    public void Dispose() => _server.Dispose();

    /// <summary>
    /// "Played" and "Idle" are logins of accounts, "Free" is one without. Only a name of what went wrong is ever
    /// thrown.
    /// </summary>
    [Theory]
    // Whoever plays asks for a login of his own.
    [InlineData("link", "Free", "", "me")]
    [InlineData("link", "Played", nameof(LinkConflictException), "me")]
    [InlineData("link", "close", nameof(AuthCanceledException), "me")]
    [InlineData("link", "late", nameof(AuthNativeCallbackTimeoutException), "me")]
    [InlineData("link", "Free lost:identityBeginLogin", nameof(BackendCallException), "me")]
    [InlineData("link", "Free lost:identityLinkLogin", nameof(AuthCommitTimeoutException), "me")]
    [InlineData("link", "Free double:identityLinkLogin", "", "me")]
    [InlineData("link", "Free leaves", nameof(InvalidOperationException), "nobody")]
    // An old account, for which he would leave his own.
    [InlineData("restore", "Played", "", "Played")]
    [InlineData("restore", "Idle", nameof(AuthExistingAccountNoDataException), "me")]
    [InlineData("restore", "Free", nameof(AuthExistingAccountNoDataException), "me")]
    [InlineData("restore", "close", nameof(AuthCanceledException), "me")]
    [InlineData("restore", "late", nameof(AuthNativeCallbackTimeoutException), "me")]
    [InlineData("restore", "Played lost:identityFindLogin", nameof(AuthExistingAccountPreflightException), "me")]
    [InlineData(
        "restore",
        "Played lost:authGetRestorableAccountSummary",
        nameof(AuthExistingAccountPreflightException),
        "me"
    )]
    [InlineData("restore", "Played lost:identitySignInLogin", nameof(AuthCommitTimeoutException), "me")]
    [InlineData("restore", "Played leaves", nameof(InvalidOperationException), "nobody")]
    // The one that this device remembers.
    [InlineData("again", "Played", "", "Played")]
    [InlineData("again", "Idle", nameof(AuthExistingAccountPreflightException), "me")]
    [InlineData("again", "Free", nameof(AuthExistingAccountNoDataException), "me")]
    [InlineData("again", "close", nameof(AuthCanceledException), "me")]
    [InlineData("again", "Played lost:identityFindLogin", nameof(AuthExistingAccountPreflightException), "me")]
    // The one that was to be deleted.
    [InlineData("recover", "Played", "", "Played")]
    [InlineData("recover", "Idle", nameof(AuthExistingAccountPreflightException), "me")]
    // Another one, whatever it holds.
    [InlineData("swap", "Idle", "", "Idle")]
    [InlineData("swap", "Free", nameof(AuthExistingAccountNoDataException), "me")]
    [InlineData("swap", "late", nameof(AuthNativeCallbackTimeoutException), "me")]
    // Any, and a new one if there is none.
    [InlineData("enter", "Played", "", "Played")]
    [InlineData("enter", "Free", "", "new")]
    [InlineData("enter", "close", nameof(AuthCanceledException), "me")]
    public void He_ends_as_one_player(string wish, string what, string problem, string plays)
    {
        var known = new Dictionary<string, string?>
        {
            ["Played"] = Make("Played", hasPlayed: true),
            ["Idle"] = Make("Idle", hasPlayed: false),
        };
        using GameDriver driver = Start();
        driver.SignIn();
        (known["me"], known["nobody"]) = (IdentityService.LiveUid, null);
        string[] words = what.Split(' ', ':');
        Trouble(driver, words);
        Task<AuthResult> asked = Ask(wish, known);
        // His browser doesn't keep time with the game.
        if (what != "late")
            _page.Finish(driver, asked);
        driver.StepUntil(() => asked.IsCompleted, 92);
        Exception? failure = Record.Exception(() =>
        {
            driver.Ask(_ => asked);
        });
        Assert.Equal(problem, failure?.GetType().Name ?? "");
        if (plays == "new")
            Assert.DoesNotContain(IdentityService.LiveUid, known.Values);
        else
            Assert.Equal(known[plays], IdentityService.LiveUid);
        // No page is left open, and the next one opens.
        Assert.Null(driver.Game.Scenes.Find<LoginWait>());
        Assert.Equal(
            AuthProviderType.Guest == AuthService.InferProviderForUi(Game.Of<IdentityService>().CurrentUser),
            problem.Length > 0
        );
    }

    static Task<AuthResult> Ask(string wish, Dictionary<string, string?> known) =>
        wish switch
        {
            "link" => Service.LinkAsync(AuthProviderType.Google),
            "restore" => Service.SignInWithExistingCredentialAsync(AuthProviderType.Google, true, known["me"], null),
            "again" => Service.ReauthenticateKnownAccountAsync(AuthProviderType.Google, known["Played"]),
            "recover" => Service.SignInWithExistingCredentialAsync(
                AuthProviderType.Google,
                false,
                null,
                known["Played"]
            ),
            "swap" => Service.SignInWithExistingCredentialAsync(AuthProviderType.Google, false, null, null),
            _ => Service.SignInAsync(AuthProviderType.Google, null),
        };

    void Trouble(GameDriver driver, string[] words)
    {
        _page.As(words[0], isNew: words[0] == "Free");
        Func<PageReader, Task> signs = _page.Sit;
        if (words[0] == "close")
            _page.Sit = static page => page.Press("cancel", "", "");
        if (words[0] == "late")
            _page.Sit = static _ => Task.CompletedTask;
        if (words is [_, "leaves"])
        {
            bool isThere = false;
            var left = new TaskCompletionSource();
            _page.Sit = async page =>
            {
                await signs(page);
                Volatile.Write(ref isThere, true);
                await left.Task;
            };
            driver.Game.StepBegins += () =>
            {
                if (!Volatile.Read(ref isThere) || left.Task.IsCompleted)
                    return;
                AuthManager.Instance.SignOut();
                left.SetResult();
            };
        }
        if (words is not [_, var how, var function])
            return;
        driver.Server.Troubled = [function];
        if (how == "double")
            driver.Server.IsDouble = true;
        else
            driver.Server.LostRequests = 9;
    }

    /// <summary>The account of somebody else, with that login.</summary>
    string Make(string login, bool hasPlayed)
    {
        using GameDriver driver = Start();
        driver.SignIn();
        if (hasPlayed)
            driver.Ask(ct =>
                BackendClients.Auth.AcceptTermsAsync(
                    new() { acceptedTermsVersion = "1", acceptedPrivacyVersion = "1" },
                    ct
                )
            );
        _page.As(login, isNew: true);
        driver.Ask(_ => Service.LinkAsync(AuthProviderType.Google));
        return IdentityService.LiveUid;
    }

    GameDriver Start() => GameDriver.Start("dim", server: new LastingServer(_server), page: _page);
}
