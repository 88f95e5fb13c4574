namespace OutGame.Backend;

/// <summary>The rewards of the hero codex.</summary>
public interface IHeroDictionaryBackendClient
{
    Task<HeroDictionaryStateResponse> GetStateAsync(CancellationToken ct);
    Task<HeroDictionaryClaimResponse> ClaimRewardAsync(HeroDictionaryClaimRequest request, CancellationToken ct);
}
