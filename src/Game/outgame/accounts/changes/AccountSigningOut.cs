using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>Signs out. The player may come back with his login, here or on another device.</summary>
sealed class AccountSigningOut(AuthManager auth)
    : AccountChange<bool>(auth, AccountRestartFlow.Logout, AuthRuntimeContext.Instance.FirebaseUid)
{
    protected override string Doing => "UI_Auth_RequestInProgress_Info";
    protected override bool Failed => false;
    protected override string FailedWords => "UI_Auth_RequestFailed_Info";
    protected override bool IsLeaving => true;

    protected override Task<AccountEnd<bool>> Go()
    {
        // Comes first, or a start after a power cut would take him for a new player.
        StartScene.AskWho();
        return Task.FromResult(LeaveAccount(true, "logout_signed_out"));
    }
}
