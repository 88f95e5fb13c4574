/*
 * Turns each profile call into a post to a named server function, with the token handed on.
 * Callers share one client through Instance, which tests can replace. Answers come back as the
 * server gave them, so a caller must check whether they are ok.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseProfileBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IProfileBackendClient
{
    public static FirebaseProfileBackendClient Instance =>
        BackendClients.Get(static () => new FirebaseProfileBackendClient());

    public static void SetInstanceForTests(FirebaseProfileBackendClient? client) => BackendClients.Set(client);

    public Task<ProfileGetMineResponse> GetMineAsync(CancellationToken ct) =>
        Post<ProfileGetMineResponse>("profileGetMine", null, ct);

    public Task<ProfileUpdateDisplayNameResponse> UpdateDisplayNameAsync(string displayName, CancellationToken ct) =>
        Post<ProfileUpdateDisplayNameResponse>(
            "profileUpdateDisplayName",
            new ProfileUpdateDisplayNameRequest { displayName = displayName },
            ct
        );

    /// <summary>
    /// Null and empty both count as "leave as it is". With "a" and "", the request holds just
    /// avatarId, so the frame isn't mentioned at all. With neither, it throws before anything is
    /// posted, and being async, the error arrives through the task.
    /// </summary>
    public async Task<ProfileUpdateAvatarResponse> UpdateAvatarAsync(
        string? avatarId,
        string? frameId,
        CancellationToken ct
    ) =>
        await Post<ProfileUpdateAvatarResponse>(
            "profileUpdateAvatar",
            (avatarId, frameId) switch
            {
                (null or "", null or "") => throw new InvalidOperationException(
                    "profileUpdateAvatar requires at least one of avatarId or frameId."
                ),
                (_, null or "") => new ProfileUpdateAvatarOnlyRequest { avatarId = avatarId },
                (null or "", _) => new ProfileUpdateAvatarFrameOnlyRequest { frameId = frameId },
                _ => new ProfileUpdateAvatarBothRequest { avatarId = avatarId, frameId = frameId },
            },
            ct
        );
}
