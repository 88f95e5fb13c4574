using Engine;
using OutGame.Analytics;

namespace OutGame.Auth;

/// <summary>What follows when a player has chosen a login. Every ending says something, but for his own change of mind.</summary>
static class AccountFlows
{
    const float LoadingDelaySeconds = 0.2f, MessageSeconds = 3.5f;

    public static async Task Link(AuthProviderType provider)
    {
        if (AuthManager.InstanceOrNone is not { } auth) return;
        LinkOutcome outcome = LinkOutcome.Failed;
        try { outcome = (await Wait(auth.LinkAsync(provider))).Outcome; }
        finally
        {
            if (outcome == LinkOutcome.Success) auth.RestartToTitleAfterAccountChange(null);
            else Tell(outcome switch
            {
                LinkOutcome.Canceled => null,
                LinkOutcome.Conflict => AuthUiMessages.LoginAlreadyInUse,
                LinkOutcome.AlreadyInFlight => AuthUiMessages.RequestAlreadyInFlight,
                LinkOutcome.Timeout => AuthUiMessages.RequestDelayed,
                _ => WhyNot,
            });
        }
    }

    public static async Task Restore(AuthProviderType provider)
    {
        if (AuthManager.InstanceOrNone is not { } auth) return;
        string? left = AuthRuntimeContext.Instance.FirebaseUid, why = null;
        RestoreExistingAccountOutcome outcome = RestoreExistingAccountOutcome.Failed;
        RtWait? told = RetentionTelemetry.OnAccountRestoreStarted();
        auth.OnStatusChanged += Listen;
        try { outcome = await Wait(auth.RestoreExistingAccountAsync(provider, left)); }
        finally
        {
            auth.OnStatusChanged -= Listen;
            RetentionTelemetry.OnAccountRestoreEnded(told, $"{outcome}");
            switch (outcome)
            {
                case RestoreExistingAccountOutcome.Success: auth.RestartToTitleAfterAccountChange(left); break;
                case RestoreExistingAccountOutcome.PendingDeletion: auth.RestartToTitleKeepingSession("restore_pending_deletion"); break;
                default:
                    Tell(outcome switch
                    {
                        RestoreExistingAccountOutcome.Canceled => null,
                        RestoreExistingAccountOutcome.SameAccountNoop => AuthUiMessages.AlreadyCurrentAccount,
                        RestoreExistingAccountOutcome.DuplicateInFlight or RestoreExistingAccountOutcome.CommitPending => AuthUiMessages.RequestAlreadyInFlight,
                        RestoreExistingAccountOutcome.Timeout => AuthUiMessages.RequestDelayed,
                        // It knows best what is missing.
                        _ => why ?? AuthUiMessages.RequestFailed,
                    });
                    break;
            }
        }

        void Listen(string status) => why = status;
    }

    static string WhyNot => GoogleCredentialManagerSignIn.LastErrorCode switch
    {
        GoogleCredentialManagerSignIn.CommitPending => AuthUiMessages.RequestAlreadyInFlight,
        GoogleCredentialManagerSignIn.CommitTimeout => AuthUiMessages.RequestDelayed,
        _ => AuthUiMessages.RequestFailed,
    };

    static async Task<T> Wait<T>(Task<T> work)
    {
        LoadingWheel? wheel = PopupCanvasManager.InstanceOrNone?.loading;
        int held = wheel?.ShowIfSlow(LoadingDelaySeconds) ?? 0;
        try { return await work; }
        finally
        {
            if (wheel is { IsAlive: true }) wheel.Hide(held);
        }
    }

    static void Tell(string? message)
    {
        if (message is not null) PopupCanvasManager.InstanceOrNone?.ShowSystemMessage(message, MessageSeconds);
    }
}
