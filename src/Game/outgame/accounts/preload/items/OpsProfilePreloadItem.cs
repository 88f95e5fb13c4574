using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// Finds out whether the account is a player's or a developer's. A sign-in has mostly told it already.
/// </summary>
public sealed class OpsProfilePreloadItem : CampPreloadItem
{
    public override string Name => "UI_Loading_LoadData_Info";

    public override Task RunAsync() => EnsureReleaseChannelResolvedAsync();

    /// <summary>Without an answer the account counts as a player's.</summary>
    internal static async Task EnsureReleaseChannelResolvedAsync()
    {
        if (ReleaseChannelContext.IsResolved)
            return;
        ServerAnswer<OpsMyProfileResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.GetMyOpsProfileAsync(CancellationToken.None)
        );
        if (ReleaseChannelContext.IsResolved)
            return;
        OpsMyProfileResponse? own = answer.Granted;
        ReleaseChannelContext.ApplyFromDto(
            own is null
                ? null
                : new()
                {
                    playerId = own.uid,
                    releaseChannel = own.releaseChannel.Length > 0 ? own.releaseChannel : own.ops.releaseChannel,
                }
        );
    }
}
