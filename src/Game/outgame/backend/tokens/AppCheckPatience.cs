using Engine;

namespace OutGame.Backend;

/// <summary>
/// Fetches the token that vouches for this program, but not at any price: if it doesn't come in time, the request goes
/// out without it, and the server decides.
/// </summary>
sealed class AppCheckPatience(IAppCheckTokenProvider provider)
{
    static readonly TimeSpan _tokenTimeout = TimeSpan.FromSeconds(0.5),
        _recoveryTimeout = TimeSpan.FromSeconds(5);

    public async Task<string?> GetAsync(string endpointName, CancellationToken ct)
    {
        string? token = await Patience.ForToken(
            provider.GetAsync(ct),
            _tokenTimeout,
            $"app-check token for {endpointName}",
            ct
        );
        if (!string.IsNullOrEmpty(token))
            return token;
        Game.Own<Missing>().Tell(endpointName);
        return null;
    }

    /// <summary>A new token after the server has refused one. Null if there is no other.</summary>
    public async Task<string?> RecoverAsync(string? rejectedToken, CancellationToken ct)
    {
        string? token = await Patience.ForToken(
            provider.RecoverAsync(rejectedToken, ct),
            _recoveryTimeout,
            "other app-check token",
            ct
        );
        // Calls share a recovery, so it may bring the very token that was refused to this one.
        return string.IsNullOrEmpty(token) || token == rejectedToken ? null : token;
    }

    /// <summary>
    /// Logs missing tokens at most every 30 seconds. On a machine that never gets one, each call would log otherwise.
    /// </summary>
    sealed class Missing
    {
        static readonly TimeSpan _interval = TimeSpan.FromSeconds(30);

        TimeSpan? _told;
        int _untold;

        public void Tell(string endpointName)
        {
            TimeSpan now = Game.Current.Clock.SinceStart;
            if (now - _told < _interval)
            {
                _untold++;
                return;
            }
            Log.Warning(
                $"[app-check] token unavailable for endpoint={endpointName}; proceeding (assuming enforce "
                    + $"OFF).{(_untold > 0 ? $" suppressed={_untold}" : "")}"
            );
            _told = now;
            _untold = 0;
        }
    }
}
