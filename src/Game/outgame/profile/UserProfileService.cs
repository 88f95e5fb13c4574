using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// How others see the player. All screens read it here; what the server accepts is seen everywhere at once.
/// </summary>
public sealed class UserProfileService(IProfileBackendClient? client = null)
{
    const string Known = "profile_known";

    Task<ProfileMineDto>? _inFlightGet;
    int _changes;

    public static UserProfileService Instance => Game.Own(static () => new UserProfileService());

    /// <summary>Null until the server has told it once.</summary>
    public ProfileMineDto? Current { get; private set; }

    public bool HasFetched => Current is not null;

    /// <summary>
    /// Until the server answers, the profile that it has told on this device before. Null if that was another player's.
    /// </summary>
    public ProfileMineDto? LastKnown
    {
        get
        {
            if (Current is { } told)
                return told;
            if (
                Game.Of<KeyValueStore>().GetText(Known) is not { Length: > 0 } text
                || Game.Of<IdentityService>().CurrentUser is not { } player
            )
                return null;
            try
            {
                ProfileMineDto? known = Game.Own<WireJson>().Read<ProfileMineDto>(text);
                return known?.uid == player.UserId ? known : null;
            }
            catch (WireJsonException)
            {
                return null; // The server tells it in a moment.
            }
        }
    }

    public event Action<ProfileMineDto>? OnProfileChanged;

    IProfileBackendClient Client => client ?? BackendClients.Profile;

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Instance.ClearCache();

    /// <summary>
    /// Gives the profile that is known, or else asks once for all callers. A question that has failed is only repeated
    /// by force.
    /// </summary>
    /// <param name="ct">For this caller alone: others may wait for the same answer.</param>
    /// <exception cref="BackendCallException">
    /// The server is away, and nothing is known from before; so with a <see cref="BackendApiException"/>.
    /// </exception>
    public async Task<ProfileMineDto> GetMineAsync(bool forceRefresh, CancellationToken ct)
    {
        if (!forceRefresh && Current is { } known)
            return known;
        if (forceRefresh || _inFlightGet is null)
            _inFlightGet = FetchMineAsync(_changes);
        try
        {
            return await _inFlightGet.WaitAsync(ct);
        }
        catch (Exception problem) when (problem is not OperationCanceledException && Current is not null)
        {
            Log.Warning($"[profile] stays as it was known: {problem.Message}");
            return Current;
        }
    }

    /// <summary>
    /// Gives the profile to a screen. As long as none is known, each call asks anew: one lost answer must not leave the
    /// player without a name until he plays again.
    /// </summary>
    /// <returns>Null when it can't be read now.</returns>
    public async Task<ProfileMineDto?> TryGetMineAsync(bool forceRefresh = false)
    {
        ServerAnswer<ProfileMineDto> told = await BackendClient.Ask(
            GetMineAsync(forceRefresh || !HasFetched, CancellationToken.None)
        );
        return told.Granted;
    }

    /// <summary>The answer may also be a refusal without a reason.</summary>
    public async Task<ProfileUpdateDisplayNameResponse> UpdateDisplayNameAsync(string displayName, CancellationToken ct)
    {
        ProfileUpdateDisplayNameResponse answer = await Client.UpdateDisplayNameAsync(displayName, ct);
        if (answer is { ok: true, profile: { } changed })
            Accept(changed);
        return answer;
    }

    /// <inheritdoc cref="UpdateDisplayNameAsync"/>
    /// <param name="avatarId">Null for what stays as it is, as with the frame.</param>
    public async Task<ProfileUpdateAvatarResponse> UpdateAvatarAsync(
        string? avatarId,
        string? frameId,
        CancellationToken ct
    )
    {
        ProfileUpdateAvatarResponse answer = await Client.UpdateAvatarAsync(avatarId, frameId, ct);
        if (answer is { ok: true, profile: { } changed })
            Accept(changed);
        return answer;
    }

    /// <summary>
    /// Gives the player the head of the hero with whom he begins. If the server can't be asked, he keeps the first head
    /// until he chooses one.
    /// </summary>
    public Task BeginAsAsync(PlayerType hero) =>
        BackendClient.Ask(UpdateAvatarAsync(ProfileAvatars.IdOf(hero, 0), null, CancellationToken.None));

    /// <summary>
    /// A player with the head of the hero that he plays gets the head of the next one, too. Any other head stays.
    /// </summary>
    public Task FollowAsync(PlayerType before, PlayerType hero) =>
        before != hero && LastKnown?.avatarId == ProfileAvatars.IdOf(before, 0)
            ? BeginAsAsync(hero)
            : Task.CompletedTask;

    public void ClearCache()
    {
        Current = null;
        _inFlightGet = null;
        ProfileFrameRegistry.ClearOwnedServerFrameIds();
    }

    async Task<ProfileMineDto> FetchMineAsync(int changes)
    {
        ProfileGetMineResponse answer = await Client.GetMineAsync(CancellationToken.None);
        if (answer is not { ok: true, profile: { } profile })
            throw new BackendCallException("profileGetMine", 200, "The server told no profile.");
        // An answer from before the last change would bring the old name back.
        if (changes != _changes && Current is { } newer && profile.profileUpdatedAt < newer.profileUpdatedAt)
            return newer;
        return Commit(profile);
    }

    void Accept(ProfileMineDto changed)
    {
        _changes++;
        Commit(changed);
    }

    /// <returns>What counts from now on.</returns>
    ProfileMineDto Commit(ProfileMineDto profile)
    {
        if (Current is { } known && IsOlderSnapshot(known, profile))
            return known;
        Current = profile;
        Game.Of<KeyValueStore>().SetText(Known, Game.Own<WireJson>().Write(profile));
        Game.Of<KeyValueStore>().FlushSoon();
        ProfileFrameRegistry.SetOwnedServerFrameIds(profile.ownedProfileFrameIds);
        OnProfileChanged.Tell(profile, "profile");
        return profile;
    }

    /// <summary>
    /// Whether an answer is older than the known profile and has the same name and look. With another one it counts all
    /// the same.
    /// </summary>
    static bool IsOlderSnapshot(ProfileMineDto known, ProfileMineDto incoming) =>
        known.profileUpdatedAt > 0
        && incoming.profileUpdatedAt >= 0
        && incoming.profileUpdatedAt < known.profileUpdatedAt
        && (known.displayName, known.avatarId, known.frameId)
            == (incoming.displayName, incoming.avatarId, incoming.frameId);
}
