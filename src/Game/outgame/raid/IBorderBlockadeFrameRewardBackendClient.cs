namespace OutGame.Backend;

/// <summary>Asks the server what the best players of a raid season get.</summary>
public interface IBorderBlockadeFrameRewardBackendClient
{
    /// <summary>Null when the server has nothing to say about it.</summary>
    Task<BorderBlockadeFrameRewardConfigResponse?> GetFrameRewardConfigAsync(
        BorderBlockadeFrameRewardConfigRequest request,
        CancellationToken ct
    );
}
