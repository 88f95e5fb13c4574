using System.Buffers.Text;
using System.Text;
using Engine;
using OutGame.Backend;
using static OutGame.Auth.AuthAttemptDiagnostics;

namespace OutGame.Auth;

/// <inheritdoc/>
/// <remarks>
/// The page in the browser only proves who the player is. Then the account of that login is checked, and until that is
/// done nothing has changed.
/// </remarks>
public sealed class AccountLogins(ILoginPage page) : IAccountLogins
{
    static readonly TimeSpan _commitLimit = TimeSpan.FromSeconds(13);

    bool _isUnderWay;

    /// <summary>The logins that the server takes. Until it has told them, only this one is offered.</summary>
    List<string> _offered = [AuthService.MapFirebaseProvider(AuthProviderType.Google)];

    static IdentityService Identity => Game.Of<IdentityService>();

    public bool IsOffered(AuthProviderType provider) => _offered.Contains(AuthService.MapFirebaseProvider(provider));

    public Task<IdentityUser> SignInAsync(AuthProviderType provider, LoginWish wish)
    {
        AuthAttemptDiagnostics? note = Begin(
            $"{AuthService.MapFirebaseProvider(provider)}_{(wish.SourceUid is null ? "signin" : "restore")}",
            () => wish.SourceUid ?? IdentityService.LiveUid
        );
        return Alone(note, isOwn: true, () => SignIn(provider, wish, note));
    }

    public Task<IdentityUser> LinkAsync(
        AuthProviderType provider,
        IdentityUser player,
        AuthAttemptDiagnostics? diagnostic
    ) => Alone(diagnostic, isOwn: false, () => Link(provider, player, diagnostic));

    public async Task RefreshAsync(IdentityUser? player)
    {
        IdentityKey? key = player is null ? null : KeyOf(player);
        IdentityLoginsResponse known = await IdentityService.Ask<IdentityLoginsResponse>(
            key?.server ?? BackendEndpoints.FunctionsBaseUrl,
            "identityListLogins",
            new IdentitySignInRequest { secret = key?.secret ?? IdentityService.NewSecret(), uid = key?.uid ?? "" },
            CancellationToken.None
        );
        _offered = known.offeredProviders;
        if (player is not null)
            Identity.Link(player.UserId, known.logins);
    }

    /// <summary>Only one login is under way at a time, since only one account can play.</summary>
    /// <param name="isOwn">The note was begun here. Otherwise the caller finishes it.</param>
    async Task<IdentityUser> Alone(AuthAttemptDiagnostics? note, bool isOwn, Func<Task<IdentityUser>> work)
    {
        if (_isUnderWay)
        {
            var refusal = new AuthCommitPendingException("Google authorization is already in flight.");
            if (isOwn)
                note?.Finish(refusal);
            throw refusal;
        }
        _isUnderWay = true;
        GoogleCredentialManagerSignIn.LastErrorCode = null;
        Exception? failure = null;
        try
        {
            return await work();
        }
        catch (Exception problem)
        {
            failure = problem;
            if (problem is AuthCommitTimeoutException)
                GoogleCredentialManagerSignIn.LastErrorCode = GoogleCredentialManagerSignIn.CommitTimeout;
            note?.Capture(problem);
            throw;
        }
        finally
        {
            _isUnderWay = false;
            if (isOwn)
                note?.Finish(failure);
        }
    }

    async Task<IdentityUser> SignIn(AuthProviderType provider, LoginWish wish, AuthAttemptDiagnostics? note)
    {
        string? source = IdentityService.LiveUid;
        IdentityLoginRequest login = Game.Own<KeptProof>().Take(AuthService.MapFirebaseProvider(provider), source)
            ?? await Prove(provider, IdentityService.NewSecret(), source, note);
        note?.Mark(Stage.CurrentAccountCheck);
        if (wish.SourceUid is { } guarded)
            LoginChecks.EnsureSource(guarded);
        // The player has chosen a login of the account that is signed in already.
        if (
            Identity.CurrentUser is { } player
            && SubjectOf(login.idToken) is { } subject
            && player.ProviderData.Any(own => own.ProviderId == login.provider && own.UserId == subject)
        )
        {
            LoginChecks.EnsureTarget(wish.ExactUid, player.UserId);
            return player;
        }
        bool mustLook = wish.ExactUid is not null || wish.SourceUid is not null || wish.MustExist;
        string? target = mustLook ? await LoginChecks.FindTarget(login, wish, source, note) : null;
        LoginChecks.EnsureUnchanged(source);
        // If the game is closed now, the next start may find that account signed in, beside the save of the last one.
        if (wish.MustExist)
            OpenChange.Aim(target);
        note?.Mark(Stage.FirebaseSignIn);
        login.uid = target ?? "";
        Task<IdentityUser> entering = Identity.SignInAsync(login);
        IdentityUser entered = await (
            wish.KnownUid is null
                ? Commit(entering, SignInPurpose.Login, "signin", target)
                : Commit(entering, SignInPurpose.Proof, $"known_account_reauth_{login.provider}", target)
        );
        note?.Mark(Stage.TargetUidCheck);
        LoginChecks.EnsureTarget(target, entered.UserId);
        return entered;
    }

