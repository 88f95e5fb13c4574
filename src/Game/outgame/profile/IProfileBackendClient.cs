namespace OutGame.Backend;

/// <summary>The player as others see him.</summary>
public interface IProfileBackendClient
{
    Task<ProfileGetMineResponse> GetMineAsync(CancellationToken ct);
    Task<ProfileUpdateDisplayNameResponse> UpdateDisplayNameAsync(string displayName, CancellationToken ct);

    /// <summary>Head or frame may be missing, and then stays as it is.</summary>
    Task<ProfileUpdateAvatarResponse> UpdateAvatarAsync(string? avatarId, string? frameId, CancellationToken ct);
}
