using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Reads the boards of prizes in the shop.</summary>
public sealed class GachaConfigPreloadItem : CampPreloadItem
{
    public override string Name => "UI_Loading_LoadData_Info";

    public override Task RunAsync() =>
        BackendClient.Ask(
            BackendClients.Gacha.GetDimensionSummonConfigAsync(forceRefresh: false, CancellationToken.None)
        );
}
