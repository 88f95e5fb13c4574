using Engine;
using OutGame.Analytics;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Links or changes the account once the player has chosen a login. He is always told how that has ended, unless he has
/// cancelled it himself.
/// </summary>
/// <param name="succeed">Gets the message after a success, and the action that begins the game anew.</param>
sealed class AccountFlows(Action<string> tell, Action<string, Action> succeed)
{
    const float LoadingDelaySeconds = 0.2f,
        MessageSeconds = 3.5f;

    /// <summary>
    /// Tells each ending in one line over the game. After a success the game begins anew at once, and the next one
    /// shows the line.
    /// </summary>
    public static AccountFlows Short => new(Say, static (message, restart) =>
        {
            Game.Own<AccountPassage>().Message = message;
            restart();
        });

    /// <summary>
    /// Shows the message that the last game had no time to show. If this one has no time either, the next one does.
    /// </summary>
    public static void SayWhatIsLeft()
    {
        if (Game.Current.Application.RestartScene is not null)
            return;
        AccountPassage passage = Game.Own<AccountPassage>();
        if (passage.Message is { } message)
            Say(message);
        passage.Message = null;
    }

    public async Task Link(AuthProviderType provider)
    {
        AuthManager auth = AuthManager.Instance;
        (LinkOutcome outcome, _) = await Listen(
            async () => (await auth.LinkAsync(provider)).Outcome,
            LinkOutcome.Failed
        );
        switch (outcome)
        {
            case LinkOutcome.Success:
                succeed(Get(BackendEndpoints.IsElsewhere ? "account.linked" : "account.linked_here"), () =>
                    auth.RestartToTitleAfterAccountChange(null)
                );
                break;
            case LinkOutcome.Canceled:
                break;
            case LinkOutcome.Conflict:
                OfferOther(provider);
                break;
            case LinkOutcome.AlreadyInFlight:
                tell(AuthUiMessages.RequestAlreadyInFlight);
                break;
            case LinkOutcome.Timeout:
                tell(AuthUiMessages.RequestDelayed);
                break;
            default:
                tell(
                    GoogleCredentialManagerSignIn.LastErrorCode switch
                    {
                        GoogleCredentialManagerSignIn.CommitPending => AuthUiMessages.RequestAlreadyInFlight,
                        GoogleCredentialManagerSignIn.CommitTimeout => AuthUiMessages.RequestDelayed,
                        _ => AuthUiMessages.RequestFailed,
                    }
                );
                break;
        }
    }

    public async Task Restore(AuthProviderType provider)
    {
        AuthManager auth = AuthManager.Instance;
        string? left = AuthRuntimeContext.Instance.FirebaseUid;
        RtWait? told = RetentionTelemetry.OnAccountRestoreStarted();
        (RestoreExistingAccountOutcome outcome, string? why) = await Listen(
            () => auth.RestoreExistingAccountAsync(provider, left),
            RestoreExistingAccountOutcome.Failed
        );
        RetentionTelemetry.OnAccountRestoreEnded(told, $"{outcome}");
        // Another account may be signed in by now, or none.
        if (outcome is not (RestoreExistingAccountOutcome.Success or RestoreExistingAccountOutcome.PendingDeletion))
            Game.Current.Scenes.Find<PlayerCard>()?.RefreshAccountButtonsForAuthState();
        switch (outcome)
        {
            case RestoreExistingAccountOutcome.Success:
                succeed(Get("account.restored"), () => auth.RestartToTitleAfterAccountChange(left));
                break;
            case RestoreExistingAccountOutcome.PendingDeletion:
                auth.RestartToTitleKeepingSession("restore_pending_deletion");
                break;
            case RestoreExistingAccountOutcome.Canceled:
                break;
            case RestoreExistingAccountOutcome.SameAccountNoop:
                tell(AuthUiMessages.AlreadyCurrentAccount);
                break;
            case RestoreExistingAccountOutcome.DuplicateInFlight or RestoreExistingAccountOutcome.CommitPending:
                tell(AuthUiMessages.RequestAlreadyInFlight);
                break;
            case RestoreExistingAccountOutcome.Timeout:
                tell(AuthUiMessages.RequestDelayed);
                break;
            default:
                tell(why ?? AuthUiMessages.RequestFailed);
                break;
        }
    }

    /// <summary>The player stays signed in while a reward is on its way to the server.</summary>
    public async Task SignOut()
    {
        AuthManager auth = AuthManager.Instance;
        (bool hasLeft, string? why) = await Listen(Leave, false);
        if (!hasLeft)
            tell(why ?? AuthUiMessages.RequestFailed);

        async Task<bool> Leave()
        {
            await auth.SignOutAndReloadAsync();
            return Game.Current.Application.RestartScene is not null;
        }
    }

    /// <summary>
    /// The login already belongs to another account. Offers to change to that one, and says what becomes of this one.
    /// </summary>
    void OfferOther(AuthProviderType provider)
    {
        AccountDeletionConfirmPopup question = Popups.Get<AccountDeletionConfirmPopup>();
        question.SetTitle("", "account.manage");
        question.SetConfirmButtonLabel("", "signin.account");
        question.SetComposedDescription("", "UI_Auth_LoginAlreadyInUse_Info", "account.restore.guest_left", null);
        question.Open(() => GoOver(provider).Watch("going over to another account"), null);
    }

    async Task GoOver(AuthProviderType provider)
    {
        KeptProof proof = Game.Own<KeptProof>();
        proof.IsMeant = true;
        try
        {
            await Restore(provider);
        }
        finally
        {
            proof.IsMeant = false;
        }
    }

    /// <summary>The message waits for the player, whose browser may still lie over the game.</summary>
    static void Say(string message)
    {
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        hub.ShowSystemMessage(message, MessageSeconds);
        hub.systemMessageUI.WaitsForPlayer = true;
    }

    /// <summary>Also returns the last message that was told meanwhile, since it explains a failure best.</summary>
    static async Task<(T Outcome, string? Why)> Listen<T>(Func<Task<T>> work, T failure)
    {
        string? why = null;
        AuthManager.Instance.OnStatusChanged += Hear;
        try
        {
            return (await Wait(work()), why);
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] a change of the account has failed unexpectedly: {problem.GetType().Name}");
            return (failure, why);
        }
        finally
        {
            AuthManager.Instance.OnStatusChanged -= Hear;
        }

        void Hear(string status) => why = status;
    }

    static async Task<T> Wait<T>(Task<T> work)
    {
        using var wait = new SlowWait(LoadingDelaySeconds);
        return await work;
    }

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