    async Task<IdentityUser> Link(AuthProviderType provider, IdentityUser player, AuthAttemptDiagnostics? note)
    {
        IdentityKey key = KeyOf(player);
        IdentityLoginRequest login = await Prove(provider, key.secret, player.UserId, note);
        login.uid = player.UserId;
        note?.Mark(Stage.FirebaseLink);
        try
        {
            await Commit(LinkAtServer(key.server, login), SignInPurpose.Link, "link", null);
        }
        catch (BackendApiException refusal) when (refusal.Code == "CREDENTIAL_ALREADY_IN_USE")
        {
            Game.Own<KeptProof>().Keep(login, key.server, player.UserId);
            throw new LinkConflictException(provider, "credential-already-in-use", refusal, SubjectOf(login.idToken));
        }
        note?.Mark(Stage.TargetUidCheck);
        LoginChecks.EnsureTarget(player.UserId, IdentityService.LiveUid);
        return Identity.CurrentUser!; // Its id was just compared.
    }

    static IdentityKey KeyOf(IdentityUser player) => Identity.KeyOf(player.UserId)!; // Nobody is signed in without one.

    /// <summary>Notes the new login even when the answer comes too late for the player.</summary>
    static async Task<IdentityLoginResponse> LinkAtServer(string server, IdentityLoginRequest login)
    {
        IdentityLoginResponse linked = await IdentityService.Ask<IdentityLoginResponse>(
            server,
            "identityLinkLogin",
            login,
            CancellationToken.None
        );
        Identity.Link(linked.uid, linked.logins);
        return linked;
    }

    static Task<T> Commit<T>(Task<T> commit, SignInPurpose purpose, string mode, string? target) =>
        Game.Own<CredentialCommits>().Await(commit, _commitLimit, purpose, mode, target);

    /// <param name="secret">The proof is bound to this secret, and worth nothing without it.</param>
    async Task<IdentityLoginRequest> Prove(
        AuthProviderType provider,
        string secret,
        string? source,
        AuthAttemptDiagnostics? note
    )
    {
        note?.Mark(Stage.NativeAuthorization);
        string name = AuthService.MapFirebaseProvider(provider);
        IdentityBeginLoginResponse where = await IdentityService.Ask<IdentityBeginLoginResponse>(
            BackendEndpoints.FunctionsBaseUrl,
            "identityBeginLogin",
            new IdentityBeginLoginRequest { provider = name, secret = secret },
            CancellationToken.None
        );
        LoginChecks.EnsureUnchanged(source);
        string proof = await GoogleCredentialManagerSignIn.RequestIdTokenAsync(page, where);
        LoginChecks.EnsureUnchanged(source);
        note?.Mark(Stage.CredentialValidation);
        return new()
        {
            provider = name,
            secret = secret,
            idToken = proof,
        };
    }

    /// <summary>
    /// The provider's id of the player, as the proof says it. Only the server checks the proof. Null when it can't be
    /// read.
    /// </summary>
    static string? SubjectOf(string idToken)
    {
        try
        {
            return idToken.Split('.') is [_, var claims, ..]
                ? Game.Own<WireJson>().Read<Claims>(Encoding.UTF8.GetString(Base64Url.DecodeFromChars(claims)))?.sub
                : null;
        }
        catch (FormatException)
        {
            return null;
        }
    }

    sealed class Claims
    {
        public string? sub = null;
    }
}
