/*
 * Turns the two calls about wave chapters into posts to named server functions. It keeps nothing
 * itself: ToldChapters stores the progress told, and UnpaidClaims holds each claim until it is
 * paid.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseWaveModeBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IWaveModeBackendClient
{
    public Task<WaveModeProgressResponse> GetProgressAsync(string chapterId, CancellationToken ct) =>
        Post<WaveModeProgressResponse>(
            "gameWaveGetChapterProgress",
            new WaveModeProgressRequest { chapterId = chapterId },
            ct
        );

    public Task<WaveModeClaimResponse> ClaimClearAsync(WaveModeClaimRequest request, CancellationToken ct) =>
        Post<WaveModeClaimResponse>("gameWaveClaimClearReward", request, ct);
}
