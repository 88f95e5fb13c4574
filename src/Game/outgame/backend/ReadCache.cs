using System.Diagnostics.CodeAnalysis;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// The last answer to one question. All who ask at the same time share one request, and an answer that was overtaken by a
/// change is never kept.
/// </summary>
/// <param name="ttl">How long an answer serves again. With zero it only brings those together who ask at the same time.</param>
/// <param name="isGranted">False for a refusal: it is handed over, but tells nothing that could serve again.</param>
public sealed class ReadCache<TResp>(TimeSpan ttl, Func<TResp, bool>? isGranted = null) where TResp : class?
{
    TResp? _cached;
    TimeSpan _cachedAt;
    Task<TResp>? _inflight;
    int _generation;

    /// <param name="fetch">Begins the request and returns at once.</param>
    public async Task<TResp> GetAsync(Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct)
    {
        if (forceRefresh && !ct.IsCancellationRequested) Invalidate();
        while (true)
        {
            ct.ThrowIfCancellationRequested();
            if (_cached is { } known && Game.Current.Clock.SinceStart - _cachedAt < ttl) return known;
            Task<TResp> asked = _inflight ??= fetch();
            int generation = _generation;
            TResp answer;
            try { answer = await asked; }
            // Nobody may join a request that has failed.
            finally { if (_inflight == asked) _inflight = null; }
            if (generation == _generation)
            {
                if (IsWorthKeeping(answer)) Keep(answer);
                return answer;
            }
            // Whoever changed it knows better than this answer; who only doubted it wants a new one.
            if (_cached is { } newer) return newer;
        }
    }

    /// <summary>Known from elsewhere, such as the answer to a change.</summary>
    public void Update(TResp? value)
    {
        if (!IsWorthKeeping(value)) return;
        Invalidate();
        Keep(value);
    }

    public void Invalidate()
    {
        (_inflight, _cached) = (null, null);
        _generation++;
    }

    bool IsWorthKeeping([NotNullWhen(true)] TResp? answer) => answer is not null && isGranted?.Invoke(answer) != false;

    void Keep(TResp value) => (_cached, _cachedAt) = (value, Game.Current.Clock.SinceStart);
}
