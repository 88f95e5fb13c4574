using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Changes to another account by the short way: it is signed in first and checked afterwards. This is for others who
/// build on the game. Its own pages take the way through <see cref="AccountRestoring"/>, which checks it first.
/// </summary>
/// <inheritdoc cref="AccountRestoring"/>
sealed class AccountSwapping(AuthManager auth, AuthProviderType target, string? from)
    : AccountChange<bool>(auth, AccountRestartFlow.SwapExistingAccount, from)
{
    protected override string Doing => "account.swapping";
    protected override bool Failed => false;
    protected override string FailedWords => "account.swap_failed";
    protected override bool IsLeaving => true;
    protected override bool NeedsSaveOfTarget => true;

    protected override async Task<AccountEnd<bool>> Go()
    {
        AuthResult result = await Auth.Service.SignInWithExistingCredentialAsync(
            target,
            requireRestorableDataPreflight: false,
            expectedSourceUid: null,
            deletionRecoveryTargetUid: null
        );
        string uid = result.FirebaseUser?.UserId ?? throw new InvalidOperationException("Nobody was signed in.");
        OpenChange.Aim(uid);
        Task<AccountStatusGetResponse?> asked = OtherAccount.AskStatus(uid);
        await Task.WhenAll(ServerSignIn.TryRegister(result), asked);
        AccountStatusGetResponse? status = await asked;
        if (status?.status is not (null or AccountStatusValues.Normal))
        {
            await OtherAccount.Report(From, uid);
            return GiveUp(false, "UI_Auth_AccountUnavailable_Info", "swap_inactive_status");
        }
        if (await OtherAccount.WhyNoGame() is { } lacking)
            return GiveUp(false, lacking, "swap_no_restorable_data");
        await OtherAccount.Enter(Auth, result, status);
        await OtherAccount.Report(From, uid);
        return BeginAnew(true, "account.swapped", () => AuthRestarts.AfterAccountChange(From));
    }
}
