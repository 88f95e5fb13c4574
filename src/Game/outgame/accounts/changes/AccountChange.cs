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

    /// <summary>What <see cref="Go"/> has thrown, for those who have to hear of it; null if it hasn't.</summary>
    public Exception? Problem { get; private set; }

    protected AuthManager Auth => auth;
    protected string? From => from;

    /// <summary>
    /// The key of what <see cref="AuthManager.OnStatusChanged"/> tells meanwhile. The game's own pages show a wheel.
    /// </summary>
    protected abstract string Doing { get; }

    protected abstract T Failed { get; }

    /// <summary>
    /// The key of what the player reads after an exception for which <see cref="AuthException.WordsFor"/> has no words.
    /// </summary>
    protected abstract string FailedWords { get; }

    /// <summary>
    /// True when the player may not come back to this device. So the server must have heard of all his rewards and
    /// payments first, and gets a copy of his save.
    /// </summary>
    protected abstract bool IsLeaving { get; }

    /// <summary>How it ends while another change is under way.</summary>
    protected virtual T Busy => Failed;

    /// <summary>
    /// False at the title, where nobody plays yet. After a failure only the sign-in is taken back there.
    /// </summary>
    protected virtual bool IsPlaying => true;

    /// <summary>This device has the save of another account, and that of the new one has to be fetched.</summary>
    protected virtual bool NeedsSaveOfTarget => false;

    /// <summary>Makes the change. Then the game begins anew, if that belongs to it.</summary>
    /// <param name="succeed">
    /// Gets what the player has to read first, and the action that begins the game anew. Null does so at once.
    /// </param>
    public async Task<AccountEnd<T>> Run(Action<string, Action>? succeed = null)
    {
        AccountEnd<T> end = await Make();
        if (end.Restart is { } restart)
            if (succeed is null || end.Told.Length == 0)
                restart();
            else
                succeed(end.Told, restart);
        return end;
    }

    /// <summary>
    /// Makes the change for others who build on the game, and who begin it anew themselves after a success.
    /// </summary>
    public async Task<AccountEnd<T>> Make()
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
            AccountEnd<T> end = await Try();
            // A sign-in that took too long may still succeed. LateSignIns takes care of it then.
            if (end.GivenUp is { } reason && IdentityService.LiveUid != live && !AuthService.HasPendingCredentialCommit)
                await (IsPlaying ? SessionRecovery.PlayOn(auth, before, reason) : SessionRecovery.SignBackIn(from));
            return end;
        }
        finally
        {
            AuthManager.EndAccountChange();
            auth.LetPress(true);
        }
    }

    /// <summary>
    /// The change itself. It ends with one of the methods below. What it may ask the server about another account,
    /// <see cref="OtherAccount.MayAsk"/> says.
    /// </summary>
    protected abstract Task<AccountEnd<T>> Go();

    /// <summary>Finds the end for what <see cref="Go"/> has thrown.</summary>
    protected virtual AccountEnd<T> Explain(Exception problem) =>
        GiveUp(OutcomeOf(problem), AuthException.WordsFor(problem, FailedWords), $"exception:{problem.GetType().Name}");

    /// <summary>How it ends after that exception, where <typeparamref name="T"/> has a name for it.</summary>
    protected virtual T OutcomeOf(Exception problem) => Failed;

    // How a change ends.

    /// <summary>
    /// The player is in another account, or in his own with another login. The game begins anew, so that nothing of
    /// before is left in it.
    /// </summary>
    /// <param name="told">The key of what the player reads.</param>
    /// <param name="restart">One of the ways in <see cref="AuthRestarts"/>.</param>
    protected AccountEnd<T> BeginAnew(T outcome, string told, Action restart) =>
        new(outcome, auth.Tell(told)) { Restart = restart };

    /// <summary>Leaves the account for no other one. The game begins anew, and finds out who plays.</summary>
    /// <param name="reason">For the log.</param>
    /// <param name="keepsCalls">
    /// What the server hasn't heard yet waits for the player's return. Otherwise it is dropped.
    /// </param>
    protected AccountEnd<T> LeaveAccount(T outcome, string reason, bool keepsCalls = false)
    {
        auth.Leave(keepsCalls ? null : from);
        return BeginAnew(outcome, "signin.left", () => AuthRestarts.FromBoot(reason));
    }

    /// <summary>
    /// The change stays open, and the game begins anew without a word: its title says what is still to be done.
    /// </summary>
    /// <inheritdoc cref="BeginAnew"/>
    protected static AccountEnd<T> GoOnAtTitle(T outcome, Action restart) => new(outcome, "") { Restart = restart };

    /// <summary>
    /// The change stays open, and so does this game. The next try begins where this one has come to.
    /// </summary>
    /// <inheritdoc cref="BeginAnew"/>
    protected AccountEnd<T> GoOnLater(T outcome, string told) => new(outcome, auth.Tell(told));

    /// <summary>The change is over, and the player keeps the account that he had.</summary>
    /// <param name="reason">For the log.</param>
    /// <inheritdoc cref="BeginAnew"/>
    protected AccountEnd<T> GiveUp(T outcome, string told, string reason) =>
        new AccountEnd<T>(outcome, auth.Tell(told)).GiveUp(reason);

    async Task<AccountEnd<T>> Try()
    {
        try
        {
            if (IsLeaving)
            {
                if (await TellRest() is { } why)
                    return GiveUp(Failed, why, "pending_claims");
                await SendSave();
            }
            // Begins only now: whoever closes the game while that is being sent leaves no change open.
            OpenChange.Begin(flow, from, NeedsSaveOfTarget);
            return await Go();
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] {flow} has failed: {problem.GetType().Name}");
            Problem = problem;
            return Explain(problem);
        }
    }

    /// <summary>
    /// Gives the server the newest save, since the player may go on with another device. No copy can be sent any more
    /// once another account is signed in.
    /// </summary>
    protected static Task SendSave() => SaveLoadDataManager.Instance.Copies.Finish();

    /// <summary>Tells the server of the player's last rewards and payments.</summary>
    /// <returns>The key of what keeps him in his account; null when nothing is lost by leaving it.</returns>
    protected async Task<string?> TellRest()
    {
        int untold = await AccountScopedCacheCoordinator.TryPrepareAccountBoundaryAsync(from, DeliveryMilliseconds);
        bool isDelivered = untold == 0 && await DurableOutboundQueue.TryDeliverAsync(from, DeliveryMilliseconds);
        return isDelivered ? null
            : DurableOutboundQueue.IsWaitingForRoom(from) ? "account.rewards_need_room"
            : "account.rewards_wait";
    }
}
