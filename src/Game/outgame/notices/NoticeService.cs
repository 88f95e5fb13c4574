using OutGame.Backend;
using OutGame.Boot;

/// <summary>Reads the news from the server, and keeps them until there are other ones.</summary>
public static class NoticeService
{
    /// <summary>True when all news were shown and closed.</summary>
    public static bool IsEntryCheckDone => NoticeSystemManager.Instance.IsEntryCheckDone;
    public static bool IsShowingNotice => NoticeSystemManager.Instance.IsShowingNotice;

    /// <summary>
    /// Reads the news. The list is also empty when the server is away, and then it is asked again the next time.
    /// </summary>
    public static async Task<List<NoticeBackendEntry>> GetActiveAsync(bool forceRefresh)
    {
        PreloadSessionCache preloaded = PreloadSessionCache.Instance;
        if (!forceRefresh && preloaded.NoticeList is { } known)
            return known;
        ServerAnswer<NoticeListResponse> told = await BackendClient.Ask(
            FirebaseNoticeBackendClient.Instance.ListActiveAsync(forceRefresh, CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return [];
        List<NoticeBackendEntry> news = [.. answer.notices];
        preloaded.NoticeList = news;
        return news;
    }

    /// <summary>Forgets the news, since the server may have other ones by now.</summary>
    public static void InvalidateAndStalePreload()
    {
        FirebaseNoticeBackendClient.Instance.InvalidateListCache();
        PreloadSessionCache.Instance.NoticeList = null;
    }

    /// <summary>Reads the news and begins to show them. It doesn't wait until the player has seen them.</summary>
    public static async Task CheckAndShowNoticesAsync()
    {
        NoticeSystemManager manager = NoticeSystemManager.Instance;
        int check = manager.BeginEntryCheck();
        await GetActiveAsync(forceRefresh: false);
        // The hero may have left the camp meanwhile.
        if (manager.IsCurrent(check))
            manager.CheckAndShowNotices();
    }

    /// <summary>Shows only news that were read before, without asking the server. They serve once.</summary>
    public static void CheckAndShowPreloadedNoticesOnly() =>
        NoticeSystemManager.Instance.CheckAndShowPreloadedNoticesOnly();
}
