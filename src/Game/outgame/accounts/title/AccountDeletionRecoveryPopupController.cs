using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

public enum AccountDeletionRecoveryDecision
{
    Recover = 0,
    KeepDeletion = 1,
}

/// <summary>
/// Asks whether an account that waits for its deletion is kept. The guest book beside it shows the question.
/// </summary>
public sealed class AccountDeletionRecoveryPopupController : Component
{
    TaskCompletionSource<AccountDeletionRecoveryDecision>? _decision;

    GuestQuestion Question => field ??= Object.Need<GuestQuestion>();

    /// <param name="wrongAccount">The player has tried to keep it with the login of another account.</param>
    /// <param name="problem">Why the last try has failed, in the player's language; null the first time.</param>
    /// <exception cref="OperationCanceledException">The title was left, or the question was asked anew.</exception>
    public Task<AccountDeletionRecoveryDecision> RequestDecisionAsync(
        AccountDeletionRecoveryState.Marker marker,
        bool wrongAccount,
        string? problem = null
    )
    {
        _decision?.TrySetCanceled();
        TaskCompletionSource<AccountDeletionRecoveryDecision> decision = new(
            TaskCreationOptions.RunContinuationsAsynchronously
        );
        _decision = decision;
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
