using OutGame.Auth;
using Xunit;

/// <summary>What is looked at before a page for logins opens.</summary>
public sealed class AccountLoginsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly Logins _logins = new();

    public AccountLoginsTests()
    {
        _driver.SignIn();
        _driver.Game.Add<IAccountLogins>(_logins);
    }

    static IAuthService Service => AuthManager.Instance.Service;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("again Google me", "", "Google known=me")]
    [InlineData("again Apple", nameof(AuthExistingAccountPreflightException), "")]
    [InlineData("again Guest me", nameof(ArgumentException), "")]
    [InlineData("link Google", "", "link Google")]
    [InlineData("link Guest", nameof(ArgumentException), "")]
    [InlineData("restore Google me", "", "Google source=me")]
    [InlineData("restore Google", nameof(AuthExistingAccountPreflightException), "")]
    [InlineData("restore Google other", nameof(AuthExistingAccountPreflightException), "")]
    [InlineData("swap Apple other", "", "Apple")]
    [InlineData("swap Debug", nameof(ArgumentException), "")]
    [InlineData("recover Google gone", "", "Google recovers=gone")]
    public void A_page_opens_only_for_what_can_be(string asked, string refusal, string opened)
    {
        string[] words = [.. asked.Split(' '), " "];
        AuthProviderType provider = Enum.Parse<AuthProviderType>(words[1]);
        string uid = words[2] == "me" ? AuthRuntimeContext.Uid : words[2];
        Task<AuthResult> Ask() =>
            words[0] switch
            {
                "again" => Service.ReauthenticateKnownAccountAsync(provider, uid),
                "link" => Service.LinkAsync(provider),
                "restore" => Service.SignInWithExistingCredentialAsync(provider, true, uid, null),
                "recover" => Service.SignInWithExistingCredentialAsync(provider, false, null, uid),
                _ => Service.SignInWithExistingCredentialAsync(provider, false, uid, null),
            };
        Exception? problem = Record.Exception(() =>
        {
            _driver.Ask(_ => Ask());
        });
        Assert.Equal(
            (refusal, opened.Replace("me", AuthRuntimeContext.Uid)),
            (problem?.GetType().Name ?? "", _logins.Opened)
        );
    }

    [Fact]
    public void While_a_sign_in_is_still_on_its_way_no_other_one_begins()
    {
        AuthManager.Instance.SignOut();
        _driver.Server.DelaySeconds = 8;
        Task<bool> first = AuthManager.Instance.TryEnsureGuestSessionAsync();
        _driver.StepUntil(() => first.IsCompleted, 6.1f);
        foreach (
            Func<Task<AuthResult>> ask in (Func<Task<AuthResult>>[])
                [
                    () => Service.SignInAsync(AuthProviderType.Google, null),
                    () => Service.LinkAsync(AuthProviderType.Google),
                    () => Service.ReauthenticateKnownAccountAsync(AuthProviderType.Google, "me"),
                    () => Service.SignInWithExistingCredentialAsync(AuthProviderType.Guest, true, "", null),
                ]
        )
            Assert.Throws<AuthCommitPendingException>(() => _driver.Ask(_ => ask()));
        Assert.Equal("", _logins.Opened);
    }

    [Fact]
    public void How_an_account_signs_in_is_told_without_an_answer_too()
    {
        _driver.Server.IsCut = true;
        Assert.Equal(AuthProviderType.Guest, _driver.Ask(_ => Service.RefreshLinkedProvidersAsync()));
        AuthManager.Instance.SignOut();
        Assert.Throws<InvalidOperationException>(() => _driver.Ask(_ => Service.RefreshLinkedProvidersAsync()));
    }

    sealed class Logins : IAccountLogins
    {
        public string Opened { get; private set; } = "";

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

        public Task RefreshAsync(IdentityUser player) => Task.FromException(new HttpRequestException("Away."));

        public bool IsOffered(AuthProviderType provider) => true;

        Task<IdentityUser> Open(string page)
        {
            Opened += page;
            return Task.FromResult(new IdentityUser("x", _ => Task.FromResult<string?>("")));
        }
    }
}
