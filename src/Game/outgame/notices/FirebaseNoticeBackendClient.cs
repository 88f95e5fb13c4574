namespace OutGame.Backend;

/// <summary>News for all players.</summary>
public sealed class FirebaseNoticeBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    readonly ReadCache<NoticeListResponse> _listCache = new(TimeSpan.FromSeconds(60), static list => list.ok);

    public static FirebaseNoticeBackendClient Instance =>
        BackendClients.Get(static () => new FirebaseNoticeBackendClient());

    public static void SetInstanceForTests(FirebaseNoticeBackendClient? client) => BackendClients.Set(client);

    /// <summary>One answer serves for a minute.</summary>
    public Task<NoticeListResponse> ListActiveAsync(bool forceRefresh, CancellationToken ct) =>
        Read(_listCache, "noticeListActive", forceRefresh, ct);

    public void InvalidateListCache() => _listCache.Invalidate();
}
