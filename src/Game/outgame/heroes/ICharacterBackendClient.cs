namespace OutGame.Backend;

/// <summary>The heroes of the account.</summary>
public interface ICharacterBackendClient
{
    /// <summary>One answer serves for a minute. Null when the server refuses.</summary>
    Task<CharactersAuthorityResponse?> GetAuthorityAsync(bool forceRefresh, CancellationToken ct);

    void InvalidateAuthorityCache();
    Task<CharactersAuthorityResponse> UnlockAsync(CharactersTypeRequest request, CancellationToken ct);
    Task<CharactersAuthorityResponse> BreakthroughAsync(CharactersTypeRequest request, CancellationToken ct);
    Task<CharactersAuthorityResponse> PurchaseSkinAsync(CharactersPurchaseSkinRequest request, CancellationToken ct);
    Task<CharactersAuthorityResponse> UnlockSkinWithTicketAsync(
        CharactersUnlockSkinWithTicketRequest request,
        CancellationToken ct
    );
}
