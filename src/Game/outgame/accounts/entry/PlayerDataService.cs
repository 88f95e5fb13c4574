using System.Globalization;
using Engine;

namespace OutGame.Auth;

/// <summary>Remembers the last sign-in on this device.</summary>
public sealed class PlayerDataService
{
    const string CacheKey = "player_auth_cache";

    /// <summary>Only other versions of the game write it.</summary>
    const string TermsKey = "player_terms_consent_local";

    public PlayerDataService() => LoadLocalCache();

    /// <summary>Null when this device remembers no sign-in.</summary>
    public AuthResult? CachedAuth { get; private set; }

    public AuthRecord? CachedRecord { get; private set; }
    public string? CachedFirebaseUid => CachedAuth?.FirebaseUser?.UserId ?? CachedAuth?.FirebaseUid;

    /// <summary>The last other account that was played here.</summary>
    public string? CachedPreviousFirebaseUid { get; private set; }

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    /// <param name="record">Null keeps the record that is known.</param>
    public void SetAuth(AuthResult? auth, AuthRecord? record)
    {
        CachedRecord = auth is null ? null : record ?? CachedRecord;
        CachedAuth = auth;
        SaveLocalCache();
    }

    /// <summary>Notes a sign-in; the flag tells whether it has made the account.</summary>
    public (AuthRecord Record, bool IsNewUser) UpsertAuthRecord(AuthResult auth)
    {
        string uid = auth.FirebaseUser?.UserId ?? "";
        // A second try of the same sign-in keeps its time. Without a connection there is a try each minute, and each
        // would be written to the disk.
        bool isAgain =
            auth.FirebaseUser is not null
            && auth.FirebaseUser == CachedAuth?.FirebaseUser
            && auth.Provider == CachedAuth.Provider;
        var record = new AuthRecord
        {
            provider = $"{auth.Provider}".ToLowerInvariant(),
            firebase_uid = uid,
            provider_user_id = auth.ProviderUserId ?? uid,
            email = auth.Email ?? "",
            debug_id = auth.Provider == AuthProviderType.Debug ? auth.DebugId ?? "" : "",
            last_login_utc =
                isAgain && CachedRecord is { } known
                    ? known.last_login_utc
                    : Game.Current.Clock.GetUtcNow().UtcDateTime.ToString("O", CultureInfo.InvariantCulture),
        };
        SetAuth(auth, record);
        return (record, auth.IsFirebaseUserNew);
    }

    /// <param name="saveImmediately">When false, the next change of a setting writes it.</param>
    public void ClearLocalCache(bool saveImmediately)
    {
        CachedAuth = null;
        CachedRecord = null;
        CachedPreviousFirebaseUid = null;
        Store.Delete(CacheKey);
        Store.Delete(TermsKey);
        if (saveImmediately)
            Store.Flush();
    }

    void LoadLocalCache()
    {
        if (ReadCache() is not { } cache)
            return;
        if (cache.provider.Length == 0)
        {
            ClearLocalCache(saveImmediately: false);
            return;
        }
        _ = Enum.TryParse(cache.provider, out AuthProviderType provider); // An unknown provider counts as a guest.
        CachedAuth = new()
        {
            Provider = provider,
            ProviderUserId = OrNull(cache.providerUserId),
            DebugId = OrNull(cache.debugId),
            FirebaseUid = OrNull(cache.firebaseUid),
        };
        CachedRecord = new()
        {
            provider = cache.provider.ToLowerInvariant(),
            firebase_uid = cache.firebaseUid,
            provider_user_id = cache.providerUserId,
            debug_id = cache.debugId,
            last_login_utc = cache.lastLoginUtc,
        };
        CachedPreviousFirebaseUid = OrNull(cache.previousFirebaseUid);
    }

    void SaveLocalCache()
    {
        if (CachedAuth is not { } auth)
        {
            ClearLocalCache(saveImmediately: true);
            return;
        }
        string uid = auth.FirebaseUser?.UserId ?? "";
        AuthCache? before = ReadCache();
        string previous = before?.previousFirebaseUid ?? "";
        if (before is { firebaseUid.Length: > 0 } && before.firebaseUid != uid)
            previous = before.firebaseUid;
        CachedPreviousFirebaseUid = OrNull(previous);
        Store.SetText(
            CacheKey,
            Game.Own<WireJson>()
                .Write(
                    new AuthCache
                    {
                        provider = $"{auth.Provider}",
                        providerUserId = auth.ProviderUserId ?? "",
                        debugId = auth.Provider == AuthProviderType.Debug ? auth.DebugId ?? "" : "",
                        lastLoginUtc = CachedRecord?.last_login_utc ?? "",
                        firebaseUid = uid,
                        previousFirebaseUid = previous,
                    }
                )
        );
        // Another account is written at once, or the device would still remember the old one after a crash. A new time
        // alone can wait for the next write, which saves a wait for the disk.
        if (before is null || before.firebaseUid != uid || before.provider != $"{auth.Provider}")
            Store.Flush();
    }

    /// <summary>Also null when the text can't be read. The next sign-in replaces it.</summary>
    static AuthCache? ReadCache() => StoredJson.Read<AuthCache>(CacheKey);

    static string? OrNull(string text) => text.Length == 0 ? null : text;

    /// <summary>What the device knows of a player from his last sign-in.</summary>
    public sealed class AuthRecord
    {
        public string provider = "";
        public string firebase_uid = "";
        public string provider_user_id = "";
        public string email = "";
        public string legacy_player_id = "";
        public string debug_id = "";
        public string last_login_utc = "";
    }

    /// <summary>The sign-in as the disk keeps it.</summary>
    sealed class AuthCache
    {
        public string provider = "";
        public string providerUserId = "";
        public string debugId = "";
        public string lastLoginUtc = "";
        public string firebaseUid = "";
        public string previousFirebaseUid = "";
    }
}
