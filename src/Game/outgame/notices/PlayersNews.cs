using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>
/// The news for this player, and which of them he has hidden. The notice board and the single notices over the camp
/// both ask here, or one would show what was hidden at the other.
/// </summary>
static class PlayersNews
{
    const string DateForm = "yyyy-MM-dd";

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>Those of today that he can read, also hidden ones. The most important come first.</summary>
    public static List<NoticeData> Choose(List<NoticeBackendEntry> told)
    {
        List<NoticeData> readable = NoticeWords.InPlayersLanguage(told);
        // News that are over needn't be remembered as hidden.
        if (
            Save.Local.dontShowNoticeIds.RemoveAll(id => readable.Exists(one => one.noticeId == id && !one.IsActive()))
            > 0
        )
            Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        return
        [
            .. readable
                .Where(static notice => notice.IsActive())
                .OrderByDescending(static notice => notice.priority)
                .ThenBy(static notice => notice.startDate, StringComparer.Ordinal),
        ];
    }

    public static bool IsHidden(NoticeData notice) =>
        Save.Local.dontShowNoticeIds.Contains(notice.noticeId)
        || Save.Local.noticePopupSuppressIds.Contains(notice.noticeId)
            && IsDayHidden(Save.Local, Game.Current.Clock.GetLocalNow());

    public static void HideForGood(NoticeData notice)
    {
        if (Save.Local.dontShowNoticeIds.Contains(notice.noticeId))
            return;
        Save.Local.dontShowNoticeIds.Add(notice.noticeId);
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>
    /// Whether the player wanted no more news on that day. What is published later is still new to him.
    /// </summary>
    public static bool IsDayHidden(LocalData local, DateTimeOffset day) => local.noticePopupSuppressDate == Write(day);

    public static void HideToday(List<NoticeData> news) =>
        SetHidden(Write(Game.Current.Clock.GetLocalNow()), [.. news.Select(static notice => notice.noticeId)]);

    public static void ShowToday() => SetHidden("", []);

    /// <summary>Saved at once, since the next start of the game must know it.</summary>
    static void SetHidden(string day, List<string> ids)
    {
        Save.Local.noticePopupSuppressDate = day;
        Save.Local.noticePopupSuppressIds = ids;
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    static string Write(DateTimeOffset day) => day.ToString(DateForm, CultureInfo.InvariantCulture);
}
