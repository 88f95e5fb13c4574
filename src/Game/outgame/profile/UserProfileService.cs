using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The player's name and look, as others see them. All screens read them here, and <see cref="OnProfileChanged"/> tells
/// them of each change that the server has accepted.
/// </summary>
public sealed class UserProfileService : IForgetsAccount
{
    const string Known = "profile_known",
        LeftFace = "profile_left_face";

    readonly IProfileBackendClient? _client;
    readonly ReadCache<ProfileMineDto> _told;

    /// <param name="client">Null for the client that the whole game shares.</param>
    public UserProfileService(IProfileBackendClient? client = null)
    {
        _client = client;
        _told = new(TimeSpan.MaxValue, profile => Current is not { } known || !IsOlderSnapshot(known, profile))
        {
            TakeOver = Accept,
        };
    }

    public static UserProfileService Instance => Game.Own(static () => new UserProfileService());

    /// <summary>The profile of the server's last answer. Null before the first one.</summary>
    public ProfileMineDto? Current => _told.Last();

    public bool HasFetched => Current is not null;

    /// <summary>
    /// The profile to show: <see cref="Current"/>, or until the server answers the one that was stored on this device.
    /// Null if that one is another player's.
    /// </summary>
    public ProfileMineDto? LastKnown =>
        Current
        ?? (
            Game.Of<IdentityService>().CurrentUser is { } player
            && StoredJson.Read<ProfileMineDto>(Known) is { } known
            && known.uid == player.UserId
                ? known
                : null
        );

    public event Action<ProfileMineDto>? OnProfileChanged;

    IProfileBackendClient Client => _client ?? BackendClients.Profile;

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Instance.ClearCache();

    /// <summary>
    /// Returns the known profile, or asks the server once for all callers. If that fails, the known one stays.
    /// </summary>
    /// <param name="ct">Ends only the waiting of this caller, since others may wait for the same answer.</param>
    /// <exception cref="BackendCallException">
    /// The server can't be reached and no profile is known. A refusal is thrown as a <see cref="BackendApiException"/>.
    /// </exception>
    public async Task<ProfileMineDto> GetMineAsync(bool forceRefresh, CancellationToken ct)
    {
        try
        {
            ProfileMineDto told = await _told.GetAsync(Ask, forceRefresh, ct);
            return Current ?? told;
        }
        catch (Exception problem) when (problem is not OperationCanceledException && Current is not null)
        {
            Log.Warning($"[profile] stays as it was known: {problem.Message}");
            return Current;
        }
    }

    /// <summary>Returns the profile for a screen. Null when it can't be read now.</summary>
    public async Task<ProfileMineDto?> TryGetMineAsync(bool forceRefresh = false) =>
        (await BackendClient.Ask(GetMineAsync(forceRefresh, CancellationToken.None))).Granted;

    /// <summary>Changes the name. Some refusals don't throw, but come as an answer that isn't ok.</summary>
    public async Task<ProfileUpdateDisplayNameResponse> UpdateDisplayNameAsync(string displayName, CancellationToken ct)
    {
        ProfileUpdateDisplayNameResponse answer = await Client.UpdateDisplayNameAsync(displayName, ct);
        if (answer is { ok: true, profile: { } changed })
            _told.Update(changed);
        return answer;
    }

    /// <summary>Changes the head, the frame or both. Null leaves one as it is.</summary>
    public async Task<ProfileUpdateAvatarResponse> UpdateAvatarAsync(
        string? avatarId,
        string? frameId,
        CancellationToken ct
    )
    {
        ProfileUpdateAvatarResponse answer = await Client.UpdateAvatarAsync(avatarId, frameId, ct);
        if (answer is not { ok: true, profile: { } changed })
            return answer;
        if (avatarId is not null)
            Game.Of<KeyValueStore>().Delete(LeftFace);
        _told.Update(changed);
        return answer;
    }

    /// <summary>
    /// Gives the player the head of the hero with whom he begins. If the server can't be asked, he keeps the first head
    /// until he chooses one.
    /// </summary>
    public Task BeginAsAsync(PlayerType hero) =>
        BackendClient.Ask(UpdateAvatarAsync(ProfileAvatars.IdOf(hero, 0), null, CancellationToken.None));

    /// <summary>
    /// If the player's face is the hero that he has played until now, it becomes the new hero. Any other face stays.
    /// Some heroes have no portrait, and the server may be away: then the face becomes the next hero after them.
    /// </summary>
    public Task FollowAsync(PlayerType before, PlayerType hero)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (
            before == hero
            || LastKnown?.avatarId is not { Length: > 0 } face
            || face != ProfileAvatars.IdOf(before, 0) && face != store.GetText(LeftFace)
        )
            return Task.CompletedTask;
        store.SetText(LeftFace, face);
        store.FlushSoon();
        return ProfileAvatars.Offered.Contains(hero) ? BeginAsAsync(hero) : Task.CompletedTask;
    }

    public void ClearCache()
    {
        _told.Invalidate();
        ProfileFrameRegistry.ClearOwnedServerFrameIds();
    }

    void IForgetsAccount.ForgetAccount() => ClearCache();

    async Task<ProfileMineDto> Ask()
    {
        ProfileGetMineResponse answer = await Client.GetMineAsync(CancellationToken.None);
        return answer is { ok: true, profile: { } profile }
            ? profile
            : throw new BackendCallException("profileGetMine", 200, "The server told no profile.");
    }

    void Accept(ProfileMineDto profile)
    {
        Game.Of<KeyValueStore>().SetText(Known, Game.Own<WireJson>().Write(profile));
        Game.Of<KeyValueStore>().FlushSoon();
        ProfileFrameRegistry.SetOwnedServerFrameIds(profile.ownedProfileFrameIds);
        OnProfileChanged.Tell(profile, "profile");
    }

    /// <summary>
    /// Whether an answer is older than the known profile and has the same name and look. An older answer with another
    /// name or look is taken over all the same.
    /// </summary>
    static bool IsOlderSnapshot(ProfileMineDto known, ProfileMineDto incoming) =>
        incoming.profileUpdatedAt >= 0
        && incoming.profileUpdatedAt < known.profileUpdatedAt
        && (known.displayName, known.avatarId, known.frameId)
            == (incoming.displayName, incoming.avatarId, incoming.frameId);
}
