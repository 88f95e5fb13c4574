/*
 * Checks which login page the auth service opens for a wanted account, and which requests it turns
 * down before any page. The constructor signs a player in and then registers a recording
 * IAccountLogins, so what Service.Ask requests ends as text in Logins.Opened instead of on a
 * screen. The tests compare that text, and an empty string shows that no page was reached. One
 * test runs a real AccountLogins instead, to see what it logs when it refuses.
 */
using OutGame.Auth;
using Xunit;

/// <summary>What is looked at before a page for logins opens.</summary>
public sealed class AccountLoginsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly Logins _logins = new();

    public AccountLoginsTests()
    {
        // The sign-in comes before the recorder is added, so it can't leave anything in Opened,
        // and the tests find a uid to read.
        _driver.SignIn();
        _driver.Game.Add<IAccountLogins>(_logins);
    }

    static IAuthService Service => AuthManager.Instance.Service;

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The rows differ in which part of the wish gets filled: KnownUid for Remembered, SourceUid
    /// for Old, DeletionRecoveryUid for Doomed. Another leaves them all out although a uid is
    /// given, and HisOwn goes through LinkAsync instead of SignInAsync.
    /// </summary>
    [Theory]
    [InlineData(WantedAccount.Remembered, AuthProviderType.Google, "me", "Google known=me")]
    [InlineData(WantedAccount.HisOwn, AuthProviderType.Google, "", "link Google")]
    [InlineData(WantedAccount.Old, AuthProviderType.Google, "me", "Google source=me")]
    [InlineData(WantedAccount.Another, AuthProviderType.Apple, "other", "Apple")]
    [InlineData(WantedAccount.Doomed, AuthProviderType.Google, "gone", "Google recovers=gone")]
    public void The_page_knows_what_it_is_opened_for(
        WantedAccount wanted,
        AuthProviderType provider,
        string uid,
        string opened
    )
    {
        // Attribute data must be constant, so the rows write "me" and the real uid is put in here,
        // in both the question and the expected text. "other", "gone" and "" hold no "me" and pass
        // unchanged.
        string me = AuthRuntimeContext.Uid;
        _driver.Ask(_ => Service.Ask(wanted, provider, uid.Replace("me", me)));
        Assert.Equal(opened.Replace("me", me), _logins.Opened);
    }

    [Fact]
    public void No_page_opens_for_what_can_not_be()
    {
        string me = AuthRuntimeContext.Uid;
        Refuse<ArgumentException>(WantedAccount.Remembered, AuthProviderType.Guest, me);
        Refuse<ArgumentException>(WantedAccount.HisOwn, AuthProviderType.Guest, null);
        Refuse<ArgumentException>(WantedAccount.Another, AuthProviderType.Debug, null);
        // With Google or Apple it is the uid that fails: a blank one, or for Old one that isn't
        // the signed-in player's.
        Refuse<AuthExistingAccountPreflightException>(WantedAccount.Remembered, AuthProviderType.Apple, " ");
        Refuse<AuthExistingAccountPreflightException>(WantedAccount.Old, AuthProviderType.Google, " ");
        Refuse<AuthExistingAccountPreflightException>(WantedAccount.Old, AuthProviderType.Google, "other");
        // One look at the end covers all the refusals, because Opened only ever grows.
        Assert.Equal("", _logins.Opened);

        // Assert.Throws wants exactly T, so a subclass of the expected exception would fail too.
        void Refuse<T>(WantedAccount wanted, AuthProviderType provider, string? uid)
            where T : Exception => Assert.Throws<T>(() => _driver.Ask(_ => Service.Ask(wanted, provider, uid)));
    }

    [Fact]
    public void While_a_sign_in_is_still_on_its_way_no_other_one_begins()
    {
        AuthManager.Instance.SignOut();
        // The answer takes 8 seconds, but the task ends for its caller within 6.1. The request is
        // then still open while the loop below tries each kind of account.
        _driver.Server.DelaySeconds = 8;
        Task<bool> first = AuthManager.Instance.TryEnsureGuestSessionAsync();
        _driver.StepUntil(() => first.IsCompleted, 6.1f);
        foreach (WantedAccount wanted in Enum.GetValues<WantedAccount>())
            Assert.Throws<AuthCommitPendingException>(() =>
                _driver.Ask(_ => Service.Ask(wanted, AuthProviderType.Google, "me"))
            );
        Assert.Equal("", _logins.Opened);
    }

    /// <summary>A player who can't sign in sends his log, and that must tell of each try.</summary>
    [Fact]
    public void A_second_login_beside_the_first_is_refused_and_noted()
    {
        var lines = new List<string>();
        _driver.Log.Told = lines.Add;
        _driver.Server.DelaySeconds = 8;
        using var nobody = new HttpClientHandler();
        var logins = new AccountLogins(new PlayedPage(nobody));
        // Not awaited: this login has to stay unfinished while the second one is tried.
        Task first = logins.SignInAsync(AuthProviderType.Google, default);
        Assert.Throws<AuthCommitPendingException>(() =>
            _driver.Ask(_ => logins.SignInAsync(AuthProviderType.Google, default))
        );
        Assert.False(first.IsCompleted);
        // The single line comes from the refused second try. The first hasn't ended, so it has
        // written none yet.
        Assert.Contains(
            "outcome=pending",
            Assert.Single(lines, static line => line.StartsWith("[auth-diag-v1]", StringComparison.Ordinal))
        );
    }

    [Fact]
    public void How_an_account_signs_in_is_told_without_an_answer_too()
    {
        _driver.Server.IsCut = true;
        Assert.Equal(AuthProviderType.Guest, _driver.Ask(_ => Service.RefreshLinkedProvidersAsync()));
        AuthManager.Instance.SignOut();
        // Without a player there is nothing to fall back on, so the same call now throws instead
        // of naming a provider.
        Assert.Throws<InvalidOperationException>(() => _driver.Ask(_ => Service.RefreshLinkedProvidersAsync()));
    }

    /// <summary>
    /// Notes each page as text and answers at once. Texts are appended, so a second page opened by
    /// mistake would spoil the comparison instead of hiding the first.
    /// </summary>
    sealed class Logins : IAccountLogins
    {
        public string Opened { get; private set; } = "";

        /// <summary>
        /// Only the parts of the wish that are set leave a trace: Google with KnownUid "u1" becomes
        /// "Google known=u1".
        /// </summary>
        public Task<IdentityUser> SignInAsync(AuthProviderType provider, LoginWish wish) =>
            Open(
                $"{provider}{(wish.KnownUid is { } known ? " known=" + known : "")}"
                    + $"{(wish.SourceUid is { } source ? " source=" + source : "")}"
                    + $"{(wish.DeletionRecoveryUid is { } gone ? " recovers=" + gone : "")}"
            );

        public Task<IdentityUser> LinkAsync(
            AuthProviderType provider,
            IdentityUser player,
            AuthAttemptDiagnostics? diagnostic
        ) => Open($"link {provider}");

        public Task RefreshAsync(IdentityUser? player) => Task.FromException(new HttpRequestException("Away."));

        public bool IsOffered(AuthProviderType provider) => true;

        Task<IdentityUser> Open(string page)
        {
            Opened += page;
            return Task.FromResult(new IdentityUser("x", _ => Task.FromResult<string?>("")));
        }
    }
}
