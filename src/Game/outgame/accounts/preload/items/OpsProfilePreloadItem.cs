using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>For whom the account is meant. A sign-in has mostly told it already.</summary>
public sealed class OpsProfilePreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_LoadData_Info";
    public bool IsRequired => false;

    public Task RunAsync() => EnsureReleaseChannelResolvedAsync();

    /// <summary>Without an answer he counts as a player.</summary>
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
