using Engine;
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
        if (ReleaseChannelContext.IsResolved) return;
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        OpsMyProfileResponse? own = null;
        try { own = await BackendClients.Auth.GetMyOpsProfileAsync(CancellationToken.None); }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException) { Log.Warning($"[firebase][ops] nobody tells the account's channel: {problem.Message}"); }
        if (account != AccountScopedCacheCoordinator.CurrentGeneration || ReleaseChannelContext.IsResolved) return;
        ReleaseChannelContext.ApplyFromDto(own is null ? null : new() { playerId = own.uid, releaseChannel = own.releaseChannel.Length > 0 ? own.releaseChannel : own.ops.releaseChannel });
    }
}
