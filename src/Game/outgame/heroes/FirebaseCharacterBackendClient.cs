/*
 * Reads and changes hero data by posting to named server functions. Reads pass through a cache
 * with a 60-second limit, while the four changes share one path that posts and then hands the
 * answer to that same cache.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseCharacterBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        ICharacterBackendClient
{
    /// <summary>Refusals aren't kept. Otherwise no hero could be chosen for a minute after one.</summary>
    readonly ReadCache<CharactersAuthorityResponse?> _authorityCache = new(TimeSpan.FromSeconds(60), static answer =>
        answer?.ok == true
    );

    /// <summary>
    /// The token goes only to the cache. The post gets none, so a caller who cancels doesn't abort
    /// the request itself.
    /// </summary>
    public Task<CharactersAuthorityResponse?> GetAuthorityAsync(bool forceRefresh, CancellationToken ct) =>
        _authorityCache.GetAsync(
            () =>
                PostOrNothing<CharactersAuthorityResponse>("gameCharactersGetAuthority", null, CancellationToken.None),
            forceRefresh,
            ct
        );

    public void InvalidateAuthorityCache() => _authorityCache.Invalidate();

    public Task<CharactersAuthorityResponse> UnlockAsync(CharactersTypeRequest request, CancellationToken ct) =>
        Change("gameCharactersUnlock", request, ct);

    public Task<CharactersAuthorityResponse> BreakthroughAsync(CharactersTypeRequest request, CancellationToken ct) =>
        Change("gameCharactersBreakthrough", request, ct);

    public Task<CharactersAuthorityResponse> PurchaseSkinAsync(
        CharactersPurchaseSkinRequest request,
        CancellationToken ct
    ) => Change("charactersPurchaseSkin", request, ct);

    public Task<CharactersAuthorityResponse> UnlockSkinWithTicketAsync(
        CharactersUnlockSkinWithTicketRequest request,
        CancellationToken ct
    ) => Change("charactersUnlockSkinWithTicket", request, ct);

    /// <summary>
    /// Doesn't check ok, so a refusal is returned like a success and callers must look. If the post
    /// throws, the cache isn't touched.
    /// </summary>
    async Task<CharactersAuthorityResponse> Change(string function, object request, CancellationToken ct)
    {
        CharactersAuthorityResponse answer = await Post<CharactersAuthorityResponse>(function, request, ct);
        // Without this, an unforced read could still return the heroes from before the change.
        _authorityCache.Update(answer);
        return answer;
    }
}
