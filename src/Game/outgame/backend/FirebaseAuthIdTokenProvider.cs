using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// The proof of who plays, from the identity service. When that one is slow or away, the last good one serves for a
/// while; one that comes after somebody else has signed in is thrown away.
/// </summary>
public sealed class FirebaseAuthIdTokenProvider : IIdTokenProvider
{
    static readonly TimeSpan _idTokenTimeout = TimeSpan.FromSeconds(8);

    public string? CurrentUid => IdentityService.LiveUid;
    public string? SessionUid => AuthRuntimeContext.ExistingInstance?.FirebaseUid;

    static IdentityService Identity => Game.Of<IdentityService>();

    public async Task<string?> GetAsync(bool forceRefresh, CancellationToken ct)
    {
        if (Identity.CurrentUser is not { } user)
            return null;
        ct.ThrowIfCancellationRequested();
        // Whoever waits may give up; the others still want the answer.
        string? token = await Fetch(user, forceRefresh).WaitAsync(ct);
        if (CurrentUid == user.UserId)
            return token;
        Log.Warning(
            $"[firebase][auth] idToken fetch completed after CurrentUser changed — discard token "
                + $"capturedUidSuffix={IdTokenSuffix(user.UserId)} currentUidSuffix={IdTokenSuffix(CurrentUid)}"
        );
        return null;
    }

    /// <param name="reason">For whoever reads the call.</param>
    public static void ClearProcessCaches(string reason)
    {
        Tokens tokens = Game.Own<Tokens>();
        (tokens.LastGood, tokens.Inflight) = (null, null);
    }

    /// <summary>Those who ask for the same at the same time get the same answer.</summary>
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
        Clock clock = Game.Current.Clock;
        Tokens tokens = Game.Own<Tokens>();
        Task<string?>? fetch = null;
        string suffix = IdTokenSuffix(user.UserId),
            problem;
        if (!forceRefresh && RestoreVerifiedSession.PeekIdToken(user.UserId) is { Length: > 0 } fresh)
        {
            tokens.LastGood = (user.UserId, fresh, clock.SinceStart);
            return fresh;
        }
        string? token = null;
        bool wasLate = false;
        try
        {
            token = await (fetch = user.TokenAsync(forceRefresh)).WaitAsync(_idTokenTimeout, clock);
            if (!string.IsNullOrEmpty(token))
            {
                tokens.LastGood = (user.UserId, token, clock.SinceStart);
                return token;
            }
            problem = "returned empty";
        }
        catch (TimeoutException) when (fetch is { IsCompleted: false })
        {
            AppCheckPatience.Ignore(fetch);
            wasLate = true;
            problem = $"timed out after {_idTokenTimeout.TotalSeconds:0}s";
        }
        catch (Exception failure)
        {
            problem = $"threw ({failure.GetType().Name})";
        }

        // A forced request means that the one we have was refused.
        if (!forceRefresh && tokens.Reuse(user.UserId, clock.SinceStart) is { } known)
        {
            Log.Warning(
                $"[firebase][auth] idToken fetch {problem} → reuse last-good token uidSuffix={suffix} (App Check "
                    + $"cooldown 우회)."
            );
            return known;
        }
        if (wasLate)
            Log.Warning(
                $"[firebase][auth] idToken fetch {problem} forceRefresh={forceRefresh} → fail-fast(null). (App "
                    + $"Check cooldown 가능)"
            );
        return token;
    }

    static string IdTokenSuffix(string? uid) =>
        string.IsNullOrEmpty(uid) ? "(none)"
        : uid.Length > 6 ? uid[^6..]
        : uid;

    sealed class Tokens
    {
        static readonly TimeSpan _reuseWindow = TimeSpan.FromMinutes(45);

        /// <summary>One token for all, not one for each account.</summary>
        public (string Uid, string Token, TimeSpan Fetched)? LastGood { get; set; }

        public (string Uid, bool IsForced, Task<string?> Token)? Inflight { get; set; }

        /// <summary>Counted from its fetch: using it makes it no younger.</summary>
        public string? Reuse(string uid, TimeSpan now) =>
            LastGood is { } last && last.Uid == uid && now - last.Fetched < _reuseWindow ? last.Token : null;
    }
}
