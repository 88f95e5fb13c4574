using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// The minute after an account was brought back to this device. The game begins anew for it, and what was just found
/// out about the account needn't be asked a second time.
/// </summary>
public static class RestoreVerifiedSession
{
    static readonly TimeSpan _lasts = TimeSpan.FromMinutes(1);

    static AccountPassage Passage => Game.Own<AccountPassage>();

    public static void Arm(string fullUid, string? idToken, bool termsAccepted) =>
        Passage.Restored = new(fullUid, idToken, termsAccepted, Game.Current.Clock.GetUtcNow());

    public static bool IsActiveFor(string uid) => Find(uid) is not null;

    /// <summary>Null for anybody else.</summary>
    public static string? PeekIdToken(string uid) => Find(uid)?.IdToken;

    public static bool IsTermsAcceptedFor(string? uid) => Find(uid) is { AreTermsAccepted: true };

    /// <summary>For the log.</summary>
    public static string CurrentUidSuffix() =>
        Passage.Restored is { } known ? DurableOutboundQueue.UidSuffix(known.Uid) : "<none>";

    public static void Clear() => Passage.Restored = null;

    static RestoredAccount? Find(string? uid) =>
        Passage.Restored is { } known && known.Uid == uid && Game.Current.Clock.GetUtcNow() - known.At <= _lasts
            ? known
            : null;
}

sealed record RestoredAccount(string Uid, string? IdToken, bool AreTermsAccepted, DateTimeOffset At);
