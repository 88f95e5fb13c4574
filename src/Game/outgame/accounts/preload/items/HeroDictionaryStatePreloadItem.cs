using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Which stories of heroes are done.</summary>
public sealed class HeroDictionaryStatePreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_LoadData_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (
            (await BackendClient.Ask(BackendClients.HeroDictionary.GetStateAsync(CancellationToken.None))).Granted
                is { claimedAchievementIds: var done }
            && save.LocalOwnerUid == uid
        )
            save.MergeHeroDictionaryCompletedIds(done);
    }
}
