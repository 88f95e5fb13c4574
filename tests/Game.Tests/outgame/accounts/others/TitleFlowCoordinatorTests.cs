/*
 * Runs the title's automatic sign-in for four kinds of player and compares the checkpoint it
 * returns with the phases it announces. The player's name arranges the state beforehand: an
 * earlier account, a flag to skip, or a server that is too slow.
 */
using OutGame.Auth;
using OutGame.Boot;
using Xunit;

public sealed class TitleFlowCoordinatorTests : SigningIn
{
    [Theory]
    [InlineData("new", AutoSignInResult.DeferredGuestEntry, TitleEntryPhase.DeferredGuestEntry)]
    [InlineData("known", AutoSignInResult.Success, TitleEntryPhase.WaitingForAuthEvents)]
    [InlineData("skips", AutoSignInResult.DeferredGuestEntry, TitleEntryPhase.DeferredGuestEntry)]
    [InlineData("slow", AutoSignInResult.RetryableFailure, TitleEntryPhase.AuthRecoveryPending)]
    public void It_tells_how_the_sign_in_has_ended(string player, AutoSignInResult result, TitleEntryPhase phase)
    {
        if (player != "new")
            Join();
        using GameDriver driver = Start();
        if (player == "skips")
            AuthManager.SetSkipAutoSignInOnceFlag();
        // A delay of 1000 seconds outlasts the 31 that the flow is given below, so it must give up
        // by itself.
        driver.Server.DelaySeconds = player == "slow" ? 1000 : 0;
        var flow = new TitleFlowCoordinator(Auth);
        var told = new List<TitleEntryPhase>();
        // Subscribed before BeginAsync, because the first phase is checked too.
        flow.OnPhaseChanged += told.Add;
        Task<TitleFlowCheckpoint> reached = flow.BeginAsync(shouldAutoSignIn: true);
        driver.StepUntil(() => reached.IsCompleted, 31);
        Assert.Equal(new(phase, TermsGateDecision.Accepted, result, false), driver.Ask(_ => reached));
        Assert.Equal((TitleEntryPhase.WaitingForInitialization, phase), (told[0], told[^1]));
    }
}
