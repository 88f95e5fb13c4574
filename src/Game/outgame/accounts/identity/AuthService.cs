/*
 * Signs players in, links logins and restores sessions, and turns the resulting user into an
 * AuthResult. The public sign-in and link methods first refuse to start while an overdue sign-in
 * is pending, then get a user from the identity service or the game's IAccountLogins, and
 * BuildAuthResult makes the result and remembers it in _current. Events of the identity service
 * keep that result's token fresh and drop it when nobody is signed in. The pending state lives in
 * CredentialCommits, which the static members also reach; the session that the rest of the game
 * reads lives in AuthRuntimeContext.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

namespace OutGame.Auth;

/// <inheritdoc/>
public sealed class AuthService : IAuthService
{
    const string GuestMode = "guest_new",
        RestoreMode = "cached_guest_restore";
    /// <summary>
    /// Seconds to wait for a token. The lower bound replaces any shorter wait that a caller asks
    /// for, so 0 or a negative number becomes 0.1.
    /// </summary>
    const double TokenSeconds = 5,
        ShortestTokenSeconds = 0.1;

    /// <summary>
    /// When this runs out, only the waiting ends. The request goes on and CredentialCommits holds
    /// it as pending.
    /// </summary>
    static readonly TimeSpan _guestLimit = TimeSpan.FromSeconds(6);

    readonly IdentityService _identity = Game.Of<IdentityService>();
    /// <summary>
    /// The last result that BuildAuthResult made; null before the first and after a sign-out.
    /// RefreshTokenAsync compares against it to notice that the player has changed while it waited.
    /// </summary>
    AuthResult? _current;

    public AuthService()
    {
        _identity.IdTokenChanged += RefreshToken;
        _identity.StateChanged += FollowState;
    }

    /// <summary>A sign-in took too long and goes on. No other one may begin meanwhile.</summary>
    public static bool HasPendingCredentialCommit => Commits.IsPending;

    /// <summary>
    /// Looked up at each use, so a game without logins can still have guests and fails only when a
    /// login is really needed.
    /// </summary>
    static IAccountLogins Logins =>
        Game.Find<IAccountLogins>() ?? throw new InvalidOperationException("This game has no page for logins.");
    static CredentialCommits Commits => Game.Own<CredentialCommits>();

    /// <summary>The sign-in that has ended too late. It stays until it is cleared.</summary>
    public static CompletedCredentialCommit? PeekCompletedCredentialCommit() => Commits.Completed;

    /// <summary>
    /// Removes the pending sign-in only if it is this very task, so a caller with an older task
    /// can't release a newer one. Until this is called, new sign-ins are refused, even if the late
    /// one has ended.
    /// </summary>
    public static void ClearCommitPendingIfMatch(Task commitTask) => Commits.ClearIfMatch(commitTask);

    /// <summary>Whether the player proves on a page in his browser that the account is his.</summary>
    internal static bool HasLogin(AuthProviderType provider) =>
        provider is not (AuthProviderType.Guest or AuthProviderType.Debug) && Enum.IsDefined(provider);

    /// <summary>The provider's name at the server; empty for guests.</summary>
    public static string MapFirebaseProvider(AuthProviderType provider) =>
        HasLogin(provider) ? $"{provider}".ToLowerInvariant() : "";

    /// <summary>How the account signs in. With several logins, the first kind counts.</summary>
    public static AuthProviderType InferProviderForUi(IdentityUser? user) =>
        user is { IsAnonymous: false }
            ? Enum.GetValues<AuthProviderType>().FirstOrDefault(provider => LoginOf(user, provider) is not null)
            : AuthProviderType.Guest;

    public async Task<AuthResult> SignInAsync(AuthProviderType providerType, string? debugId)
    {
        // This comes before any request, since the overdue sign-in may still change who plays.
        EnsureNothingPending();
        switch (providerType)
        {
            case AuthProviderType.Guest:
                return await BuildAuthResult(AuthProviderType.Guest, await SignInAnonymouslyWithGuardAsync(GuestMode));
            // Takes Google and Apple. A number outside the enum isn't a login either and falls
            // through to the exception below.
            case var login when HasLogin(login):
                // The default wish has no expected account and MustExist is false, so whichever
                // account the login opens will do.
                return await SignInWithLoginAsync(login, default);
            case AuthProviderType.Debug:
                ArgumentException.ThrowIfNullOrEmpty(debugId);
                // This path doesn't go through CredentialCommits, so it has no time limit and
                // never becomes pending.
                return await BuildAuthResult(
                    AuthProviderType.Debug,
                    await _identity.SignInAnonymouslyAsync(CancellationToken.None),
                    debugId
                );
            default:
                throw new ArgumentOutOfRangeException(nameof(providerType), providerType, "This is no way to sign in.");
        }
    }

    public async Task<AuthResult> ReauthenticateKnownAccountAsync(AuthProviderType providerType, string? expectedUid)
    {
        if (string.IsNullOrWhiteSpace(expectedUid))
            throw new AuthExistingAccountPreflightException("Known account UID is missing.");
        EnsureNothingPending();
        // KnownUid becomes the wish's ExactUid, so a login that opens another account is refused
        // instead of replacing the remembered one.
        return HasLogin(providerType)
            ? await SignInWithLoginAsync(providerType, new(KnownUid: expectedUid))
            : throw new ArgumentException(
                "Known-account reauthentication requires Google or Apple.",
                nameof(providerType)
            );
    }

    public async Task<AuthResult> LinkAsync(AuthProviderType target, AuthAttemptDiagnostics? diagnostic = null)
    {
        diagnostic?.Mark(AuthAttemptDiagnostics.Stage.ServiceEntry);
        EnsureNothingPending();
        IdentityUser player = _identity.CurrentUser
            ?? throw new InvalidOperationException("LinkAsync requires a signed-in user.");
        diagnostic?.Session(() => player);
        AuthProviderType known = InferProviderForUi(player);
        if (HasLogin(known))
        {
            // The login is there already, so the result is made from the current user without a
            // page or a token. A player known by Google who asks for Google gets this result; if
            // he asks for Apple, linked is null and the call throws.
            AuthResult? linked = known == target ? await BuildRestoredSessionResultAsync(player) : null;
            return linked ?? throw new InvalidOperationException("LinkAsync: account is already explicitly linked.");
        }
        return HasLogin(target)
            ? await BuildAuthResult(target, await Logins.LinkAsync(target, player, diagnostic))
            : throw new ArgumentException($"Cannot link {target}", nameof(target));
    }

    public async Task<AuthResult> SignInWithExistingCredentialAsync(
        AuthProviderType target,
        bool requireRestorableDataPreflight,
        string? expectedSourceUid,
        string? deletionRecoveryTargetUid
    )
    {
        EnsureNothingPending();
        if (requireRestorableDataPreflight && string.IsNullOrWhiteSpace(expectedSourceUid))
            throw new AuthExistingAccountPreflightException(
                "Existing-account restore requires the protected source UID."
            );
        // The player may have changed since the caller read the id. Going on would protect the
        // wrong account as the source.
        if (requireRestorableDataPreflight && _identity.CurrentUser?.UserId != expectedSourceUid)
            throw new AuthExistingAccountPreflightException(
                "Firebase source session changed during existing-account preflight."
            );
        if (!HasLogin(target))
            throw new ArgumentException($"Cannot swap to {target}", nameof(target));
        // MustExist holds with or without the preflight. Without it, SourceUid stays null and
        // expectedSourceUid has no effect.
        return await SignInWithLoginAsync(
            target,
            new(
                SourceUid: requireRestorableDataPreflight ? expectedSourceUid : null,
                DeletionRecoveryUid: deletionRecoveryTargetUid,
                MustExist: true
            )
        );
    }

    public async Task<AuthProviderType> RefreshLinkedProvidersAsync()
    {
        IdentityUser player = _identity.CurrentUser
            ?? throw new InvalidOperationException("RefreshLinkedProvidersAsync requires a signed-in user.");
        try
        {
            if (Game.Find<IAccountLogins>() is { } logins)
                await logins.RefreshAsync(player);
            // The logins are asked for first, then a new token is forced. If either step throws,
            // the method still answers from what is known.
            await player.TokenAsync(forceRefresh: true);
        }
        catch (Exception problem)
        {
            Log.Warning($"[auth] the logins of the account could not be read: {problem.GetType().Name}");
        }
        // The user is read again because he may have changed during the waits. If nobody is signed
        // in by now, the answer is Guest.
        return InferProviderForUi(_identity.CurrentUser);
    }

    public async Task<AuthResult?> TryRestoreSessionAsync(AuthResult? cachedAuth)
    {
        if (cachedAuth is null)
            return null;
        AuthProviderType provider = cachedAuth.Provider;
        IdentityUser? user = _identity.CurrentUser;
        // Only a guest can be brought back without a page. For a remembered login without a
        // current user the result is null, and the player has to sign in himself.
        if (user is null && provider == AuthProviderType.Guest)
        {
            // A new account in place of the old one would cost the player all that he has on the server.
            string? known = cachedAuth.FirebaseUser?.UserId ?? cachedAuth.FirebaseUid;
            // Only when the cache holds no id at all is a new guest made. With an id, the
            // account's own key is tried, and null means that it is gone.
            user = known is null
                ? await SignInAnonymouslyWithGuardAsync(RestoreMode)
                : await _identity.SignInAgainAsync(known, CancellationToken.None);
            if (user is null)
                Log.Warning($"[auth] this device has lost the key of {DurableOutboundQueue.UidSuffix(known)}");
        }
        return user is null
            ? null
            : await BuildAuthResult(provider, user, cachedAuth.DebugId, cachedAuth.ProviderUserId);
    }

    public void SignOut()
    {
        _identity.SignOut();
        // The session is cleared here in every case, whereas FollowState spares it while a sign-in
        // is pending or the account is being changed.
        _current = null;
        AuthRuntimeContext.Instance.ClearSession();
    }

    public Task<AuthResult?> TryRestoreCurrentFirebaseUserAsync() =>
        BuildRestoredSessionResultAsync(_identity.CurrentUser);

    public async Task<AuthResult?> BuildRestoredSessionResultAsync(IdentityUser? user)
    {
        if (user is null)
            return null;
        // No token is fetched, so this doesn't wait for the server. The token is empty until
        // RefreshTokenAsync fills it in.
        return await BuildAuthResult(InferProviderForUi(user), user, fetchToken: false);
    }

    public async Task<string?> TryGetCurrentIdTokenAsync(double timeoutSeconds) =>
        _identity.CurrentUser is { } user
            ? await GetIdToken(user, forceRefresh: false, timeoutSeconds, "RestoreCapture")
            : null;

    public async Task<bool> WarmUpCurrentIdTokenAsync(bool forceRefresh, double timeoutSeconds, string diagTag)
    {
        if (_identity.CurrentUser is { } user)
            return !string.IsNullOrEmpty(await GetIdToken(user, forceRefresh, timeoutSeconds, diagTag));
        Log.Warning($"[AuthTokenWarmup] skipped tag={diagTag} reason=no_current_user");
        return false;
    }

    async Task<AuthResult> SignInWithLoginAsync(AuthProviderType provider, LoginWish wish) =>
        await BuildAuthResult(provider, await Logins.SignInAsync(provider, wish));

    static void EnsureNothingPending()
    {
        if (!HasPendingCredentialCommit)
            return;
        // The code is set before the throw, so it can already be read when the exception arrives.
        GoogleCredentialManagerSignIn.LastErrorCode = GoogleCredentialManagerSignIn.CommitPending;
        throw new AuthCommitPendingException("Previous credential commit is still being reconciled.");
    }

    async Task<IdentityUser> SignInAnonymouslyWithGuardAsync(string mode)
    {
        const string Stage = "guest_commit";
        // Taken from the game's clock, the same one that CredentialCommits measures the limit
        // with.
        TimeSpan begun = Game.Current.Clock.SinceStart;
        StartupRetryTelemetry.MarkAuthStagePending($"{Stage}:{mode}");
        try
        {
            return await Commits.Await(
                _identity.SignInAnonymouslyAsync(CancellationToken.None),
                _guestLimit,
                SignInPurpose.Guest,
                mode,
                null
            );
        }
        catch (AuthCommitTimeoutException)
        {
            StartupRetryTelemetry.AuthTimeout(
                Stage,
                "guest",
                (long)(Game.Current.Clock.SinceStart - begun).TotalMilliseconds,
                mode
            );
            // The exception goes on to the caller after the report. By now the request is noted as
            // pending, so the next sign-in meets EnsureNothingPending.
            throw;
        }
    }

    /// <summary>
    /// _current changes only after the token has come or its wait of 5 seconds is over; until then
    /// the earlier result stands. A missing token becomes an empty string and doesn't fail the
    /// sign-in. ProviderUserId is the given id, else that of the matching login, else the account's
    /// own, as for a guest. An account counts as new if its creation and last sign-in times are
    /// equal, or if it has no times.
    /// </summary>
    async Task<AuthResult> BuildAuthResult(
        AuthProviderType provider,
        IdentityUser user,
        string? debugId = null,
        string? providerUserId = null,
        bool fetchToken = true
    ) =>
        _current = new()
        {
            Provider = provider,
            FirebaseUser = user,
            FirebaseIdToken = fetchToken
                ? await GetIdToken(user, forceRefresh: false, TokenSeconds, "BuildAuthResult") ?? ""
                : "",
            LegacyPlayerId = "",
            ProviderUserId = !string.IsNullOrEmpty(providerUserId)
                ? providerUserId
                : LoginOf(user, provider)?.UserId ?? user.UserId,
            Email = user.Email,
            DebugId = debugId,
            IsFirebaseUserNew = user.Metadata is not { } times || times.Created == times.LastSignIn,
        };

    /// <summary>Null when no token came in time. A late one is ignored.</summary>
    static Task<string?> GetIdToken(IdentityUser user, bool forceRefresh, double timeoutSeconds, string tag) =>
        Patience.ForToken(
            user.TokenAsync(forceRefresh),
            TimeSpan.FromSeconds(Math.Max(ShortestTokenSeconds, timeoutSeconds)),
            $"proof of who plays for {tag}"
        );

    void RefreshToken() => RefreshTokenAsync().Watch("renewing the proof of who plays");

    /// <summary>A token that comes late counts only if the same player is still signed in.</summary>
    async Task RefreshTokenAsync()
    {
        // Without a result for this very user there is nothing to renew. That is so while a
        // sign-in is still building its result, which fetches its own token.
        if (
            _identity.CurrentUser is not { } user
            || _current is not { } result
            || result.FirebaseUser?.UserId != user.UserId
        )
            return;
        string? token = await GetIdToken(user, forceRefresh: false, TokenSeconds, "AuthEventRefresh");
        // Checked again because the player may have signed out or changed during the wait. His
        // token must not end up in another player's result.
        if (string.IsNullOrEmpty(token) || result != _current || _identity.CurrentUser?.UserId != user.UserId)
            return;
        result.FirebaseIdToken = token;
        result.FirebaseUser = user;
        AuthRuntimeContext context = AuthRuntimeContext.Instance;
        // The shared session is told only if it holds this result. Otherwise it belongs to
        // something else and stays as it is.
        if (context.CurrentAuth == result)
            context.UpdateAuth(result);
    }

    void FollowState()
    {
        if (_identity.CurrentUser is not null)
        {
            RefreshToken();
            return;
        }
        // The result is dropped at once, even when the shared session is kept below, so a token
        // still on its way finds no match and is ignored.
        _current = null;
        // During a change of the account, nobody is signed in for a moment.
        if (!HasPendingCredentialCommit && !OpenChange.IsUnderWay)
            AuthRuntimeContext.Instance.ClearSession();
    }

    /// <summary>
    /// Compares with the lower-case name, such as "google" for Google. Null when the account has no
    /// login of that kind.
    /// </summary>
    static LinkedLogin? LoginOf(IdentityUser user, AuthProviderType provider) =>
        user.ProviderData.FirstOrDefault(login => login.ProviderId == MapFirebaseProvider(provider));
}
