namespace OutGame.Backend;

/// <summary>What can be exchanged for something else.</summary>
public interface IShopBackendClient
{
    /// <summary>One answer serves until the day, the release channel or the version changes.</summary>
    Task<ShopExchangeShopConfigResponse> GetExchangeShopConfigAsync(bool forceRefresh, CancellationToken ct);

    void InvalidateExchangeShopConfigCache();
    Task<ShopExecuteExchangeResponseFb> ExecuteShopExchangeAsync(
        ShopExecuteExchangeRequestFb request,
        CancellationToken ct
    );
}
