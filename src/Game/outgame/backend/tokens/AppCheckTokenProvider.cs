using Engine;

namespace OutGame.Backend;

/// <summary>
/// Keeps a token of the attestation service at hand. All who ask at the same time share one request, and after a
/// failure the service is left alone for a minute.
/// </summary>
public static class AppCheckTokenProvider
{
    const string LogPrefix = "[firebase][app-check]";
    const int RecoveryTimeoutMs = 4500;

    static readonly TimeSpan _refreshLeadTime = TimeSpan.FromSeconds(60),
        _failureCooldown = TimeSpan.FromSeconds(60);

    static DateTimeOffset Now => Game.Current.Clock.GetUtcNow();

    public static bool HasValidCachedToken => Game.Own<State>().Valid is not null;

    /// <summary>For the log, so it must not contain the token itself.</summary>
    public static string GetDiagnosticState()
    {
        State state = Game.Own<State>();
        int remaining = state.CooldownSeconds;
        return $"hasCachedToken={HasValidCachedToken} cooldown={remaining > 0} remaining={remaining}s "
            + $"lastFailure={state.LastFailure ?? "<none>"}";
    }

    /// <summary>Never fails: without a token the answer is null.</summary>
    public static async Task<string?> GetTokenAsync(bool forceRefresh)
    {
        FirebaseAppCheckBootstrap.RegisterProviderFactoryOnce();
        State state = Game.Own<State>();
        if (!forceRefresh)
        {
            if (state.Valid is { } known)
                return known;
            if (state.CooldownSeconds is > 0 and int remaining)
            {
                if (!state.WasCooldownTold)
                    Log.Warning(
                        $"{LogPrefix} [APPCHECK-DIAG] token fetch skipped during failure cooldown. "
                            + $"remaining={remaining}s lastFailure={state.LastFailure}"
                    );
                state.WasCooldownTold = true;
                return null;
            }
        }
        // A forced request can't share one that isn't forced: that may bring the refused token again.
        if (state.Fetch is { Token.IsCompleted: false } running && (running.IsForced || !forceRefresh))
            return await running.Token;
        Task<string?> fetch = FetchTokenAsync(forceRefresh);
        state.Fetch = (fetch, forceRefresh);
        return await fetch;
    }

    /// <summary>Called when the server has refused a token. Null when there is no other.</summary>
    public static Task<string?> RecoverTokenAsync(string? rejectedToken, CancellationToken ct)
    {
        if (ct.IsCancellationRequested)
            return Task.FromCanceled<string?>(ct);
        State state = Game.Own<State>();
        if (state.Valid is { } known && known != rejectedToken)
            return Task.FromResult<string?>(known);
        state.Forget(rejectedToken);
        state.EndCooldown();
        if (state.Recovery is not { IsCompleted: false })
            state.Recovery = RecoverTokenCoreAsync(state, rejectedToken);
        return state.Recovery.WaitAsync(ct);
    }

    /// <summary>Called when the player asks to try again. Fetches at once, even during the cooldown.</summary>
    public static void PrepareForUserRetry() => Patience.Ignore(RecoverTokenAsync(null, CancellationToken.None));

    /// <summary>Fetches a token ahead, so that the first call to the server needn't wait for it.</summary>
    /// <param name="reason">Changes nothing.</param>
    public static void PrewarmTokenInBackground(string reason) => Patience.Ignore(GetTokenAsync(forceRefresh: false));

    static async Task<string?> FetchTokenAsync(bool forceRefresh)
    {
        State state = Game.Own<State>();
        int generation = ++state.Generation;
        try
        {
            (string token, DateTimeOffset expires) = await Game.Of<IAttestation>().GetTokenAsync(forceRefresh);
            if (generation != state.Generation)
                return null;
            state.Token = token;
            state.Expires = expires;
            state.LastFailure = null;
            state.EndCooldown();
            return token;
        }
        catch (Exception problem)
        {
            if (generation != state.Generation)
                return null;
            string inner = problem.InnerException?.GetType().Name ?? "";
            state.CooldownUntil = Now + _failureCooldown;
            state.LastFailure = $"{problem.GetType().Name}:{(inner.Length > 0 ? inner : "none")}";
            state.WasCooldownTold = false;
            Log.Warning(
                $"{LogPrefix} [APPCHECK-DIAG] GetTokenAsync failed; entering {_failureCooldown.TotalSeconds:0}s "
                    + $"cooldown. type={problem.GetType().Name} msg={problem.Message} inner={inner}"
            );
            return null;
        }
    }

    static async Task<string?> RecoverTokenCoreAsync(State state, string? rejectedToken)
    {
        Task<string?> fetch = GetTokenAsync(forceRefresh: true);
        (Task<string?>, bool)? noted = state.Fetch;
        string? token;
        try
        {
            token = await fetch.WaitAsync(TimeSpan.FromMilliseconds(RecoveryTimeoutMs), Game.Current.Clock);
        }
        catch (TimeoutException)
        {
            // If this fetch still brings a token later, nobody may take that for the newest one.
            if (state.Fetch == noted)
            {
                state.Fetch = null;
                state.Generation++;
            }
            return null;
        }
        if (!string.IsNullOrEmpty(token) && token != rejectedToken)
            return token;
        state.Forget(rejectedToken);
        return null;
    }

    sealed class State
    {
        public string? Token { get; set; }
        public DateTimeOffset Expires { get; set; }
        public (Task<string?> Token, bool IsForced)? Fetch { get; set; }

        /// <summary>Counts the fetches, since a fetch that was given up may still bring something.</summary>
        public int Generation { get; set; }

        public Task<string?>? Recovery { get; set; }
        public DateTimeOffset CooldownUntil { get; set; }
        public bool WasCooldownTold { get; set; }
        public string? LastFailure { get; set; }

        public string? Valid => !string.IsNullOrEmpty(Token) && Expires > Now + _refreshLeadTime ? Token : null;
        public int CooldownSeconds => CooldownUntil > Now ? (int)Math.Ceiling((CooldownUntil - Now).TotalSeconds) : 0;

        public void EndCooldown()
        {
            CooldownUntil = default;
            WasCooldownTold = false;
        }

        public void Forget(string? rejected)
        {
            if (!string.IsNullOrEmpty(rejected) && Token == rejected)
                Token = null;
        }
    }
}
