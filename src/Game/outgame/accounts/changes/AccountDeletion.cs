using Engine;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// Leaves an account to its deletion. The server carries that out a month after the owner has asked for it. Until then
/// he may change his mind (<see cref="AccountKeeping"/>), here or on another device. So this one keeps the key and the
/// save of the account, and whatever the server hasn't heard yet.
/// </summary>
/// <param name="uid">The account that is to be deleted.</param>
/// <param name="previous">The account that is signed in again on this device. Without one, a new game begins.</param>
/// <param name="isRequested">The server knows of it already. Otherwise it is asked first.</param>
sealed class AccountDeletion(AuthManager auth, string? uid, string? previous, bool isRequested)
    : AccountChange<bool>(auth, AccountRestartFlow.DeleteReturn, uid)
{
    protected override string Doing => "account.deleting";
    protected override bool Failed => false;
    protected override string FailedWords => "account.delete_failed";

    // He goes even if the server can't take all of that. The rest waits on this device for his return.
    protected override bool IsLeaving => false;

    /// <summary>Leaves an account of which the server knows already that it is to be deleted.</summary>
    public static Task<AccountEnd<bool>> Leave(AuthManager auth, AccountDeletionRecoveryState.Marker marker) =>
        new AccountDeletion(auth, marker.TargetUid, marker.SourceUid, isRequested: true).Run();

    protected override async Task<AccountEnd<bool>> Go()
    {
        if (!isRequested)
        {
            EnsureMayComeBack();
            await TellRest();
            await SendSave();
        }
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Written later, the save would belong to another account.
        if (save.CanSave && !await save.SaveToDisk())
            return GiveUp(false, "account.delete_no_new", "save_refused");
        // Comes last: whatever fails before, the account stays.
        string? goesAt = isRequested ? null : await Request();
        AccountEnd<bool> end = LeaveAccount(true, "keep_pending_deletion_start_fresh", keepsCalls: true);
        if (!string.IsNullOrEmpty(previous) && previous != From)
            await SignIn(previous);
        AccountDeletionRecoveryState.Clear();
        Game.Own<AccountPassage>().GoesAt = goesAt;
        return end;
    }

    /// <exception cref="InvalidOperationException">It is a guest, who could never come back to his account.</exception>
    void EnsureMayComeBack()
    {
        if (
            From is null
            || From != IdentityService.LiveUid
            || !AuthService.HasLogin(
                AuthService.InferProviderForUi(AuthRuntimeContext.Instance.CurrentAuth?.FirebaseUser)
            )
        )
            throw new InvalidOperationException("No login would bring the player back.");
    }

    /// <summary>Asks the server for the deletion.</summary>
    /// <returns>When it will happen, as the server has written it.</returns>
    /// <exception cref="InvalidOperationException">The account stays.</exception>
    async Task<string> Request()
    {
        ServerAnswer<AccountRequestDeletionResponse> said = await BackendClient.Ask(
            BackendClients.Account.RequestDeletionAsync(CancellationToken.None)
        );
        if (
            said.Granted is not { status: AccountStatusValues.DeletionRequested } answer
            || answer.uid != From
            || string.IsNullOrWhiteSpace(answer.deletionScheduledAt)
        )
            throw new InvalidOperationException($"The server has said {said}.");
        AuthRuntimeContext.Instance.OverrideAccountStatus(answer.status, null, answer.deletionScheduledAt);
        return answer.deletionScheduledAt;
    }

    /// <summary>There is no way back by now, so a failure only means that a new game begins.</summary>
    static async Task SignIn(string previous)
    {
        try
        {
            await Game.Of<IdentityService>().SignInAgainAsync(previous, CancellationToken.None);
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] the previous account could not be signed in: {problem.GetType().Name}");
        }
    }
}
