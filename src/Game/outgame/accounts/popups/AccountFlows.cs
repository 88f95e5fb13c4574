using Engine;
using OutGame.Analytics;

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

    static AuthManager Auth => AuthManager.Instance;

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
        AccountEnd<LinkResult> end = await Wait(new AccountLinking(Auth, provider).Run(succeed));
        switch (end.Outcome.Outcome)
        {
            case LinkOutcome.Success or LinkOutcome.Canceled:
                break;
            case LinkOutcome.Conflict:
                OfferOther(provider);
                break;
            default:
                tell(end.Told);
                break;
        }
    }

    public async Task Restore(AuthProviderType provider)
    {
        string? left = AuthRuntimeContext.Instance.FirebaseUid;
        RtWait? told = RetentionTelemetry.OnAccountRestoreStarted();
        AccountEnd<RestoreExistingAccountOutcome> end = await Wait(
            new AccountRestoring(Auth, provider, left).Run(succeed)
        );
        RetentionTelemetry.OnAccountRestoreEnded(told, $"{end.Outcome}");
        if (end.Restart is not null)
            return;
        if (end.Outcome != RestoreExistingAccountOutcome.Canceled)
            tell(end.Told);
        // Another account may be signed in by now, or none.
        Game.Current.Scenes.Find<PlayerCard>()?.RefreshAccountButtonsForAuthState();
    }

    /// <summary>The player stays signed in while a reward is on its way to the server.</summary>
    public async Task SignOut()
    {
        AccountEnd<bool> end = await Wait(new AccountSigningOut(Auth).Run());
        if (!end.Outcome)
            tell(end.Told);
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

    static async Task<T> Wait<T>(Task<T> work)
    {
        using var wait = new SlowWait(LoadingDelaySeconds);
        return await work;
    }
}
