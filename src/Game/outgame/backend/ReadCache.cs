using System.Diagnostics.CodeAnalysis;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// The last answer to one question, for a while. All who ask at the same time share one request, and an answer that was
/// overtaken by a change is never kept.
/// </summary>
/// <param name="ttl">
/// How long an answer serves again. With zero, only callers that ask at the same time share one.
/// </param>
/// <param name="isGranted">False for a refusal, which is handed over and not kept.</param>
public sealed class ReadCache<TResp>(TimeSpan ttl, Func<TResp, bool>? isGranted = null)
    where TResp : class?
{
    Known _now = new("");

    /// <param name="fetch">Begins the request and returns at once.</param>
    public Task<TResp> GetAsync(Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct) =>
        Get("", fetch, forceRefresh, ct);

    /// <summary>
    /// Asks something whose answer changes each day, and with the key: what a release channel sells, for example. Only
    /// the newest answer is remembered.
    /// </summary>
    /// <param name="fetch">Begins the request and returns at once.</param>
    public Task<TResp> GetAsync(string key, Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct) =>
        Get($"{key}|{DailyResetPolicy.DayKey()}", fetch, forceRefresh, ct);

    /// <summary>Takes over what is known from elsewhere, such as the answer to a change.</summary>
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
        // Callers that still wait with the old key keep the old object, and don't get the answer to the new key.
        if (_now.Key != key)
            _now = new(key);
        Known mine = _now;
        if (forceRefresh && !ct.IsCancellationRequested)
            mine.Forget();
        while (true)
        {
            ct.ThrowIfCancellationRequested();
            if (mine.Answer is { } known && Game.Current.Clock.SinceStart - mine.Since < ttl)
                return known;
            Task<TResp> asked = mine.Asked ??= fetch();
            int generation = mine.Generation;
            TResp answer;
            try
            {
                answer = await asked;
            }
            // Nobody may join a request that has failed.
            finally
            {
                if (mine.Asked == asked)
                    mine.Asked = null;
            }
            if (generation == mine.Generation)
            {
                if (IsWorthKeeping(answer))
                    mine.Keep(answer);
                return answer;
            }
            // The answer was overtaken. After a change the new state is known; otherwise the question is asked again.
            if (mine.Answer is { } newer)
                return newer;
        }
    }

    bool IsWorthKeeping([NotNullWhen(true)] TResp? answer) => answer is not null && isGranted?.Invoke(answer) != false;

    sealed class Known(string key)
    {
        public string Key => key;
        public TResp? Answer { get; private set; }
        public TimeSpan Since { get; private set; }
        public Task<TResp>? Asked { get; set; }
        public int Generation { get; private set; }

        public void Keep(TResp answer)
        {
            Answer = answer;
            Since = Game.Current.Clock.SinceStart;
        }

        public void Forget()
        {
            Asked = null;
            Answer = null;
            Generation++;
        }
    }
}
