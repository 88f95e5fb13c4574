using OutGame.Backend;
using OutGame.Boot;

/// <summary>The news that the server has told. They are kept until the server has other ones.</summary>
public static class NoticeService
{
    /// <summary>All that was fetched is told, and nothing is on the screen.</summary>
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

    /// <summary>Ends when the news have been asked for. What there is of them is shown from then on.</summary>
    public static async Task CheckAndShowNoticesAsync()
    {
        NoticeSystemManager manager = NoticeSystemManager.Instance;
        int check = manager.BeginEntryCheck();
        await GetActiveAsync(forceRefresh: false);
        // The hero may have gone meanwhile.
        if (manager.IsCurrent(check))
            manager.CheckAndShowNotices();
    }

    /// <summary>Shows only news that were read before, without asking the server.</summary>
    public static void CheckAndShowPreloadedNoticesOnly() =>
        NoticeSystemManager.Instance.CheckAndShowPreloadedNoticesOnly();
}
