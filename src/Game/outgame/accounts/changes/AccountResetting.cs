using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Deletes the account at once. This is only for those who build the game: players have a month to think again.
/// </summary>
/// <param name="erases">False keeps the account, and only signs out.</param>
sealed class AccountResetting(AuthManager auth, bool erases)
    : AccountChange<bool>(auth, AccountRestartFlow.DeleteReturn, AuthRuntimeContext.Instance.FirebaseUid)
{
    protected override string Doing => "account.resetting";
    protected override bool Failed => false;
    protected override string FailedWords => "account.reset_failed";
    protected override bool IsLeaving => true;

    protected override async Task<AccountEnd<bool>> Go()
    {
        if (erases && !await Erase())
            return GiveUp(false, FailedWords, "account_not_erased");
        return LeaveAccount(true, "account_reset_signed_out");
    }

    /// <summary>Deletes the account at the server, and then its save on this device. False when it stays.</summary>
    static async Task<bool> Erase()
    {
        ServerAnswer<AuthDeleteCurrentUserResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.DeleteCurrentUserAsync(CancellationToken.None)
        );
        if (answer.Granted is null)
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.ResetLocalToDefault(validate: true, writeToDisk: false);
        // Otherwise the end of the game would write a save for the deleted account.
        save.HoldBackForGood();
        return true;
    }
}
