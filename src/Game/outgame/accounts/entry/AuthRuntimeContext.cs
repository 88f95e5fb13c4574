using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Analytics;

namespace OutGame.Auth;

/// <summary>The account that plays, and whether it may.</summary>
public sealed class AuthRuntimeContext
{
    public static AuthRuntimeContext Instance => Game.Own<AuthRuntimeContext>();

    /// <summary>Null before the first use of <see cref="Instance"/>.</summary>
    public static AuthRuntimeContext? ExistingInstance => Game.Find<AuthRuntimeContext>();

    /// <summary>The id of the account that plays; empty while nobody is signed in.</summary>
    public static string Uid => ExistingInstance?.FirebaseUid ?? "";

    /// <summary>Raised when an account is signed in or out, and when its logins or tokens change.</summary>
    public event Action? Changed;

    /// <summary>Null while nobody is signed in.</summary>
    public AuthResult? CurrentAuth { get; private set; }

    public PlayerDataService.AuthRecord? CurrentRecord { get; private set; }

    /// <summary>
    /// As the server last said it; one of <see cref="AccountStatusValues"/>. The times below are told as it sends them.
    /// </summary>
    public string AccountStatus { get; private set; } = AccountStatusValues.Normal;

    public string? AccountStatusReason { get; private set; }
    public string? SuspendedUntil { get; private set; }
    public string? BannedAt { get; private set; }
    public string? DeletionScheduledAt { get; private set; }

    /// <summary>Where the player can ask about his status; empty when the server names nobody.</summary>
    public string AccountContact { get; private set; } = "";

    public bool HasSession => CurrentAuth is not null;

    /// <summary>Null while nobody is signed in. <see cref="Uid"/> is empty then.</summary>
    public string? FirebaseUid => CurrentAuth?.FirebaseUser?.UserId;

    /// <summary>True when no login opens the account, and while nobody is signed in.</summary>
    public bool IsGuest => CurrentAuth?.FirebaseUser is null or { IsAnonymous: true };

    public string? LegacyPlayerId => CurrentAuth?.LegacyPlayerId;

    /// <summary>Unlike <see cref="Instance"/>, this never makes a context.</summary>
    public static bool TryGetExisting([NotNullWhen(true)] out AuthRuntimeContext? context)
    {
        context = ExistingInstance;
        return context is not null;
    }

    /// <summary>The account's status stays as it was: it is asked for anew after each sign-in.</summary>
    public void SetSession(AuthResult? auth, PlayerDataService.AuthRecord? record = null)
    {
        CurrentAuth = auth;
        CurrentRecord = record;
        RetentionTelemetry.NotifyOwnerCommitted(auth);
        Changed.Tell("account");
    }

    /// <summary>Called when the same player has a new token or another login.</summary>
    public void UpdateAuth(AuthResult auth)
    {
        CurrentAuth = auth;
        Changed.Tell("account");
    }

    public void SetAccountStatus(AccountStatusGetResponse? response)
    {
        if (response is null)
            return;
        AccountStatus = string.IsNullOrEmpty(response.status) ? AccountStatusValues.Normal : response.status;
        AccountStatusReason = response.reason;
        SuspendedUntil = response.suspendedUntil;
        BannedAt = response.bannedAt;
        DeletionScheduledAt = response.deletionScheduledAt;
        AccountContact = response.contact;
    }

    /// <summary>Takes over a status after the player's own request. A part that is null stays as it was.</summary>
    public void OverrideAccountStatus(string status, string? reason, string? deletionScheduledAt)
    {
        if (!string.IsNullOrEmpty(status))
            AccountStatus = status;
        AccountStatusReason = reason ?? AccountStatusReason;
        DeletionScheduledAt = deletionScheduledAt ?? DeletionScheduledAt;
    }

    public void ClearSession()
    {
        RetentionTelemetry.NotifyOwnerCleared();
        CurrentAuth = null;
        CurrentRecord = null;
        AccountStatus = AccountStatusValues.Normal;
        AccountStatusReason = null;
        SuspendedUntil = null;
        BannedAt = null;
        DeletionScheduledAt = null;
        AccountContact = "";
        Changed.Tell("account");
    }
}
