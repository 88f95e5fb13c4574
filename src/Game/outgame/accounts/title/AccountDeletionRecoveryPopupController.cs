using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

public enum AccountDeletionRecoveryDecision
{
    Recover = 0,
    KeepDeletion = 1,
}

/// <summary>
/// Asks what is to become of an account that waits for its end. It writes its answers into the guest book beside it.
/// </summary>
public sealed class AccountDeletionRecoveryPopupController : Component
{
    TaskCompletionSource<AccountDeletionRecoveryDecision>? _decision;

    GuestQuestion Question => field ??= Object.Need<GuestQuestion>();

    /// <param name="wrongAccount">He has tried, with somebody else's login.</param>
    /// <param name="problem">Why it didn't work, as he reads it; null the first time.</param>
    /// <exception cref="OperationCanceledException">The title has gone, or somebody asks again.</exception>
    public Task<AccountDeletionRecoveryDecision> RequestDecisionAsync(
        AccountDeletionRecoveryState.Marker marker,
        bool wrongAccount,
        string? problem = null
    )
    {
        _decision?.TrySetCanceled();
        TaskCompletionSource<AccountDeletionRecoveryDecision> decision = _decision = new(
            TaskCreationOptions.RunContinuationsAsynchronously
        );
        string body = wrongAccount
            ? Get("UI_Account_DeletionRecoveryWrongAccount_Info")
            : problem ?? Get("title.deletion.keep_info");
        Question.Ask(
            Get("UI_Account_DeletionRequested_Title"),
            new(Get("title.deletion.keep"), body, Get("UI_Account_RecoverDeletion_Name"), () =>
                decision.TrySetResult(AccountDeletionRecoveryDecision.Recover)
            ),
            new(
                Get("title.deletion.go"),
                AccountStatusTexts.Deletion(marker.DeletionScheduledAt) ?? Get("title.deletion.go_info"),
                Get("title.new_game"),
                () => decision.TrySetResult(AccountDeletionRecoveryDecision.KeepDeletion)
            )
        );
        return decision.Task;
    }

    public void HideImmediate() => Question.Hide();

    protected override void Destroyed() => _decision?.TrySetCanceled();

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
