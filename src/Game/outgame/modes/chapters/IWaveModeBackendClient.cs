namespace OutGame.Backend;

/// <summary>Chapters in which enemies come in waves.</summary>
public interface IWaveModeBackendClient
{
    Task<WaveModeProgressResponse> GetProgressAsync(string chapterId, CancellationToken ct);
    Task<WaveModeClaimResponse> ClaimClearAsync(WaveModeClaimRequest request, CancellationToken ct);
}
