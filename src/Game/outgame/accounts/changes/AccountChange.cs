using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// One way to change the account: to link it, to leave it or to go over to another one. Each has a class, which only
/// says what is different there. One is under way at a time, and if it fails, the player keeps the account that he had.
/// </summary>
/// <typeparam name="T">How it can end.</typeparam>
/// <param name="from">The account that is left, or the only one that will do.</param>
abstract class AccountChange<T>(AuthManager auth, AccountRestartFlow flow, string? from)
{
    /// <summary>
    /// How long the player waits for his last rewards to reach the server, before he is told that he has to stay.
    /// </summary>
    const int DeliveryMilliseconds = 4000;

    protected AuthManager Auth => auth;
    protected string? From => from;

    /// <summary>The key of what the player reads meanwhile.</summary>
    protected abstract string Doing { get; }

    protected abstract T Failed { get; }

    /// <summary>How it ends while another change is under way.</summary>
    protected virtual T Busy => Failed;

    /// <summary>
    /// True when the player may not come back, so the server must have heard of all his rewards and payments first.
    /// </summary>
    protected virtual bool IsLeaving => false;

    /// <summary>
    /// False at the title, where nobody plays yet. After a failure only the sign-in is taken back there.
    /// </summary>
    protected virtual bool IsPlaying => true;

    /// <summary>This device has the save of another account, and that of the new one has to be fetched.</summary>
    protected virtual bool NeedsSaveOfTarget => false;

    public async Task<AccountEnd<T>> Run()
    {
        if (AuthService.HasPendingCredentialCommit || !AuthManager.TryBeginAccountChange())
            return new(Busy, AuthUiMessages.RequestAlreadyInFlight);
        AuthResult? before = AuthRuntimeContext.Instance.CurrentAuth;
        string? live = IdentityService.LiveUid;
        try
        {
            auth.LetPress(false);
            auth.Tell(Doing);
            AuthManager.ClearAccountBoundaryProcessCaches($"{flow}", clearRestoreVerifiedSession: true);
            AccountRestartCoordinator.BeginTransition(flow, from, NeedsSaveOfTarget);
            AccountEnd<T> end = await Try();
            if (end.GivenUp is { } reason)
            {
                AccountRestartCoordinator.FailAndRollback(reason);
                // A sign-in that took too long may still succeed. LateSignIns takes care of it then.
                if (IdentityService.LiveUid != live && !AuthService.HasPendingCredentialCommit)
                    await (IsPlaying ? auth.Recovery.Run(before, reason) : LateSignIns.BringBack(from));
            }
            return end;
        }
        finally
        {
            AuthManager.EndAccountChange();
            auth.LetPress(true);
        }
    }

    /// <summary>
    /// Makes the change. After a success the game has to begin anew, and the change ends with the sign-in there.
    /// </summary>
    protected abstract Task<AccountEnd<T>> Go();

    /// <summary>Finds the end for what <see cref="Go"/> has thrown.</summary>
    protected abstract AccountEnd<T> Explain(Exception problem);

    /// <summary>Ends with a success, or so that the next try goes on from here.</summary>
    /// <param name="told">The key of what the player reads.</param>
    protected AccountEnd<T> End(T outcome, string told) => new(outcome, auth.Tell(told));

    /// <summary>Ends so that the player keeps the account that he had.</summary>
    /// <param name="reason">For the log.</param>
    /// <inheritdoc cref="End"/>
    protected AccountEnd<T> GiveUp(T outcome, string told, string reason) => new(outcome, auth.Tell(told), reason);

    async Task<AccountEnd<T>> Try()
    {
        try
        {
            return IsLeaving && await WhyStay() is { } why ? GiveUp(Failed, why, "pending_claims") : await Go();
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] {flow} has failed: {problem.GetType().Name}");
            return Explain(problem);
        }
    }

    /// <summary>The key of what keeps the player in his account; null when nothing is lost by leaving it.</summary>
    async Task<string?> WhyStay()
    {
        int untold = await AccountScopedCacheCoordinator.TryPrepareAccountBoundaryAsync(from, DeliveryMilliseconds);
        bool isDelivered = untold == 0 && await DurableOutboundQueue.TryDeliverAsync(from, DeliveryMilliseconds);
        return isDelivered ? null
            : DurableOutboundQueue.IsWaitingForRoom(from) ? "account.rewards_need_room"
            : "account.rewards_wait";
    }
}
