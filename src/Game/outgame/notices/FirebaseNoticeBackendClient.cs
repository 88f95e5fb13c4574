namespace OutGame.Backend;

/// <summary>News for all players.</summary>
public sealed class FirebaseNoticeBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    readonly ReadCache<NoticeListResponse> _listCache = new(TimeSpan.FromSeconds(60), static list => list.ok);

    public static FirebaseNoticeBackendClient Instance => BackendClients.Notice;

    public static void SetInstanceForTests(FirebaseNoticeBackendClient? client) => BackendClients.Set(client);

    /// <summary>The news that were told last, however long ago. Null when there may be other ones by now.</summary>
    public List<NoticeBackendEntry>? Known
    {
        get => _listCache.Last()?.notices;
        set
        {
            if (value is null)
                InvalidateListCache();
            else
                _listCache.Update(new() { ok = true, notices = value });
        }
    }

    /// <summary>One answer serves for a minute.</summary>
    public Task<NoticeListResponse> ListActiveAsync(bool forceRefresh, CancellationToken ct) =>
        Read(_listCache, "noticeListActive", forceRefresh, ct);

    public void InvalidateListCache() => _listCache.Invalidate();
}
