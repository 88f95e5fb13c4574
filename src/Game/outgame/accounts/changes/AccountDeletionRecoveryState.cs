using System.Diagnostics.CodeAnalysis;
using Engine;

namespace OutGame.Auth;

/// <summary>
/// Remembers that a player has signed in to an account that is scheduled for deletion, and hasn't decided yet whether
/// he keeps it. The title asks him, even after a restart and before anybody is signed in.
/// </summary>
public static class AccountDeletionRecoveryState
{
    public const string Key = "account_deletion_pending_return";

    const int CurrentVersion = 1;

    /// <summary>True only when the mark can be read again.</summary>
    /// <param name="deletionScheduledAt">The time as the server has told it.</param>
    /// <param name="sourceUid">The account that has played on this device until then.</param>
    public static bool TrySave(
        string targetUid,
        AuthProviderType provider,
        string deletionScheduledAt,
        string? sourceUid
    )
    {
        if (string.IsNullOrWhiteSpace(targetUid) || !IsSupportedProvider(provider))
        {
            Log.Warning($"[account] no login could bring the player back: {provider}");
            return false;
        }
        var marker = new StoredMarker
        {
            version = CurrentVersion,
            targetUid = targetUid.Trim(),
            provider = provider,
            deletionScheduledAt = deletionScheduledAt,
            sourceUid = sourceUid ?? "",
        };
        return StoredJson.Write(Key, marker)
            && TryLoad(out Marker? kept)
            && kept.TargetUid == marker.targetUid
            && kept.Provider == provider
            && kept.SourceUid == marker.sourceUid;
    }

    /// <summary>A marker that can't be used is thrown away.</summary>
    public static bool TryLoad([NotNullWhen(true)] out Marker? marker)
    {
        marker = null;
        if (!Game.Of<KeyValueStore>().Has(Key))
            return false;
        if (
            StoredJson.Read<StoredMarker>(Key) is { version: CurrentVersion } stored
            && !string.IsNullOrWhiteSpace(stored.targetUid)
            && IsSupportedProvider(stored.provider)
        )
            marker = new(stored.targetUid.Trim(), stored.provider, stored.deletionScheduledAt, stored.sourceUid);
        else
            Clear();
        return marker is not null;
    }

    /// <summary>True when the disk has no marker any more.</summary>
    public static bool Clear() => StoredJson.Delete(Key);

    public static bool IsSupportedProvider(AuthProviderType provider) => AuthService.HasLogin(provider);

    /// <param name="DeletionScheduledAt">Empty when the server hasn't told the time.</param>
    /// <param name="SourceUid">Empty when no account has played before.</param>
    public sealed record Marker(
        string TargetUid,
        AuthProviderType Provider,
        string DeletionScheduledAt,
        string SourceUid
    );

    sealed class StoredMarker
    {
        public int version;
        public string targetUid = "";
        public AuthProviderType provider;
        public string deletionScheduledAt = "";
        public string sourceUid = "";
    }
}
