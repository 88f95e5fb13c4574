/*
 * Checks how identity tokens are fetched, kept and tied to one player. The tests warm up or ask
 * for a token through Auth.Service while the server is slow, the player leaves or the token has no
 * lifetime. The driver steps the game until an asked task ends, so delays are counted in the time
 * of the game.
 */
using OutGame.Auth;
using Xunit;

/// <summary>The tokens by which the server knows who asks.</summary>
public sealed class ProofTests : SigningIn
{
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
        // An answer after 3 seconds misses the 1 second that WarmUp allows, so a forced refresh
        // fails. Without force the token already held is enough.
        driver.Server.DelaySeconds = 3;
        Assert.False(WarmUp(forceRefresh: true));
        Assert.True(WarmUp(forceRefresh: false));
        Auth.SignOut();
        // Four seconds cover the rest of the delay, so the late answer arrives after the sign-out.
        // It must not replace the token in the old result.
        driver.Run(4);
        Assert.False(WarmUp(forceRefresh: true));
        Assert.Equal(proof, he.FirebaseIdToken);
        Assert.Null(Uid);
        Assert.Null(driver.Ask(_ => Auth.Service.TryGetCurrentIdTokenAsync(5)));

        bool WarmUp(bool forceRefresh) =>
            driver.Ask(_ => Auth.Service.WarmUpCurrentIdTokenAsync(forceRefresh, 1, "test"));
    }

    [Fact]
    public void After_a_change_of_players_each_has_his_own_token()
    {
        using GameDriver driver = Start();
        driver.SignIn();
        IdentityUser before = AuthRuntimeContext.Instance.CurrentAuth.FirebaseUser;
        Auth.SignOut();
        driver.SignIn();
        // Tokens of this server begin with the user id, so the prefix shows whose token it is.
        Assert.StartsWith(before.UserId, driver.Ask(_ => before.TokenAsync(forceRefresh: true)));
        Assert.StartsWith(Uid, driver.Ask(_ => Auth.Service.TryGetCurrentIdTokenAsync(5)));
    }

    [Fact]
    public void A_proof_that_ends_at_once_is_not_fetched_without_end()
    {
        Join();
        var server = new ScriptedServer();
        using GameDriver driver = GameDriver.Start("dim", files: Disk, server: server);
        string? uid = driver.Ask(_ => Auth.Service.TryRestoreCurrentFirebaseUserAsync())?.FirebaseUser?.UserId;
        // Each token has run out on arrival. Nine answers are queued so that a repeated fetch
        // would find one and show up as a second request.
        for (int i = 0; i < 9; i++)
            server.Answer($$"""{"ok":true,"data":{"uid":"{{uid}}","idToken":"t","expiresInSeconds":0} }""");
        Assert.True(driver.Ask(_ => Auth.Service.WarmUpCurrentIdTokenAsync(forceRefresh: true, 5, "test")));
        driver.Run(1);
        Assert.Single(server.Requests);
    }
}
