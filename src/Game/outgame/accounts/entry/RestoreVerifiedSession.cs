using Engine;

namespace OutGame.Auth;

/// <summary>
/// The minute after an account was brought back to this device. The game begins anew for it, and what was just found out about the
/// account needn't be asked a second time.
/// </summary>
public static class RestoreVerifiedSession
{
    static RestoreProof Proof => Game.Own<RestoreProof>();

    public static void Arm(string fullUid, string? idToken, bool termsAccepted) => Proof.Known = new(fullUid, idToken, termsAccepted, Game.Current.Clock.GetUtcNow());

    public static bool IsActiveFor(string? uid) => Find(uid) is not null;

    /// <summary>Null for anybody else.</summary>
    public static string? PeekIdToken(string? uid) => Find(uid)?.IdToken;

    public static bool IsTermsAcceptedFor(string? uid) => Find(uid) is { AreTermsAccepted: true };

    public static void Clear() => Proof.Known = null;

    static RestoredAccount? Find(string? uid) => Proof.Known is { } known && known.Uid == uid && Game.Current.Clock.GetUtcNow() - known.At < RestoreProof.Lasts ? known : null;
}

/// <summary>Goes through the restart, and never to the disk.</summary>
public sealed class RestoreProof
{
    internal static readonly TimeSpan Lasts = TimeSpan.FromMinutes(1);

    internal RestoredAccount? Known { get; set; }
}

sealed record RestoredAccount(string Uid, string? IdToken, bool AreTermsAccepted, DateTimeOffset At);
