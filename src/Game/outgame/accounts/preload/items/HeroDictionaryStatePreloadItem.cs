using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Reads which stories of heroes are done.</summary>
public sealed class HeroDictionaryStatePreloadItem : CampPreloadItem
{
    public override string Name => "UI_Loading_LoadData_Info";

    public override async Task RunAsync()
    {
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return;
        ServerAnswer<HeroDictionaryStateResponse> answer = await BackendClient.Ask(
            BackendClients.HeroDictionary.GetStateAsync(CancellationToken.None)
        );
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Until it is exchanged, the save on this device may be that of another account.
        if (answer.Granted is { } state && save.LocalOwnerUid == uid)
            save.MergeHeroDictionaryCompletedIds(state.claimedAchievementIds);
    }
}
