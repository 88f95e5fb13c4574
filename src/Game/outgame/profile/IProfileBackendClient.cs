namespace OutGame.Backend;

/// <summary>The server's functions for the name and the look that other players see.</summary>
public interface IProfileBackendClient
{
    Task<ProfileGetMineResponse> GetMineAsync(CancellationToken ct);
    Task<ProfileUpdateDisplayNameResponse> UpdateDisplayNameAsync(string displayName, CancellationToken ct);

    /// <summary>Changes the head, the frame or both. Null leaves one as it is.</summary>
    Task<ProfileUpdateAvatarResponse> UpdateAvatarAsync(string? avatarId, string? frameId, CancellationToken ct);
}
