using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Keeps the last answer to one question for a while. Callers that ask at the same time share one request. If the
/// answer is invalidated while it is still on its way, it is thrown away and the question is asked again. Nobody has to
/// do that when another account plays, or when the player has played on another device.
/// </summary>
/// <param name="ttl">
/// How long an answer serves again. With zero, only callers that ask at the same time share one.
/// </param>
/// <param name="isGranted">Recognises refusals: they are returned to the caller, but not kept.</param>
public sealed class ReadCache<TResp>(TimeSpan ttl, Func<TResp, bool>? isGranted = null)
    where TResp : class?
{
    Known _now = new("");

    /// <param name="fetch">
    /// Begins the request and returns at once. Others may wait for the same answer, so this caller's
    /// <paramref name="ct"/> must not cancel the request.
    /// </param>
    public Task<TResp> GetAsync(Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct) =>
        Get("", fetch, forceRefresh, ct);

    /// <summary>
    /// For an answer that changes each day and with the key, such as what the shop sells in a release channel. Only the
    /// answer for the last key is kept.
    /// </summary>
    /// <param name="fetch">As in the method above.</param>
    public Task<TResp> GetAsync(string key, Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct) =>
        Get($"{key}|{DailyResetPolicy.DayKey()}", fetch, forceRefresh, ct);

    /// <summary>Keeps an answer that came another way, such as the new state after a change.</summary>
    public void Update(TResp value)
    {
        if (!IsWorthKeeping(value))
            return;
        Invalidate();
        _now.Keep(value);
    }

    public void Invalidate() => _now.Forget();

    async Task<TResp> Get(string key, Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct)
    {
        // Callers that still wait for the old key hold the old object, and so don't get the answer for the new key.
        if (_now.Key != key)
            _now = new(key);
        Known mine = _now;
        if (forceRefresh && !ct.IsCancellationRequested)
            mine.Forget();
        while (true)
        {
            ct.ThrowIfCancellationRequested();
            mine.ForgetIfOld();
            if (mine.Answer is { } known && Game.Current.Clock.SinceStart - mine.Since < ttl)
                return known;
            Task<TResp> asked = mine.Asked ??= fetch();
            int generation = mine.Generation;
            TResp answer;
            try
            {
                answer = await asked;
            }
            // After a failure, too: the next caller must begin a new request.
            finally
            {
                if (mine.Asked == asked)
                    mine.Asked = null;
            }
            mine.ForgetIfOld();
            if (generation == mine.Generation)
            {
                if (IsWorthKeeping(answer))
                    mine.Keep(answer);
                return answer;
            }
            // The answer was invalidated on its way. A change may have brought a newer one; otherwise we ask again.
            if (mine.Answer is { } newer)
                return newer;
        }
    }

    bool IsWorthKeeping([NotNullWhen(true)] TResp? answer) => answer is not null && isGranted?.Invoke(answer) != false;

    sealed class Known(string key)
    {
        /// <summary>When the answer was kept, counted in <see cref="AccountScopedCacheCoordinator"/>.</summary>
        int _age;

        public string Key => key;
        public TResp? Answer { get; private set; }
        public TimeSpan Since { get; private set; }
        public Task<TResp>? Asked { get; set; }
        public int Generation { get; private set; }

        public void Keep(TResp answer)
        {
            _age = AccountScopedCacheCoordinator.AnswerGeneration;
            Answer = answer;
            Since = Game.Current.Clock.SinceStart;
        }

        /// <summary>Once another account plays, or the player has played on another device.</summary>
        public void ForgetIfOld()
        {
            if (_age == AccountScopedCacheCoordinator.AnswerGeneration)
                return;
            _age = AccountScopedCacheCoordinator.AnswerGeneration;
            Forget();
        }

        public void Forget()
        {
            Asked = null;
            Answer = null;
            Generation++;
        }
    }
}
