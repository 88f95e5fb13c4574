using Engine;

namespace OutGame.Backend;

/// <summary>
/// Only names the build. A desktop system can't vouch for a program, so this proves nothing, and the server must not
/// rely on it.
/// </summary>
sealed class BuildAttestation : IAttestation
{
    static readonly TimeSpan _lasts = TimeSpan.FromHours(1);

    public Task<(string, DateTimeOffset)> GetTokenAsync(bool forceRefresh) =>
        Task.FromResult(($"desktop-{Application.Version}", Game.Current.Clock.GetUtcNow() + _lasts));
}
