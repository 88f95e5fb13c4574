using OutGame.Backend;

/// <summary>Reads the news from the server, and keeps them until there are other ones.</summary>
public static class NoticeService
{
    /// <summary>True when all news were shown and closed.</summary>
    public static bool IsEntryCheckDone => NoticeSystemManager.Instance.IsEntryCheckDone;
    public static bool IsShowingNotice => NoticeSystemManager.Instance.IsShowingNotice;

    static FirebaseNoticeBackendClient Client => BackendClients.Notice;

    /// <summary>
    /// Reads the news. The list is also empty when the server is away, and then it is asked again the next time.
    /// </summary>
    public static async Task<List<NoticeBackendEntry>> GetActiveAsync(bool forceRefresh)
    {
        if (!forceRefresh && Client.Known is { } known)
            return known;
        ServerAnswer<NoticeListResponse> told = await BackendClient.Ask(
            Client.ListActiveAsync(forceRefresh, CancellationToken.None)
        );
        return told.Granted?.notices ?? [];
    }

    /// <summary>Forgets the news, since the server may have other ones by now.</summary>
    public static void InvalidateAndStalePreload() => Client.InvalidateListCache();

    /// <summary>Begins to read the news and to show them. The task doesn't wait for either.</summary>
    public static Task CheckAndShowNoticesAsync()
    {
        NoticeSystemManager.Instance.CheckAndShowNotices();
        return Task.CompletedTask;
    }

    /// <summary>Shows only news that were read before, without asking the server. They serve once.</summary>
    public static void CheckAndShowPreloadedNoticesOnly() =>
        NoticeSystemManager.Instance.CheckAndShowPreloadedNoticesOnly();
}
