/*
 * Takes the session still live on this device or, without one, signs in again through the
 * provider, compares the id with the expected one, and only then hands over to the manual sign-in
 * to let the player in.
 */
namespace OutGame.Auth;

/// <summary>
/// Signs in to the account that this device remembers, and to no other one. Until that has worked, the game doesn't
/// sign in by itself any more.
/// </summary>
sealed class KnownAccountSignIn(AuthManager auth, AuthProviderType provider, string uid)
    : AccountChange<ManualSignInOutcome>(auth, AccountRestartFlow.RestoreExistingAccount, uid)
{
    protected override string Doing => "signin.preparing";
    protected override ManualSignInOutcome Failed => ManualSignInOutcome.Failed;
    protected override string FailedWords => ManualSignIn.FailedWords;
    protected override bool IsLeaving => false;
    protected override bool IsPlaying => false;

    protected override async Task<AccountEnd<ManualSignInOutcome>> Go()
    {
        Auth.RaiseSignInStarted(isAuto: false);
        // Set before the first wait, so a try that breaks off still keeps GuestSession from making
        // a new account.
        SignInMarks.Set(SignInMarks.MustProve);
        OpenChange.Aim(From);
        AuthResult result = await Auth.Service.TryRestoreCurrentFirebaseUserAsync()
            ?? await Auth.Service.ReauthenticateKnownAccountAsync(provider, From);
        // The live session may belong to another account, and a missing user fails here too.
        if (result.FirebaseUser?.UserId != From)
            return GiveUp(Failed, "signin.wrong_account", "known_account_mismatch");
        AccountEnd<ManualSignInOutcome> entry = await Auth.Manual.LetIn(result, isAuto: false);
        // A failed entry keeps its own outcome and only gains this reason.
        return entry.Outcome == ManualSignInOutcome.Success ? entry : entry.GiveUp("known_account_not_let_in");
    }

    protected override AccountEnd<ManualSignInOutcome> Explain(Exception problem) =>
        Auth
            .Manual.Explain(problem, provider, isAuto: false)
            .GiveUp($"known_account_exception:{problem.GetType().Name}");
}
