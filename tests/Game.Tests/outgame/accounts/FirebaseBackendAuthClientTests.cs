/*
 * Checks the account requests of the backend client against a server that gives prepared answers
 * in order. The constructor signs in and so uses up the first answer; each test then queues its
 * own before it asks, and compares the calls, the bodies sent or the error.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class FirebaseBackendAuthClientTests : IDisposable
{
    const string Fine = """{"ok":true,"data":{"uid":"a"}}""";

    readonly ScriptedServer _server = new();
    readonly GameDriver _driver;

    public FirebaseBackendAuthClientTests()
    {
        _driver = GameDriver.Start("dim", server: _server);
        _server.Answer("""{"ok":true,"data":{"uid":"a","idToken":"t","expiresInSeconds":3600}}""");
        _driver.Ask(Game.Of<IdentityService>().SignInAnonymouslyAsync);
    }

    static IBackendAuthClient Auth => BackendClients.Auth;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_profile_is_asked_for_again_only_when_it_may_have_changed()
    {
        // Five answers serve six requests, because the second one for the profile is met from
        // memory. Accepting the terms and setting the channel each make the next one go to the
        // server again.
        for (int call = 0; call < 5; call++)
            _server.Answer(Fine);
        _driver.Ask(Auth.GetMyOpsProfileAsync);
        _driver.Ask(Auth.GetMyOpsProfileAsync);
        _driver.Ask(ct => Auth.AcceptTermsAsync(new(), ct));
        _driver.Ask(Auth.GetMyOpsProfileAsync);
        _driver.Ask(Auth.SetMyReleaseChannelAsync);
        _driver.Ask(Auth.GetMyOpsProfileAsync);
        Assert.Equal(
            ["opsGetMyProfile", "authAcceptTerms", "opsGetMyProfile", "opsSetMyReleaseChannel", "opsGetMyProfile"],
            _driver.Server.Calls.Skip(1).Select(static call => call.Function)
        );
    }

    [Fact]
    public void A_consent_that_the_server_refuses_is_an_error()
    {
        _server.Answer("""{"ok":false}""");
        Assert.Throws<BackendApiException>(() => _driver.Ask(ct => Auth.AcceptTermsAsync(new(), ct)));
    }

    [Fact]
    public void Without_a_consent_an_empty_one_is_sent()
    {
        _server.Answer(Fine);
        _driver.Ask(ct => Auth.AcceptTermsAsync(null, ct));
        Assert.Equal(
            """{"acceptedTermsVersion":"","acceptedPrivacyVersion":"","marketingAccepted":false"""
                + ""","marketingAcceptedVersion":""}""",
            _server.Bodies[^1]
        );
    }

    /// <summary>
    /// An answer without data, an answer that is JSON null and one that can't be parsed each get
    /// their own message, so that none is taken for an account without a save.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":true,"data":{"ok":true,"hasSaveState":true}}""", null)]
    [InlineData("""{"ok":true}""", "restorable summary data null; rawPrefix={\"ok\":true}")]
    [InlineData("null", "restorable summary envelope null; rawPrefix=null")]
    [InlineData("""{"ok":false}""", "no error message")]
    [InlineData("<p>\r\n</p>", "restorable summary envelope parse failed: ")]
    public void Whether_an_account_is_worth_restoring_is_never_guessed(string answer, string? mistake)
    {
        _server.Answer(answer);
        Exception? failure = Record.Exception(() =>
            Assert.True(_driver.Ask(Auth.GetRestorableAccountSummaryAsync).hasSaveState)
        );
        // Without an expected mistake this compares with an empty text and passes, so the next
        // line decides whether there was a failure.
        Assert.StartsWith(mistake ?? "", failure?.Message ?? "");
        Assert.Equal(mistake is null, failure is null);
        // The parser's own words stand in the middle, so just the start and the end are compared.
        // The line break of two characters becomes two spaces in the quoted answer.
        if (mistake?.EndsWith("failed: ") == true)
            Assert.EndsWith("; rawPrefix=<p>  </p>", failure.Message);
    }
}
