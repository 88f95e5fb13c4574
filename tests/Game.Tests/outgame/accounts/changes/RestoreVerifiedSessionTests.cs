/*
 * Arms RestoreVerifiedSession for the player who is signed in, lets some seconds pass, and sees
 * from the server's calls whether TryAutoSignInAsync trusted it or asked again.
 */
using OutGame.Auth;
using Xunit;

/// <summary>The first start after an account was brought back.</summary>
public sealed class RestoreVerifiedSessionTests
{
    [Theory]
    [InlineData(5, null, true, false)]
    [InlineData(61, null, true, true)]
    [InlineData(5, "somebody else", false, false)]
    public void For_a_minute_the_server_is_not_asked_again(float seconds, string? target, bool isIn, bool isAsked)
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.SignIn();
        string uid = AuthRuntimeContext.Uid;
        RestoreVerifiedSession.Arm(uid, AuthRuntimeContext.Instance.CurrentAuth.FirebaseIdToken, termsAccepted: true);
        Assert.True(RestoreVerifiedSession.IsTermsAcceptedFor(uid));
        Assert.False(RestoreVerifiedSession.IsActiveFor("other"));
        driver.Run(seconds);
        if (target is not null)
        {
            // Begins a restore whose target is not the player who is signed in. Even within the
            // minute the sign-in must then fail, without a call to the server, and the change must
            // be over afterwards.
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.RestoreExistingAccount,
                uid,
                requiresCloudSnapshot: false
            );
            AccountRestartCoordinator.SetTargetUid(target);
        }
        // SignIn may have asked already, so only calls that come after this count.
        int before = Asked(driver);
        Assert.Equal(
            isIn ? AutoSignInResult.Success : AutoSignInResult.Failed,
            driver.Ask(_ => AuthManager.Instance.TryAutoSignInAsync())
        );
        // After 5 seconds the count stays as it was, after 61 it grows.
        Assert.Equal((isAsked, false), (Asked(driver) > before, AccountRestartCoordinator.IsAccountTransitionActive()));
        AuthManager.ClearAccountBoundaryProcessCaches("test", clearRestoreVerifiedSession: true);
        Assert.False(RestoreVerifiedSession.IsActiveFor(uid));
    }

    static int Asked(GameDriver driver) =>
        driver.Server.Calls.Count(static call => call.Function == "gameAuthBootstrapUser");
}
