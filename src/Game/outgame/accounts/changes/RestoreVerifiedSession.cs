using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Remembers for a minute what the server has said about an account that was just restored on this device. The game
/// begins anew then, and needn't ask a second time.
/// </summary>
public static class RestoreVerifiedSession
{
    static readonly TimeSpan _lasts = TimeSpan.FromMinutes(1);

    static AccountPassage Passage => Game.Own<AccountPassage>();

    public static void Arm(string fullUid, string? idToken, bool termsAccepted) =>
        Passage.Restored = new(fullUid, idToken, termsAccepted, Game.Current.Clock.GetUtcNow());

    public static bool IsActiveFor(string uid) => Find(uid) is not null;

    /// <summary>Null for any other account.</summary>
    public static string? PeekIdToken(string uid) => Find(uid)?.IdToken;

    public static bool IsTermsAcceptedFor(string? uid) => Find(uid) is { AreTermsAccepted: true };

    /// <summary>The end of the account's id, for the log.</summary>
    public static string CurrentUidSuffix() =>
        Passage.Restored is { } known ? DurableOutboundQueue.UidSuffix(known.Uid) : "<none>";

    public static void Clear() => Passage.Restored = null;

    static RestoredAccount? Find(string? uid) =>
        Passage.Restored is { } known && known.Uid == uid && Game.Current.Clock.GetUtcNow() - known.At <= _lasts
            ? known
            : null;
}

sealed record RestoredAccount(string Uid, string? IdToken, bool AreTermsAccepted, DateTimeOffset At);
