using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// The proof of who plays, from the identity service. When the service is slow or away, the last good proof serves for
/// a while. A proof that comes after somebody else has signed in is thrown away.
/// </summary>
public sealed class FirebaseAuthIdTokenProvider : IIdTokenProvider
{
    static readonly TimeSpan _idTokenTimeout = TimeSpan.FromSeconds(8);

    public string? CurrentUid => IdentityService.LiveUid;
    public string? SessionUid => AuthRuntimeContext.Instance.FirebaseUid;

    static IdentityService Identity => Game.Of<IdentityService>();

    public async Task<string?> GetAsync(bool forceRefresh, CancellationToken ct)
    {
        if (Identity.CurrentUser is not { } user)
            return null;
        ct.ThrowIfCancellationRequested();
        // This caller may give up, but others may wait for the same answer.
        string? token = await Fetch(user, forceRefresh).WaitAsync(ct);
        if (CurrentUid == user.UserId)
            return token;
        Log.Warning(
            $"[auth] a proof of {DurableOutboundQueue.UidSuffix(user.UserId)} comes too late: "
                + $"{DurableOutboundQueue.UidSuffix(CurrentUid)} is signed in"
        );
        return null;
    }

    /// <param name="reason">Not used. It only documents the call.</param>
    public static void ClearProcessCaches(string reason)
    {
        Tokens tokens = Game.Own<Tokens>();
        tokens.LastGood = null;
        tokens.Inflight = null;
    }

    /// <summary>Callers that ask for the same thing at the same time share one request.</summary>
    static Task<string?> Fetch(IdentityUser user, bool forceRefresh)
    {
        Tokens tokens = Game.Own<Tokens>();
        if (
            tokens.Inflight is { Token.IsCompleted: false } running
            && running.Uid == user.UserId
            && running.IsForced == forceRefresh
        )
            return running.Token;
        Task<string?> fetch = FetchTokenWithTimeoutAndFallbackAsync(user, forceRefresh);
        tokens.Inflight = (user.UserId, forceRefresh, fetch);
        return fetch;
    }

    static async Task<string?> FetchTokenWithTimeoutAndFallbackAsync(IdentityUser user, bool forceRefresh)
    {
        Tokens tokens = Game.Own<Tokens>();
        // A forced request means that the one we have was refused.
        string? token = forceRefresh ? null : RestoreVerifiedSession.PeekIdToken(user.UserId);
        if (string.IsNullOrEmpty(token))
            token = await Patience.ForToken(user.TokenAsync(forceRefresh), _idTokenTimeout, "new proof of who plays");
        if (!string.IsNullOrEmpty(token))
        {
            tokens.LastGood = (user.UserId, token, Game.Current.Clock.SinceStart);
            return token;
        }
        string? known = forceRefresh ? null : tokens.Reuse(user.UserId, Game.Current.Clock.SinceStart);
        if (known is not null)
            Log.Warning($"[auth] the last proof of {DurableOutboundQueue.UidSuffix(user.UserId)} serves again");
        return known;
    }

    sealed class Tokens
    {
        static readonly TimeSpan _reuseWindow = TimeSpan.FromMinutes(45);

        public (string Uid, string Token, TimeSpan Fetched)? LastGood { get; set; }

        public (string Uid, bool IsForced, Task<string?> Token)? Inflight { get; set; }

        /// <summary>Null once the proof is too old. Its age counts from the fetch, however often it is used.</summary>
        public string? Reuse(string uid, TimeSpan now) =>
            LastGood is { } last && last.Uid == uid && now - last.Fetched < _reuseWindow ? last.Token : null;
    }
}
