namespace OutGame.Backend;

/// <summary>A service of the platform that vouches for the program.</summary>
public interface IAttestation
{
    Task<(string Token, DateTimeOffset Expires)> GetTokenAsync(bool forceRefresh);
}
