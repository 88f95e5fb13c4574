using Engine;

namespace OutGame.Backend;

/// <summary>
/// Names the build. A desktop vouches for nobody, so this proves nothing, and no rule of the server may lean on it.
/// </summary>
sealed class BuildAttestation : IAttestation
{
    static readonly TimeSpan _lasts = TimeSpan.FromHours(1);

    public Task<(string, DateTimeOffset)> GetTokenAsync(bool forceRefresh) =>
        Task.FromResult(($"desktop-{Application.Version}", Game.Current.Clock.GetUtcNow() + _lasts));
}
