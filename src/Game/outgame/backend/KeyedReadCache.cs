namespace OutGame.Backend;

/// <summary>
/// The last answer to one question that has a different answer for each key and each day, such as what a release channel
/// sells. Only the newest key is remembered.
/// </summary>
public sealed class KeyedReadCache<TResp>(TimeSpan ttl, Func<TResp, bool>? isGranted = null) where TResp : class?
{
    ReadCache<TResp>? _cache;
    string? _key;

    /// <param name="fetch">Begins the request and returns at once.</param>
    public Task<TResp> GetAsync(string key, Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct)
    {
        string today = $"{key}|{DailyResetPolicy.DayKey()}";
        // A new one: whoever still waits with the old key must not get the answer to the new one.
        if (_cache is null || _key != today) (_cache, _key) = (new(ttl, isGranted), today);
        return _cache.GetAsync(fetch, forceRefresh, ct);
    }

    public void Invalidate() => _cache?.Invalidate();
}
